#include "game/core/context/game_controller.h"

#include "game/concert/concert.h"
#include "game/groups/groups.h"
#include "game/puzzle/pieces/puzzle_pieces.h"

namespace {
constexpr int MostMistakesForThreeStars = 1, MostMistakesForTwoStars = 3;

PerRun<GameController> context;
}  // namespace

GameController* GameController::Instance() { return &*context; }

void GameController::Initialize() { isMapLevelSelected = isLastMapLevelSelected = showNextLevelUnlock = false; }

void GameController::SetCurrentLevelParameters(int levelNumber) {
    isMapLevelSelected = true;
    isLastMapLevelSelected = levelNumber == lastMapLevelNumber;
    currentLevelNumber = levelNumber;
    currentPuzzleNumber = 0;
}

void GameController::SetCurrentLevelParameters(int songPackId, int levelNumber) {
    currentSongPackID = songPackId;
    SetCurrentLevelParameters(levelNumber);
}

int GameController::GetStarRanking() const {
    if (currentMistakes <= MostMistakesForThreeStars) return 3;
    return currentMistakes <= MostMistakesForTwoStars ? 2 : 1;
}

bool GameController::IsStudyTaskActive() const {
    const auto* creating = CreateMusicCollaborationPopUp::Instance();
    const auto* editing = EditMusicCollaborationPopUp::Instance();
    return (creating && creating->IsActive()) || (editing && editing->IsActive()) || isBackToTeacherCollaborationStudentResults;
}

void GameController::ClearCachedObjects() {
    if (auto* effects = CachePuzzleEffects::Instance()) effects->Clear();
    if (auto* effects = CachePerformanceEffects::Instance()) effects->Clear();
    if (auto* objects = CachePuzzleObjects::Instance()) objects->SetObjectsFree();
}
