/*
 * Pauses and resumes the puzzle and runs the menu that comes with it. A tap goes through OnPause,
 * which either pauses the level and opens the menu, or closes it and resumes. The level (clock,
 * melodies, input) and the menu (time scale, icon, options) are switched apart, so that a pop-up
 * can take the menu's place while the level stays paused. Leaving goes through CommitBackToMap, at
 * once or a frame after the exit was confirmed.
 */
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"

#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "game/analytics/analytics_manager.h"
#include "game/analytics/puzzle_analytics.h"
#include "game/composer/recording/record_video.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/time_utils.h"
#include "game/flow/settings_pop_up.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/outreach/screenshot_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/progression/owed_rewards.h"
#include "game/progression/statistics/user_analytics_custom_songs_manager.h"
#include "game/puzzle/cards/exit_level_pop_up.h"
#include "game/puzzle/cards/puzzle_song_info_pop_up.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/engine/level/puzzle_level_timer.h"
#include "game/puzzle/engine/music/puzzle_track_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/puzzle_melody_pool.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/screen/button_puzzle_exit.h"
#include "game/puzzle/screen/puzzle_info_bubble_manager.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "game/puzzle/screen/puzzle_tempo_slider.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/melody/button_one_by_one_mode.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"
#include "game/ui/behaviours/looping.h"
#include "game/ui/behaviours/single_scale.h"
#include "game/ui/behaviours/transparent_scale.h"

COMPONENT(PuzzlePauseMenuController, Component, backgroundFaderButton, backgroundFaderImage, backgroundFaderScaler,
          parentControls, iconPause, iconPlay, parentPauseButton, buttonPause, buttonBackToMap, buttonScreenshot, buttonSettings,
          buttonSongInfo, scaleBackToMap, scaleScreenshot, scaleSettings, scaleSongInfo, buttonRecordVideo, scaleRecordVideo,
          buttonRecordVideoReady, buttonRecordVideoActive, effectLoopingScalePauseButton, pauseButtonAreaPixels, OnPauseClick,
          OnBackToMap, OnSettings, OnSongInfo, OnScreenshot, OnRecordVideo)

namespace {
constexpr float NoteFadeSeconds = 0.5f, SecondsBetweenOptions = 0.04f;

void SendButtonEvent(EButtonType button) { AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Puzzle, button); }

bool IsFaderUp() { return Tuner::Instance()->isPuzzlePauseMenuFader; }

bool IsHeartAtStake() {
    // Compares by order, so a new tutorial state has to go into its right place in the enum.
    // Before this one no heart is lost, whatever the settings say.
    if (SaveManager::Instance()->TutorialState_FTUE() < EFirstTimeUserExperience::SelectHubIsland) return false;
    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    return SongDataManager::IsCurrentlyPracticeMode() ? tuner.isLoseHeartsExitPracticeRun : tuner.isLoseHeartsExitSongPuzzle;
}

// The order matters: the run is saved only behind the finished fade, and the hub opens only when
// saving is over. Time is reset first, because the menu had stopped it.
Routine LeavePracticeRun(Component&) {
    SoundManager::Instance()->MuteSound();
    TimeScaleUtils::ResetTime();
    SceneFader::Instance()->FadeOutUnlessCovered();
    while (!SceneFader::Instance()->IsFinishedFading()) co_await ServiceStep();
    PracticeModeManager::Instance()->AddPracticeRunData(false);
    OwedRewards::PayAll();  // of a run that was solved already: no card follows, and no map
    while (PracticeModeManager::Instance()->IsSavingPracticeRunData()) co_await ServiceStep();
    SoundManager::Instance()->NormalizeSound();
    GUIController::Instance()->Hub(true);
}
}  // namespace

void PuzzlePauseMenuController::OnStart() {
    SetRecordingVideo(false);
    // Folds the options without a movement and puts the pause icon up. It leaves the fader alone,
    // which is why that gets its own call.
    Close(true);
    EnableBackgroundFader(false);
}

void PuzzlePauseMenuController::OnFrame() {
    // The exchange clears the flag before acting on it, so that one confirmation leaves once.
    if (std::exchange(m_IsExitPuzzleConfirmed, false)) CommitBackToMap();
    // There is nothing to do on ordinary frames, so it switches itself off until
    // SetExitPuzzleConfirmed turns it on again.
    SetOn(false);
}

// ---- Pausing and resuming

