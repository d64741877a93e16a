/*
 * Listens to the application's pause and quit. Going to the background lets the concerts, the
 * profile and the composer act first, then flushes the save and has the server manager settle it.
 * Coming back opens the pause menu over a level in plain play and drops old touches. Before the
 * hub is reached both only note the state, and between two scenes a return does no more than that
 * either. Quitting sends the last figures and flushes the save once more.
 */
#include "game/flow/pause_state_manager.h"

#include "engine/device/application.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/server_manager.h"
#include "game/composer/recording/record_video.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/input/touch_input.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/economy/instruments/gift_instrument_pop_up.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/economy/purchase/missing_currency_pop_up.h"
#include "game/economy/shop/coin_shop_pop_up.h"
#include "game/flow/settings_pop_up.h"
#include "game/keyboards/keyboards.h"
#include "game/progression/missions/effect_my_mission_progress.h"
#include "game/progression/profile/profile_manager.h"
#include "game/progression/statistics/user_analytics_concert_manager.h"
#include "game/puzzle/cards/exit_level_pop_up.h"
#include "game/puzzle/cards/puzzle_song_info_pop_up.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/screen/puzzle_confirmation_speech_bubble.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/tutorials/puzzle/creature_tap_hints.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"

COMPONENT(PauseStateManager, Component)

namespace {
// Before that, nothing has been played that could be lost.
bool IsPlaying() {
    const ESceneType scene = SceneLauncher::CurrentSceneType();
    // Leans on the order of ESceneType: what stands before Hub counts as start-up, and of the rest
    // two scenes are left out by name.
    return scene >= ESceneType::Hub && scene != ESceneType::WelcomeScreen && scene != ESceneType::CommonAssets;
}

bool IsBetweenScenes() {
    const SceneFader* fader = SceneFader::Instance();
    // A cover that is moving or fully closed counts as a switch, also when no scene is loading.
    // Without a fader only the loading counts.
    return SceneLauncher::IsSceneLoading() || (fader && (!fader->IsFinishedFading() || fader->IsFadedOut()));
}

bool IsHintRunning() {
    if (OneByOneTutorialController::IsAlive()) return true;
    const PuzzleTutorialManager* hints = PuzzleTutorialManager::Instance();
    if (!hints) return false;
    return hints->CurrentTutorialType() == EPuzzleTutorialType::Dictation ||
           hints->CurrentTutorialType() == EPuzzleTutorialType::Interval;
}

bool IsPuzzleEnding() {
    const PuzzleBaseController* puzzle = PuzzleBaseController::Instance();
    return puzzle && (puzzle->IsPuzzleEndRightSideReached() || puzzle->IsVirtualInstrumentClosing());
}

// Only a level in plain play is paused: whatever is open over it has stopped it already.
void OpenPauseMenu() {
    PuzzlePauseMenuController* menu = PuzzlePauseMenuController::Instance();
    if (!menu || menu->IsOpen() || IsAnyActive<EffectMyMissionProgress>()) return;
    if (IsAnyOpen<LostHeartsPopUp, MissingCurrencyPopUp, CoinShopPopUp>()) return;
    if (IsAnyShowing<PuzzleStartConfirmationSpeechBubble, PuzzleEndConfirmationSpeechBubble>()) return;

    // From here on a recording is stopped even if one of the checks below keeps the menu shut; the
    // checks above leave it running.
    if (auto* recorder = menu->RecordVideoScript()) recorder->StopRecording();
    if (IsAnyShowing<SettingsPopUp>()) return;
    if (IsAnyOpen<ExitLevelPopUp, PuzzleSongInfoPopUp, GiftInstrumentPopUp>() || IsHintRunning() || IsPuzzleEnding()) return;

    if (VirtualInstrumentManager* keyboard = ShowingKeyboard()) keyboard->Hide(true);
    menu->OnButtonPause();
}
}  // namespace

void PauseStateManager::OnCreate() {
    Application::OnPause().Add(this, [this](bool isPaused) {
        if (isPaused) return OnPausedAction();
        OnResumedAction();
    });
    Application::OnQuit().Add(this, &PauseStateManager::OnQuit);
}

void PauseStateManager::OnPausedAction() {
    m_IsPaused = true;
    // The flag is used up by one pause, and only in play, as the left test is asked first. The way
    // back doesn't look at it.
    if (!IsPlaying() || std::exchange(isSkipNextPause, false)) return;
    if (const auto concerts = UserAnalyticsConcertManager::Instance()) concerts->OnPausedAction();
    ProfileManager::Instance()->OnPausedAction();
    if (const auto composer = SequencerScreenMain::Instance()) composer->OnPausedAction();
    // Follows the calls above, so that what they store is written too.
    SaveManager::Instance()->FlushData();  // a phone may end the game now, and the child go on at another device
    ServerManager::Instance()->SettleSave();
}

void PauseStateManager::OnResumedAction() {
    m_IsPaused = false;
    if (!IsPlaying() || IsBetweenScenes()) return;
    if (SceneLauncher::IsPuzzle()) OpenPauseMenu();
    // A finger that was down before the pause must not end as a tap.
    if (const auto fingers = TouchInput::Instance(); fingers && fingers->IsActive()) fingers->FlushGameWorldTouches();
}

void PauseStateManager::OnQuit() {
    SaveManager& save = *SaveManager::Instance();
    AnalyticsManager::Instance()->SendLastPlayedLevelEvent();
    AnalyticsManager::Instance()->DeactivateSongGameplayTime();
    // Has to come before the flush, or the change to the heart time would not be in what is
    // written.
    if (SceneLauncher::IsPuzzle()) save.FinishHeartTimeProgressPause();
    save.FlushData();
}
