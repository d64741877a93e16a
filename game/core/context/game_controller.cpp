/*
 * Keeps the state that screens hand to one another and changes those of its fields that belong
 * together. A caller sets the level's parameters, then StartLoadingLevel opens the puzzle screen,
 * and currentMistakes later decides the stars. The skip methods write to the save rather than to
 * this state.
 */
#include "game/core/context/game_controller.h"

#include "engine/data/content.h"
#include "game/core/assets/cache_clouds.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/util/presence.h"
#include "game/groups/pop_ups/create_music_collaboration_pop_up.h"
#include "game/groups/pop_ups/edit_music_collaboration_pop_up.h"
#include "game/puzzle/pieces/cache_puzzle_objects.h"
#include "game/tutorials/ftue_tutorial_manager.h"

namespace {
constexpr int MostMistakesForThreeStars = 1, MostMistakesForTwoStars = 3;

PerRun<GameController> context;
}  // namespace

GameController* GameController::Instance() { return &*context; }

// Clears three flags only; the level, puzzle and song pack numbers keep their last values.
void GameController::Initialize() { isMapLevelSelected = isLastMapLevelSelected = showNextLevelUnlock = false; }

void GameController::SetCurrentLevelParameters(int levelNumber) {
    isMapLevelSelected = true;
    // lastMapLevelNumber has to be right before this call: while it holds 12, level 12 gives true
    // and level 11 false.
    isLastMapLevelSelected = levelNumber == lastMapLevelNumber;
    currentLevelNumber = levelNumber;
    currentPuzzleNumber = 0;
}

void GameController::SetCurrentLevelParameters(int songPackId, int levelNumber) {
    currentSongPackID = songPackId;
    SetCurrentLevelParameters(levelNumber);
}

void GameController::StartLoadingLevel() { GUIController::Instance()->Puzzle(); }

int GameController::GetStarRanking() const {
    if (currentMistakes <= MostMistakesForThreeStars) return 3;
    // 0 or 1 mistakes give 3 stars, 2 or 3 give 2, and 4 or more give 1, so the ranking is never
    // zero.
    return currentMistakes <= MostMistakesForTwoStars ? 2 : 1;
}

bool GameController::IsStudyTaskActive() const {
    return IsAnyActive<CreateMusicCollaborationPopUp, EditMusicCollaborationPopUp>() || wayBack.to == EWayBack::ComposeResults;
}

void GameController::SkipWelcomeScreen() { SaveManager::Instance()->SetScreenVisitedNewWelcomeScreen(true); }

void GameController::SkipTutorialPuzzles() {
    SaveManager& save = *SaveManager::Instance();
    // In a later state no instrument is handed out and the tutorial isn't advanced.
    if (save.TutorialState_FTUE() != EFirstTimeUserExperience::FirstSong) return;
    for (const auto [unused, instrument] : Content::Value("tables/InstrumentManager/freeInstruments")) {
        save.SetInstrumentPurchased(instrument.Text(), true, true);
    }
    FTUE_Tutorial_Manager::Instance()->AdvanceTutorial();
    save.SetTutorialFirstTime(false);
}

void GameController::SkipFirstTimeFlow() {
    SkipWelcomeScreen();
    SkipTutorialPuzzles();
}

void GameController::ClearCachedObjects() {
    // Each pool is checked by itself, so this works where only some of them exist.
    if (const auto clouds = CacheClouds::Instance()) clouds->Clear();
    if (const auto effects = CachePuzzleEffects::Instance()) effects->Clear();
    if (const auto objects = CachePuzzleObjects::Instance()) objects->SetObjectsFree();
}
