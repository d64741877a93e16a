#include "game/puzzle/engine/level/puzzle_level_progress.h"

#include "engine/interface/image.h"
#include "engine/interface/rect_transform.h"
#include "game/puzzle/engine/level/puzzle_controller.h"

COMPONENT(PuzzleLevelProgress, Component, marginPuzzleMarkers, levelTimerOffsetX, templatePuzzleMarker, templateLink, soloMarker,
          levelTimerTransform, spritePuzzleOpen, spritePuzzleCompleted)

void PuzzleLevelProgress::UpdatePuzzleMarkers(int currentPuzzleIndex) {
    if (!std::exchange(m_Initialized, true)) Initialize();
    for (int index = 0; index < std::ssize(m_ImagePuzzleMarker); ++index) {
        Image& marker = *m_ImagePuzzleMarker[index];
        marker.SetSprite(index < currentPuzzleIndex ? spritePuzzleCompleted : spritePuzzleOpen);
        if (index != currentPuzzleIndex) continue;
        soloMarker->SetParent(&marker.Owner());
        soloMarker->SetLocalPositionXY({});
        soloMarker->SetActive(true);
    }
}

void PuzzleLevelProgress::Initialize() {
    const int count = PuzzleController::Instance()->PuzzleCount();
    if (count < 2) return;
    const float left = -marginPuzzleMarkers * static_cast<float>(count - 1) / 2;
    const auto place = [&](const Object& model, int index) -> Object& {
        Object& copy = Instantiate(model, {.parent = &Owner()});
        copy.SetLocalPositionXY({left + marginPuzzleMarkers * static_cast<float>(index), 0});
        copy.SetActive(true);
        return copy;
    };
    for (int index = 0; index + 1 < count; ++index) place(*templateLink, index);
    for (int index = 0; index < count; ++index) {
        Object& marker = place(*templatePuzzleMarker, index);
        marker.SetName(Join("PuzzleMarker_", index + 1));
        m_ImagePuzzleMarker.emplace_back(marker.Get<Image>().Get());
    }
    levelTimerTransform->SetLocalPositionXY({left + levelTimerOffsetX, 0});
}
