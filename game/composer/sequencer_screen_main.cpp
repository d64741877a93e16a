/*
 * Picks the song when the scene starts, gives each track that may be shown a row, and carries out
 * changes to instruments, scale and direction. SwitchToMainScreen restarts the loading routine,
 * which waits for a transposition to end, loads the tracks into the transport and opens a row on
 * each. m_IsOpen is false while that runs and once the editor has been asked for; several actions
 * test it before they begin. Adding, replacing or removing a track stops playback, alters the
 * song, marks it as changed and then rebuilds the rows.
 */
#include "game/composer/sequencer_screen_main.h"

#include "engine/interface/scroll_view.h"
#include "game/analytics/analytics_manager.h"
#include "game/composer/editor/sequencer_editor_tutorial.h"
#include "game/composer/editor/sequencer_screen_track_editor.h"
#include "game/composer/pop_ups/sequencer_question_pop_up.h"
#include "game/composer/pop_ups/sequencer_settings_pop_up.h"
#include "game/composer/sequencer_ruler.h"
#include "game/composer/sequencer_track.h"
#include "game/composer/sequencer_transport.h"
#include "game/composer/tracks/sequencer_track_panel.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/waiting_saves.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_arrival.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/util/presence.h"
#include "game/economy/instruments/instrument_selection.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/tutorials/taps/tutorial_button_tap.h"
#include "game/ui/exclamation_manager.h"
#include "game/ui/popups/blockers.h"
#include "game/ui/popups/confirmation_pop_up.h"

COMPONENT(SequencerScreenMain, Component, screenObjects, trackList, addTrackPanel, unlockTracksPanel, ruler, trackPanel,
          exitSavePopUp, resetSongPopUp, tutorialTapTrack, tutorialBubbleTrack, templateSongReverse, Close, ExitToHub,
          StartAddTrack, OnReverseSong, OnResetSongConfirmed, OpenSettings, OnSaveBeforeExit, ActivateTutorials)

namespace {
constexpr float SettingsDelay = 0.15f;  // seconds, after a reset

// The instance is looked up when the step runs, since none exists yet while static objects are
// built.
const SceneArrivalRow loadBehindCover({.scene = ESceneType::Sequencer,
                                       .prepare = [] { return SequencerScreenMain::Instance()->WaitForRows(); }});

SequencerManager& Song() { return *SequencerManager::Instance(); }
SequencerTransport& Transport() { return *SequencerTransport::Instance(); }
void SendButtonEvent(EButtonType button) { AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Sequencer, button); }

// Only adding needs them: a song shows all the tracks that it brings. Schoolwork never waits for diamonds.
bool HasExtraTracks() {
    const SaveManager& save = *SaveManager::Instance();
    return save.IsSequencerTracksUnlocked() || save.IsStudyModeEnabled() || GameController::Instance()->IsStudyTaskActive();
}

// The others stay in the song, unseen and unheard.
std::vector<int> ShownTrackNumbers() {
    std::vector<int> numbers;
    for (const SequencerTrackData* track : Song().Tracks()) {
        if (InstrumentManager::Instance()->IsAvailable(track->instrumentName)) numbers.push_back(track->trackNumber);
    }
    const size_t most = Tuner::Instance()->sequencerTrackCountUnlocked;
    // With a limit of 5, an own song with 7 available tracks shows the first 5, while any other
    // song shows all 7.
    if (Song().IsMySong() && numbers.size() > most) numbers.resize(most);
    return numbers;
}
}  // namespace

void SequencerScreenMain::OnStart() {
    SaveManager::Instance()->SetScreenVisitedSequencer(true);
    ExclamationManager::Instance()->RemoveExclamationType(EExclamationType::Hub_Button_Sequencer);
    GameController::Instance()->currentPuzzleOctaveLift = 0;  // a note sounds on the row where it stands
    m_IsDesk = !GameController::Instance()->IsStudyTaskActive();
    m_Turn = WaitingSaves::Turn();
    // The song has to be in place before SwitchToMainScreen, whose routine reads its scale and
    // tracks.
    LoadSong();
    BeginSaving();
    SwitchToMainScreen();
}

