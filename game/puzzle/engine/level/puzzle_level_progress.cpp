/*
 * Shows how far the player is in a level, as a row of markers joined by links. The first update
 * builds the row from PuzzleController's count, so that controller must have its puzzles by then.
 * Later updates swap the sprites and move the one solo marker. With fewer than two puzzles no row
 * is built, and updates then change nothing.
 */
#include "game/puzzle/engine/level/puzzle_level_progress.h"

#include "engine/interface/image.h"
#include "engine/interface/rect_transform.h"
#include "game/puzzle/engine/level/puzzle_controller.h"

COMPONENT(PuzzleLevelProgress, Component, marginPuzzleMarkers, marginScreenSides, levelTimerOffsetX, templatePuzzleMarker,
          templateLink, soloMarker, levelTimerTransform, spritePuzzleOpen, spritePuzzleCompleted)

void PuzzleLevelProgress::UpdatePuzzleMarkers(int currentPuzzleIndex) {
    if (!std::exchange(m_Initialized, true)) Initialize();
    for (int index = 0; index < std::ssize(m_ImagePuzzleMarker); ++index) {
        Image& marker = *m_ImagePuzzleMarker[index];
        // At index 2 of 5, markers 0 and 1 are completed, and the current one still looks open
        // beneath the bird. An index past the end completes them all and leaves the bird where it
        // was.
        marker.SetSprite(index < currentPuzzleIndex ? spritePuzzleCompleted : spritePuzzleOpen);
        if (index != currentPuzzleIndex) continue;
        soloMarker->SetLocalPositionXY(marker.Owner().LocalPosition().XY());
        soloMarker->SetActive(true);
    }
}

void PuzzleLevelProgress::Initialize() {
    const int count = PuzzleController::Instance()->PuzzleCount();
    if (count < 2) return;
    // The drums of a long song bring dozens: they move together, and get smaller.
    const float room = RectTransform::Of(*Owner().Parent()).Width() - 2 * marginScreenSides;
    // With a parent 1920 wide the room is 1920 - 900 = 1020. Five puzzles keep the full distance
    // of 97 and start at -194; 21 puzzles get 1020 / 20 = 51 and start at -510. The early return
    // for fewer than two keeps the divisor above zero.
    const float distance = std::min(marginPuzzleMarkers, room / static_cast<float>(count - 1));
    // Links shrink in step with the distance, markers only by its root: at a distance of 51 the
    // links have 0.53 of their length and the markers 0.73 of their size.
    const float share = distance / marginPuzzleMarkers, size = std::sqrt(share);
    const float left = -distance * static_cast<float>(count - 1) / 2;
    const auto place = [&](const Object& model, int index, Vector3 scale) -> Object& {
        Object& copy = Instantiate(model, {.parent = &Owner()});
        copy.SetLocalPositionXY({left + distance * static_cast<float>(index), 0});
        copy.SetLocalScale(scale);
        copy.SetActive(true);
        return copy;
    };
    for (int index = 0; index + 1 < count; ++index) place(*templateLink, index, {share, 1, 1});
    for (int index = 0; index < count; ++index) {
        Object& marker = place(*templatePuzzleMarker, index, {size, size, 1});
        marker.SetName(Join("PuzzleMarker_", index + 1));
        m_ImagePuzzleMarker.emplace_back(marker.Get<Image>().Get());
    }
    soloMarker->PlaceLast();
    levelTimerTransform->SetLocalPositionXY({left + levelTimerOffsetX, 0});
}