void PuzzlePauseMenuController::OnPauseClick() {
    SendButtonEvent(EButtonType::PuzzlePause);
    OnButtonPause();
}

void PuzzlePauseMenuController::OnButtonPause() {
    OnPause();
    // Read after OnPause, which has just changed m_IsOpen: the button shows only while the menu is
    // closed.
    if (const auto oneByOne = ButtonOneByOneMode::Instance()) oneByOne->SetButtonVisibleState(!m_IsOpen);
}

void PuzzlePauseMenuController::OnPause() {
    // A tap while the level is being left or its picture taken would start time again or bring the
    // menu into the picture.
    if (m_IsExitingPuzzle || m_Screenshot.IsRunning()) return;
    if (m_IsOpen) {
        Close(false);
        ResumeLevel();
    } else {
        PauseLevel();
        Open();
    }
}

void PuzzlePauseMenuController::PauseLevel() {
    PuzzleScreenController& screen = *PuzzleScreenController::Instance();
    // The keyboard may have switched the button off, and without it the menu couldn't be closed.
    EnableButton();
    screen.EnableHudInput(true);  // coming back from the background pauses at any moment, and the menu must answer
    if (const auto clock = PuzzleLevelTimerManager::Instance()) clock->Pause();
    EnablePuzzleMelody(false);
    PuzzleTempoSlider::Instance()->HideSlider();
    CoverControls(true);
    screen.EnableWorldInput(false);  // the shuffle too
    screen.GetWorldInput().SetUiButtonDown(false);
    InstrumentManager::Instance()->FadeOutAllInstruments(NoteFadeSeconds);
}

void PuzzlePauseMenuController::ResumeLevel() {
    PuzzleScreenController& screen = *PuzzleScreenController::Instance();
    // Input that the puzzle itself holds back stays off: a pause must not unlock it early.
    if (screen.IsPuzzleInputEnabled()) screen.EnableWorldInput(true);
    EnablePuzzleMelody(true);
    CoverControls(false);
    // The fader goes only when the level really resumes. Close doesn't touch it, so it stays up
    // behind a pop-up.
    EnableBackgroundFader(false);
    if (const auto clock = PuzzleLevelTimerManager::Instance()) clock->Continue();
    if (const auto shuffle = PuzzleNoteShuffleManager::Instance()) shuffle->Continue();
}

void PuzzlePauseMenuController::EnablePuzzleMelody(bool enable) {
    if (std::exchange(m_IsMelodyEnabled, enable) == enable) return;  // back from a pop-up it is paused already
    if (enable) {
        PuzzleMelodyPool::Instance()->ResumeMelodies();
        PuzzleTrackController::Instance()->ResumeTracks();
        if (m_DictationCreatureController) m_DictationCreatureController->ResumeDictation();
    } else {
        PuzzleMelodyPool::Instance()->PauseMelodies();
        PuzzleTrackController::Instance()->PauseTracks();
        if (m_DictationCreatureController) m_DictationCreatureController->PauseDictation();
    }
}

void PuzzlePauseMenuController::SetDictationController(DictationCreatureController* creature) {
    m_DictationCreatureController = creature;
}

// ---- The menu

void PuzzlePauseMenuController::Open() {
    m_IsOpen = true;  // first: the next tap closes what a fault has left half open
    // Has to come before the options are gathered, since OptionScalers leaves out the video option
    // during a recording.
    SetRecordingVideo(false);
    TimeScaleUtils::PauseTime();
    ShowPauseIcon(false);
    // Also ends an unfolding still under way, so that two of them don't scale the same options.
    m_Unfolding.Stop();
    m_Unfolding = Unfold();
    for (SingleScale* option : OptionScalers()) option->Owner().SetActive(true);
    EnablePauseSelectionHitBoxes(true);
    EnableBackgroundFader(true);
    for (const Ref<LoopingScale>& pulse : effectLoopingScalePauseButton) pulse->ScaleWithLooping();
    PuzzleScreenController::Instance()->EnableGamePausedInfo(true);
    if (const auto puzzle = PuzzleBaseController::Instance()) puzzle->EnablePlayerCameraInput(false);
    PuzzleInfoBubbleManager::Instance()->HideBubbles();
}