void SequencerScreenMain::OnFrame() {
    KeepDraftIfDue();
    // Set anew in each frame, because the last row moves as the list scrolls.
    if (m_IsOpen && !m_ActiveTracks.empty()) ruler->SetLineEnd(RectTransform::WorldRectOf(m_ActiveTracks.back()->Owner()).min.y);
}

void SequencerScreenMain::LoadSong() {
    SequencerManager& song = Song();
    // Whoever opens a pack or a practice run here has loaded it already.
    const bool isLoaded = (song.isImportedSong || song.IsPracticeSong()) && song.MainData();
    if (!isLoaded && GameController::Instance()->IsStudyTaskActive()) return song.LoadCollaborationSong();
    // Reading the wish for an empty song also uses it up, so the next start can reach LoadOwnSong.
    // The tests in front keep it from being read, and so from being used up, when a song is loaded
    // already or a pack is open.
    const bool isNew = !isLoaded && !song.isCustomSongPack && std::exchange(song.isEmptySong, false);
    if (isNew) return song.LoadEmptySong();
    if (!isLoaded) LoadOwnSong();
}

// Undoes what a routine may have left half done: the blocker from the settings delay, the shelf
// from ChooseInstrument, the dark screen from OnOpenTrackEditor. Without m_IsOpen set again, the
// rows and settings would refuse every later tap.
void SequencerScreenMain::OnRoutineFailed(std::string_view) {
    BlockerMaskFront::Instance()->Hide();
    if (const auto shelf = InstrumentSelection::Instance(); shelf && shelf->IsOpen()) shelf->Close();
    if (const auto fader = SceneFader::Instance(); fader && fader->IsFadedOut()) fader->SetFadeState(ESceneFadeState::FadeIn);
    if (!IsAnyOpen<SequencerScreenTrackEditor>()) ShowScreen(true);
    m_IsOpen = true;
}

// ---- The rows

void SequencerScreenMain::ShowScreen(bool show) {
    for (const Ref<Object>& object : screenObjects) object->SetActive(show);
}

void SequencerScreenMain::SwitchToMainScreen() {
    ShowScreen(true);
    m_IsOpen = false;
    // Two loading routines at once would both add and remove rows. The rows that the stopped one
    // had made stay in m_ActiveTracks and are used again.
    m_Loading.Stop();
    m_Loading = OnLoadTracks();
}

Routine SequencerScreenMain::OnLoadTracks() {
    while (Song().IsTransposingTracks()) co_await Step();
    Song().ActivateSongScale();
    Song().CountTracks();
    Transport().ClearTracks();

    const std::vector<int> numbers = ShownTrackNumbers();
    // Surplus rows go from the end, and the others are opened on new tracks. If the first of three
    // tracks is removed and no more wait behind them, the third row is destroyed and the first two
    // take the tracks that are left.
    for (; m_ActiveTracks.size() > numbers.size(); m_ActiveTracks.pop_back()) m_ActiveTracks.back()->Owner().Destroy();
    for (size_t index = 0; index < numbers.size(); ++index) {
        // With 3 rows present and 5 tracks to show, the first three open without a pause and the
        // last two wait a frame each.
        if (index >= m_ActiveTracks.size()) co_await Frame();  // a new row is work for a frame
        ShowRow(index, numbers[index]);
        // The last track that shows cannot be removed, so the list never becomes empty that way.
        m_ActiveTracks[index]->EnableButtonRemoveTrack(numbers.size() > 1);
    }
    LoadAddTrackPanel();
    m_WrittenNotes.NoteOutcome();

    // The wish is used up here, so the settings open once after a reset and not on later rebuilds.
    // The blocker holds off taps during the delay.
    if (std::exchange(Song().isNewSongChooseParameters, false)) {
        BlockerMaskFront::Instance()->Show();
        co_await Seconds(SettingsDelay);
        BlockerMaskFront::Instance()->Hide();
        SequencerSettingsPopUp::Instance()->OnOpen();
    }
    // Comes before ActivateTutorials, which shows no hint on this screen until it is open.
    m_IsOpen = true;
    ActivateTutorials();
}

Routine SequencerScreenMain::WaitForRows() {
    // Before OnStart has run, m_Loading holds no routine to wait for.
    co_await Frame();  // it has started
    co_await m_Loading;
}

