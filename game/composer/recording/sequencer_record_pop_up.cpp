/*
 * Plays the song from its beginning while a writer records it, then shares the file.
 * StartRecording readies the transport and creates m_Writer, whose presence is what OnFrame and
 * StopRecording go by. OnFrame feeds the progress bar and ends the recording on failure or
 * completion; OnStop merely brings the song's end forward and leaves that to OnFrame, while OnExit
 * drops the recording. A failure is kept in m_HasFailed and told only after closing.
 */
#include "game/composer/recording/sequencer_record_pop_up.h"

#include "engine/device/device.h"
#include "engine/interface/rect_transform.h"
#include "game/analytics/analytics_manager.h"
#include "game/composer/recording/audio_record_and_write.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/composer/sequencer_transport.h"
#include "game/music/song/sequencer_play_progress.h"
#include "game/ui/popups/message_pop_up.h"

COMPONENT(SequencerRecordPopUp, PopUpController, progressFill, messageFailed, StartRecording, OnStop)

namespace {
constexpr double LeadIn = 0.4;  // seconds in which what sounded before dies away
constexpr float LeastFill = 0.05f;
}  // namespace

// Defined here because deleting m_Writer needs the complete AudioRecordAndWrite.
SequencerRecordPopUp::SequencerRecordPopUp() = default;
SequencerRecordPopUp::~SequencerRecordPopUp() = default;

void SequencerRecordPopUp::StartRecording() {
    if (IsShowing() || !SequencerScreenMain::Instance()->IsOpen()) return;
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Sequencer, EButtonType::RecordStart);
    SequencerScreenMain::Instance()->DeactivateTutorials();
    SequencerTransport& transport = *SequencerTransport::Instance();
    const PlayClock& clock = *SequencerPlayProgress::Instance();
    // Read before the loop is switched off below, so that StopRecording can put the user's choice
    // back.
    m_IsUserLoopToggled = clock.isLoopToggled;
    m_HasFailed = false;
    transport.StopPlaying();
    transport.SetLoop(false);
    // The writer takes in all that the loudspeaker gets, clicks included.
    transport.SetMetronomeAllowed(false);
    transport.Play(LeadIn);
    Files::Delete(FilePath);
    m_Writer = std::make_unique<AudioRecordAndWrite>(FilePath, clock.Timeline().TimeOf(0), clock.GetSongEndPointTotalTime());
    ShowProgress(0);
    Open();
}

void SequencerRecordPopUp::OnFrame() {
    if (!m_Writer) return;
    m_HasFailed = !m_Writer->Update();
    ShowProgress(m_Writer->Progress());
    if (!m_HasFailed && !m_Writer->IsComplete()) return;
    // The order matters: a failed recording is neither finished nor shared, and only a finished
    // file is shared. A sharing that can't be started counts as a failure too.
    m_HasFailed = m_HasFailed || !m_Writer->Finish() ||
                  !Device::Share({.file = FilePath, .title = SequencerScreenMain::Instance()->Name()});
    StopRecording();
    Close();
}

// Never quite empty: a share of 0 fills 0.05 of the bar, and 0.5 fills 0.525.
void SequencerRecordPopUp::ShowProgress(float share) { progressFill->SetAnchor({{0, 0}, {Lerp(LeastFill, 1.f, share), 1}}); }

void SequencerRecordPopUp::StopRecording() {
    // Drops the writer, and lets a second call pass without touching the transport or the user's
    // loop again.
    if (!std::exchange(m_Writer, nullptr)) return;
    SequencerTransport::Instance()->StopPlaying();
    SequencerTransport::Instance()->SetMetronomeAllowed(true);
    SequencerTransport::Instance()->SetLoop(m_IsUserLoopToggled);
}

void SequencerRecordPopUp::OnStop() {
    if (!IsRecording()) return;
    // Nothing of the song has been taken yet, so stopping now is the same as cancelling.
    if (!m_Writer->HasBegun()) return OnExit();
    SequencerTransport::Instance()->RingOut();
    m_Writer->EndSongNow();
}

void SequencerRecordPopUp::OnExit() {
    if (!IsRecording()) return;
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Sequencer, EButtonType::RecordCancel);
    StopRecording();
    Close();
}

void SequencerRecordPopUp::ForceClose() {
    // The transport must get its loop and metronome back on this way out as well.
    StopRecording();
    PopUpController::ForceClose();
}

void SequencerRecordPopUp::OnClosed() {
    if (m_HasFailed) MessagePopUp::Instance()->ShowPopUp(messageFailed);
    SequencerScreenMain::Instance()->ActivateTutorials();
}