void PuzzlePauseMenuController::Close(bool immediate) {
    TimeScaleUtils::ResumeTime();
    ShowPauseIcon(true);
    // Otherwise the rest of the unfolding would scale options up again after they were folded
    // away.
    m_Unfolding.Stop();
    for (SingleScale* option : OptionScalers()) {
        option->Deactivate();
        option->ScaleDown(immediate);
    }
    EnablePauseSelectionHitBoxes(false);
    for (const Ref<LoopingScale>& pulse : effectLoopingScalePauseButton) pulse->Deactivate();
    PuzzleScreenController::Instance()->EnableGamePausedInfo(false);
    const auto puzzle = PuzzleBaseController::Instance();
    const auto bird = BirdieController::Instance();
    // The camera goes back to the player only when the bird is ready or the puzzle is at its end;
    // closing the menu earlier must not hand it over.
    if (puzzle && ((bird && bird->IsReady()) || puzzle->IsPuzzleEndScenario())) puzzle->EnablePlayerCameraInput(true);
    m_IsOpen = false;
}

// The level stays paused, and the pop-up opens the menu again when it closes.
void PuzzlePauseMenuController::CloseForPopUp() {
    Close(false);
    // Close has just let time run, so it is stopped again. ResumeLevel isn't called, and so the
    // clock, the melodies and the world's input stay as PauseLevel left them.
    TimeScaleUtils::PauseTime();
}

Routine PuzzlePauseMenuController::Unfold() {
    for (SingleScale* option : OptionScalers()) {
        option->ScaleUp();
        // Real seconds, because Open has stopped the game's time and a wait on that would not end.
        co_await RealSeconds(SecondsBetweenOptions);
    }
}

// The order here is the order in which they unfold. The video option is there only if the scene
// has one and nothing is being recorded.
std::vector<SingleScale*> PuzzlePauseMenuController::OptionScalers() const {
    std::vector<SingleScale*> scalers{scaleBackToMap, scaleScreenshot, scaleSettings, scaleSongInfo};
    if (scaleRecordVideo && !m_IsRecordingVideo) scalers.push_back(scaleRecordVideo);
    return scalers;
}

void PuzzlePauseMenuController::EnablePauseSelectionHitBoxes(bool enable) {
    // The way back to the map stays locked during the first tutorial, even with the menu open.
    buttonBackToMap->SetOn(enable && !SaveManager::Instance()->IsTutorialFirstTime());
    for (Button* button : {buttonScreenshot, buttonSettings, buttonSongInfo}) button->SetOn(enable);
    // Stays on with the menu closed during a recording, as the same button ends it.
    if (buttonRecordVideo) buttonRecordVideo->SetOn(enable || m_IsRecordingVideo);
}

void PuzzlePauseMenuController::EnableBackgroundFader(bool enable) {
    // Touches are held back even where the settings turn the visible fader off; only its look and
    // its button depend on that setting.
    backgroundFaderImage->blocksTouches = enable;
    if (!IsFaderUp()) return;
    backgroundFaderButton->SetOn(enable);
    if (enable) return backgroundFaderScaler->ScaleUp();
    backgroundFaderScaler->ScaleDown();
}

void PuzzlePauseMenuController::CoverControls(bool isCovered) {
    // Hidden buttons are covered too, so that one that appears during the pause is already in the
    // right state.
    for (CoveredButton* button : parentControls->GetAllInChildren<CoveredButton>(EFind::AlsoInactive))
        button->SetPaused(isCovered);
}

void PuzzlePauseMenuController::ShowPauseIcon(bool isPause) {
    iconPause->SetActive(isPause);
    iconPlay->SetActive(!isPause);
}

void PuzzlePauseMenuController::EnableButton() { buttonPause->SetOn(true); }
void PuzzlePauseMenuController::DisableButton() { buttonPause->SetOn(m_IsOpen); }  // it is the only way out of the menu

// ---- The options

void PuzzlePauseMenuController::OnBackToMap() {
    SendButtonEvent(EButtonType::OpenExitLevel);
    // With no heart to lose there is nothing to confirm, so the level is left at once.
    if (!IsHeartAtStake()) return CommitBackToMap();
    CloseForPopUp();
    ExitLevelPopUp::Instance()->ShowPopUp(IsFaderUp());
}

void PuzzlePauseMenuController::OnSettings() {
    CloseForPopUp();
    SettingsPopUp::Instance()->ShowPopUp(IsFaderUp());
}

void PuzzlePauseMenuController::OnSongInfo() {
    SendButtonEvent(EButtonType::SongInfo);
    CloseForPopUp();
    PuzzleSongInfoPopUp::Instance()->ShowPopUp(IsFaderUp());
}