void SequencerScreenMain::ShowRow(size_t index, int trackNumber) {
    // The caller counts up from 0, so the index is at most the number of rows, and one new row is
    // enough. Its sibling index equals its row index, which keeps the rows in track order.
    if (index == m_ActiveTracks.size()) {
        Object& row = Instantiate(*trackPanel, {.parent = &trackList->content->Owner()});
        row.SetSiblingIndex(static_cast<int>(index));
        m_ActiveTracks.emplace_back(row.Get<SequencerTrackPanel>());
    }
    m_ActiveTracks[index]->Open(Transport().LoadTrack(trackNumber));
}

void SequencerScreenMain::LoadAddTrackPanel() {
    const Tuner& tuner = *Tuner::Instance();
    // The song's slots are counted apart from the rows, because it may hold tracks that have no
    // row. If 3 tracks are free and 5 possible, a third row brings the unlock panel unless extra
    // tracks are open to the child; a fifth row brings neither panel.
    const bool hasRoom = std::ssize(m_ActiveTracks) < tuner.sequencerTrackCountUnlocked && Song().ActiveTracks() < SongTrackSlots;
    const bool isOpen = std::ssize(m_ActiveTracks) < tuner.sequencerTrackCountFreeMax || HasExtraTracks();
    addTrackPanel->SetActive(hasRoom && isOpen);
    unlockTracksPanel->SetActive(hasRoom && !isOpen);
}

void SequencerScreenMain::SetTracksUnlocked() {
    AnalyticsManager::Instance()->SendSequencerUnlockTracksEvent();
    LoadAddTrackPanel();
}

// ---- Changing the song

Routine SequencerScreenMain::ChooseInstrument(int trackNumber) {
    InstrumentSelection& shelf = *InstrumentSelection::Instance();
    if (!m_IsOpen || shelf.IsOpen()) co_return;
    StopPlaying();
    DeactivateTutorials();
    shelf.Open();
    while (shelf.IsOpen() && shelf.SelectedInstrument().empty()) co_await Frame();
    // The shelf was closed without a choice, so the song stays as it was.
    if (shelf.SelectedInstrument().empty()) co_return;

    TakeInstrument(trackNumber, shelf.SelectedInstrument());
    SwitchToMainScreen();
    // The shelf stays open over the list until the rows are rebuilt, so the child comes back to a
    // finished screen.
    co_await m_Loading;
    if (trackNumber == 0) trackList->SetVerticalPosition(0);
    shelf.Close();
}

void SequencerScreenMain::TakeInstrument(int trackNumber, const std::string& instrumentName) {
    if (trackNumber == 0) {
        Song().CreateTrack(instrumentName);
    } else if (SequencerTrackData* track = Song().GetTrack(trackNumber)) {
        // Sent before the name is overwritten, as it reports the instrument that leaves.
        AnalyticsManager::Instance()->SendSequencerInstrumentRemoveEvent(track->instrumentName);
        const ScaleType scaleType = Song().ScaleType();
        const Note scaleKey = Song().ScaleKey();
        m_WrittenNotes.BringBack();
        track->instrumentName = instrumentName;
        track->trackVolume = Song().defaultTrackVolume;
        // The scale is read before and after the swap, since another instrument can change what
        // the song reports. If both agree, the notes are not transposed.
        const bool isOtherScale = scaleType != Song().ScaleType() || scaleKey != Song().ScaleKey();
        if (isOtherScale) Song().TransposeTrackNotesToCurrentScale(scaleType, scaleKey);
    }
    SetSongChanged();
}

void SequencerScreenMain::RemoveTrack(int trackNumber) {
    StopPlaying();
    // What is remembered of the written notes is dropped before the track goes, not brought back
    // as in a change of instrument or scale.
    m_WrittenNotes.Forget();
    Song().RemoveTrack(trackNumber);
    SetSongChanged();
    SwitchToMainScreen();
}

Routine SequencerScreenMain::ChangeScale(ScaleType scaleType, Note scaleKey) {
    m_WrittenNotes.BringBack();
    Song().TransposeTrackNotesToCurrentScale(scaleType, scaleKey);
    while (Song().IsTransposingTracks()) co_await Step();
    // Marked as changed only when the transposition has ended. The rows are not rebuilt here;
    // SwitchToMainScreen does that.
    SetSongChanged();
}

