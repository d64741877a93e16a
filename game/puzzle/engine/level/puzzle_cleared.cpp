// What the PuzzleController does once a puzzle is solved.

#include "game/composer/recording/record_video.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_fader.h"
#include "game/keyboards/midi_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/statistics/user_analytics_custom_songs_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/level/level_close.h"
#include "game/puzzle/engine/level/level_save.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/engine/music/puzzle_track_controller.h"
#include "game/puzzle/pieces/cache_puzzle_objects.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"

namespace {
GameController& Game() { return *GameController::Instance(); }
bool IsPracticeRun() { return SongDataManager::IsCurrentlyPracticeMode(); }

void CountInProfile() {
    SaveManager& save = *SaveManager::Instance();
    if (SongDataManager::IsCurrentlyMySongPack()) save.IncrementProfileDataUserSongPuzzle(Game().currentLevelType);
    if (!SongDataManager::IsCustomGameMode()) save.IncrementProfileDataSongPackPuzzle(Game().currentLevelType);
}
}  // namespace

// The index still points at the solved puzzle here, because PuzzleCleared raises it later. The
// saved state, the analytics and the test for the last puzzle all depend on that.
void PuzzleController::SavePuzzleCompletedState() {
    // A repeated report ends here while the flag stays set, so one solution isn't sent to the
    // analytics twice.
    if (std::exchange(m_IsSolved, true)) return;
    // A perfect puzzle keeps its state however the replay goes. A completed one rises to perfect
    // when it is replayed without a wrong answer, and a practice run leaves the saved state alone.
    if (!IsPracticeRun() && LevelSave::PuzzleState(m_CurrentPuzzleIndex) != LevelState::perfect) {
        LevelSave::SetPuzzleState(m_CurrentPuzzleIndex, m_WrongAnswers == 0 ? LevelState::perfect : LevelState::completed);
    }
    if (!SongDataManager::IsCustomGameMode()) {
        UserAnalyticsCustomSongsManager::Instance()->UpdateCurrentPuzzleData(EPuzzleResult::Completed);
    }
    if (IsLastPuzzleScreenStart()) m_Close->Settle(m_CurrentPuzzleIndex);
}

void PuzzleController::OnPuzzleCleared() {
    if (std::exchange(m_IsCleared, true)) return;
    PuzzleBaseController::Instance()->SetIsOneByOneModeActivated(false);
    PuzzleCleared();
}

// OnPuzzleCleared starts this without waiting for it, so the rest runs over several frames. Input
// and the pause button are therefore switched off before the first wait.
Routine PuzzleController::PuzzleCleared() {
    PuzzleScreenController::Instance()->EnableInputControllers(false);
    PuzzleScreenController::Instance()->SetPuzzleInputEnabled(false);
    PuzzlePauseMenuController::Instance()->DisableButton();
    co_await Step();
    co_await FinishRecording();

    // Kept from before the index goes up. With five puzzles the last has index 4; after the
    // increment the same test would compare 5 with 4 and send the level on to a puzzle that
    // doesn't exist.
    const bool isLast = IsLastPuzzleScreenStart();
    if (!isLast) {
        SceneFader::Instance()->SetFadeState(ESceneFadeState::FadeOutPuzzle);
        while (!SceneFader::Instance()->IsFinishedFading()) co_await Step();
    }
    CountInProfile();
    co_await UserAnalyticsCustomSongsManager::Instance()->WhilePushing();

    // The analytics still read the solved puzzle.
    if (!isLast && !Game().IsStudentPlayPracticeTask()) LevelClose::ReportPuzzle(m_CurrentPuzzleIndex, false);
    // Both counters move together, as Create set them to the same value. After the last puzzle
    // they equal PuzzleCount(), which is what IsLastPuzzleScreenEnd looks for.
    Game().currentPuzzleNumber = ++m_CurrentPuzzleIndex;
    if (isLast) {
        co_await m_Close->Leave(LastPuzzleNumber());
    } else {
        co_await GoToNextPuzzle();
    }
}

// Returns at once when nothing is being recorded. Otherwise it holds up PuzzleCleared for at least
// one step, until the share dialog is open, so that the fade and the next puzzle come after it.
Routine PuzzleController::FinishRecording() {
    const auto menu = PuzzlePauseMenuController::Instance();
    if (!menu->RecordVideoScript() || !menu->RecordVideoScript()->IsRecording()) co_return;
    menu->StopRecording();
    do {
        co_await Step();
    } while (!menu->RecordVideoScript()->IsShareDialogOpen());
}

Routine PuzzleController::GoToNextPuzzle() {
    // The index is already that of the next puzzle. Only a locked one is raised, so a completed or
    // perfect state from an earlier run isn't lowered to unlocked.
    if (!IsPracticeRun() && LevelSave::PuzzleState(m_CurrentPuzzleIndex) == LevelState::locked) {
        LevelSave::SetPuzzleState(m_CurrentPuzzleIndex, LevelState::unlocked);
    }
    PuzzleTrackController::Instance()->StopTracks();
    CachePuzzleObjects::Instance()->SetObjectsFree();
    co_await Step();
    m_CurrentPuzzleObject->Destroy();
    co_await Step();
    // The next puzzle is built without loading a scene, so the MIDI manager is told of a load that
    // starts and ends at once.
    if (const auto midi = MidiManager::Instance()) {
        midi->OnSceneStartLoading(ESceneType::Puzzle);
        midi->OnSceneFinishedLoading();
    }
    InstantiateNewPuzzle();
}