void PuzzlePauseMenuController::OnScreenshot() {
    SendButtonEvent(EButtonType::ScreenShot);
    // Kept in the member so that OnPause can tell that it is still running.
    m_Screenshot = Screenshot();
}

// The level stands still for its picture, so that nothing is heard or missed behind the hidden menu.
Routine PuzzlePauseMenuController::Screenshot() {
    TakeScreenshot& camera = *Get<TakeScreenshot>();
    // No option answers until the picture is done, so none can leave the level or start a second
    // picture meanwhile.
    EnablePauseSelectionHitBoxes(false);
    co_await Frame();
    camera.ShowGameElements(false);
    camera.Screenshot();
    while (camera.IsActive()) co_await Frame();
    camera.ShowGameElements(true);
    EnablePauseSelectionHitBoxes(true);
    ButtonPuzzleExit::Instance()->UpdateVisuals();
    // Comes last, when the hidden elements are back and the options answer again.
    camera.Share();
}

// The first tap closes the menu, resumes the level and starts recording; a tap during the
// recording stops it.
void PuzzlePauseMenuController::OnRecordVideo() {
    if (m_IsRecordingVideo) return StopRecording();
    SendButtonEvent(EButtonType::RecordVideo);
    // Set before Close, which reads it: the video button then stays on and isn't folded away with
    // the other options.
    SetRecordingVideo(true);
    Close(true);
    ResumeLevel();
    if (RecordVideo* recorder = RecordVideoScript()) recorder->OnRecord();
}

void PuzzlePauseMenuController::StopRecording() {
    // The same call as at the start, as the recorder is switched by one operation. The flag stays
    // set until SetRecordingVideo(false) runs.
    if (RecordVideo* recorder = RecordVideoScript()) recorder->OnRecord();
}

void PuzzlePauseMenuController::SetRecordingVideo(bool isRecording) {
    m_IsRecordingVideo = isRecording;
    // The pause button is hidden during a recording. The two video marks may be absent, but this
    // parent must be there.
    parentPauseButton->SetActive(!isRecording);
    if (buttonRecordVideoReady) buttonRecordVideoReady->SetActive(!isRecording);
    if (buttonRecordVideoActive) buttonRecordVideoActive->SetActive(isRecording);
}

RecordVideo* PuzzlePauseMenuController::RecordVideoScript() const { return RecordVideo::Instance(); }

// ---- Leaving

void PuzzlePauseMenuController::SetExitPuzzleConfirmed(bool isConfirmed) {
    m_IsExitPuzzleConfirmed = isConfirmed;
    // Wakes OnFrame, which does the leaving on its next run and not inside the call that confirmed
    // it.
    SetOn(true);
}

void PuzzlePauseMenuController::CommitBackToMap() {
    // Only the first call gets through; a second one would save and send the results twice.
    if (std::exchange(m_IsExitingPuzzle, true)) return;
    EnablePauseSelectionHitBoxes(false);
    PuzzleTempoSlider::Instance()->ResetSongTempo();
    PuzzleScreenController::Instance()->PuzzleTimeEnd();
    // The bird may still be on its last jump.
    const auto puzzle = PuzzleBaseController::Instance();
    // A solved puzzle counts even if the player leaves before its end has played out, so it is
    // saved before the level goes.
    if (puzzle && puzzle->IsPuzzleSolved()) PuzzleController::Instance()->SavePuzzleCompletedState();
    ExitLevel();
}

// All waits are service steps: the game's time stands still.
Routine PuzzlePauseMenuController::ExitLevel() {
    UserAnalyticsCustomSongsManager::Instance()->UpdateCurrentPuzzleData(EPuzzleResult::ExitLevel);
    PuzzleAnalytics::Instance()->SetExitLevel();
    PuzzleAnalytics::Instance()->SendData();
    if (SongDataManager::IsCurrentlyPracticeMode()) {
        // Awaited, so that the steps below come after the run is saved and the hub was called. The
        // other branch goes on right after asking for the map.
        co_await LeavePracticeRun(*this);
    } else {
        AnalyticsManager::Instance()->SendPuzzleQuitEvent();
        GUIController::Instance()->ReturnToMap(true);
    }
    if (const auto hints = PuzzleTutorialManager::Instance()) hints->DisableActiveTutorials();
    SaveManager::Instance()->ActivateHeartTimer();
}