Routine SequencerScreenMain::OnReverseSong() {
    AnalyticsManager& analytics = *AnalyticsManager::Instance();
    ConfirmationPopUp& question = *ConfirmationPopUp::Instance();
    // A second tap while the question shows must not ask it again.
    if (question.IsShowing()) co_return;
    analytics.SendButtonEvent(EButtonType::ReverseSongConfirmation);
    co_await question.Ask(templateSongReverse);
    analytics.SendButtonEvent(question.IsAnswerYes() ? EButtonType::ReverseSongYes : EButtonType::ReverseSongNo);
    if (!question.IsAnswerYes()) co_return;
    // These are the tracks loaded for the rows; a track without a row keeps its notes as they are.
    // Each one writes its own notes to the song, so only the mark is left to set.
    for (const auto& track : Transport().Tracks()) track->ReverseNotes();
    SetSongChanged();
}

void SequencerScreenMain::OnResetSong() {
    StopPlaying();
    resetSongPopUp->ShowPopUp();
    SendButtonEvent(EButtonType::ResetSongOpen);
}

void SequencerScreenMain::OnResetSongConfirmed() {
    SendButtonEvent(EButtonType::ResetSongConfirm);
    LeaveDesk();
    // Read by OnLoadTracks when the scene has started anew, to open the settings for the fresh
    // song.
    Song().isNewSongChooseParameters = true;
    SaveManager::Instance()->ResetMySequencerSong();
    GUIController::Instance()->Sequencer();
}

void SequencerScreenMain::OpenSettings() {
    if (!m_IsOpen) return;
    StopPlaying();
    SequencerSettingsPopUp::Instance()->OnOpen();
}

// ---- Leaving

void SequencerScreenMain::StopPlaying() { Transport().StopPlaying(); }

void SequencerScreenMain::OpenTrackEditor(int trackNumber) {
    // Clearing the flag at once makes a second tap during the fade do nothing, and keeps the
    // instrument shelf and settings shut as well.
    if (std::exchange(m_IsOpen, false)) OnOpenTrackEditor(trackNumber);
}

Routine SequencerScreenMain::OnOpenTrackEditor(int trackNumber) {
    SceneFader& fader = *SceneFader::Instance();
    DeactivateTutorials();
    StopPlaying();
    fader.SetFadeState(ESceneFadeState::FadeOutPuzzle);
    while (!fader.IsFinishedFading()) co_await Step();
    // The screens change places only when the fade is complete, so the swap is not seen.
    ShowScreen(false);
    SequencerScreenTrackEditor::Instance()->Open(trackNumber);
    fader.SetFadeState(ESceneFadeState::FadeIn);
}

void SequencerScreenMain::Close() {
    SendButtonEvent(EButtonType::ExitToHub);
    StopPlaying();
    // Schoolwork leaves without the question, even when it has changes.
    if (m_IsSongSaved || GameController::Instance()->IsStudyTaskActive()) return ExitToHub();
    exitSavePopUp->ShowPopUp();
}

void SequencerScreenMain::ExitToHub() {
    LeaveDesk();
    GUIController::Instance()->Hub();
}

// ---- Hints

void SequencerScreenMain::ActivateTutorials() {
    if (Transport().IsCurrentlyPlaying()) return;
    if (SequencerScreenTrackEditor::Instance()->IsOpen()) return SequencerEditorTutorial::Instance()->ActivateTutorialStep();
    const SaveManager& save = *SaveManager::Instance();
    const bool isDue = save.IsTutorialSequencerTrack() && !save.IsTutorialSequencerInfo();
    // Called after each load and after the info bubbles close, so a hint that is already showing
    // must not be started twice.
    if (!isDue || !m_IsOpen || !tutorialTapTrack->IsEnabled() || tutorialTapTrack->IsActive()) return;
    tutorialTapTrack->ManualActivate();
    tutorialBubbleTrack->SetActive(true);
}

// Puts away the hints of both screens, without asking which one shows.
void SequencerScreenMain::DeactivateTutorials() {
    tutorialBubbleTrack->SetActive(false);
    if (tutorialTapTrack->IsActive()) tutorialTapTrack->ManualDeactivate();
    SequencerEditorTutorial::Instance()->DeactivateTutorial(false);
}
