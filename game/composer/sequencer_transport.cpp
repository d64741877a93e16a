/*
 * Starts, rests and stops the song for the composer's screens by moving one shared clock and the
 * players of the loaded tracks together. m_IsPlaying says whether the song is meant to play; the
 * clock may rest under it while the playhead is held. That flag is changed through SetPlaying, so
 * the buttons and the metronome follow it. The handlers for play, stop and loop change the state
 * first and report it afterwards. When the clock announces the song's end, RingOut ends the
 * playing in their place.
 */
#include "game/composer/sequencer_transport.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "game/analytics/analytics_manager.h"
#include "game/composer/editor/sequencer_screen_track_editor.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/composer/sequencer_track.h"
#include "game/core/context/tuner.h"
#include "game/core/util/presence.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/sequencer_metronome.h"
#include "game/music/song/sequencer_play_progress.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(SequencerTempoButton, TempoButton)
COMPONENT(SequencerTransport, Component, buttonPlay, buttonLoop, buttonMetronome, tempoButton, iconPlay, iconPause, OnButtonPlay,
          OnButtonStop, OnButtonLoop, OnButtonMetronome)

namespace {
constexpr float SoftFade = 0.25f;  // seconds

SequencerPlayProgress& Clock() { return *SequencerPlayProgress::Instance(); }
SequencerManager& Song() { return *SequencerManager::Instance(); }

// What a button reports, on the list of tracks and in the editor.
struct Report {
    EButtonType button;
    void (AnalyticsManager::*onMainScreen)(), (AnalyticsManager::*inEditor)();

    // Which event goes out is decided at the moment of the call, by whether the editor is open;
    // the button event is sent in both cases.
    void Send() const {
        AnalyticsManager& analytics = *AnalyticsManager::Instance();
        (analytics.*(IsAnyOpen<SequencerScreenTrackEditor>() ? inEditor : onMainScreen))();
        analytics.SendButtonEvent(ESceneType::Sequencer, button);
    }
};

using Events = AnalyticsManager;
const Report Played{EButtonType::SequencerPlay, &Events::SendSequencerMainScreenPlayEvent,
                    &Events::SendSequencerTrackEditorPlayEvent};
const Report Paused{EButtonType::SequencerPause, &Events::SendSequencerMainScreenPauseEvent,
                    &Events::SendSequencerTrackEditorPauseEvent};
const Report Stopped{EButtonType::SequencerStop, &Events::SendSequencerMainScreenStopEvent,
                     &Events::SendSequencerTrackEditorStopEvent};
const Report LoopOn{EButtonType::SequencerLoopOn, &Events::SendSequencerMainScreenLoopOnEvent,
                    &Events::SendSequencerTrackEditorLoopOnEvent};
const Report LoopOff{EButtonType::SequencerLoopOff, &Events::SendSequencerMainScreenLoopOffEvent,
                     &Events::SendSequencerTrackEditorLoopOffEvent};
}  // namespace

SequencerTransport::SequencerTransport() = default;
// Defined here, where SequencerTrack is a complete type: the header only declares it, and the
// unique_ptrs must be able to delete it.
SequencerTransport::~SequencerTransport() = default;

void SequencerTransport::OnStart() {
    buttonMetronome->Owner().SetActive(Tuner::Instance()->enableSequencerMetronome);
    Clock().onSongEnd.Add(this, &SequencerTransport::RingOut);
}

void SequencerTransport::OnFrame() {
    for (const auto& track : m_Tracks) track->player.Update();
}

// ---- The tracks

void SequencerTransport::ClearTracks() {
    // Must come before the clearing, while there are still players to stop.
    StopPlaying();
    m_Tracks.clear();
    Clock().Init();
    tempoButton->RefreshSliderValue();
}

// Each track has its own allocation, so a reference stays good when the vector grows. Numbers
// aren't checked for duplicates: Track() would find the first one.
SequencerTrack& SequencerTransport::LoadTrack(int trackNumber) {
    return *m_Tracks.emplace_back(std::make_unique<SequencerTrack>(trackNumber));
}

SequencerTrack* SequencerTransport::Track(int trackNumber) const {
    const auto track = std::ranges::find(m_Tracks, trackNumber, &SequencerTrack::TrackNumber);
    return track == m_Tracks.end() ? nullptr : track->get();
}

// ---- Playing

void SequencerTransport::Play(double delay) {
    // A second call while the song plays changes nothing, and its delay is ignored.
    if (m_IsPlaying) return;
    if (Clock().IsAtEnd() && !Clock().isLoopToggled) Clock().Stop();  // or it would end at once
    InstrumentManager::Instance()->FadeOutAllInstruments();
    SetPlaying(true);
    Run(delay);
}

void SequencerTransport::Pause() {
    if (!m_IsPlaying) return;
    SetPlaying(false);
    Rest(0);
}

// Has no guard on m_IsPlaying, unlike Pause, because a paused song has to be stopped too.
void SequencerTransport::StopPlaying() {
    SetPlaying(false);
    Clock().Stop();
    for (const auto& track : m_Tracks) track->player.StopTrack();
}

void SequencerTransport::RingOut() {
    SetPlaying(false);
    Clock().Stop();
    for (const auto& track : m_Tracks) track->player.RingOut();
}

void SequencerTransport::HoldPlayhead(bool isHeld) {
    tempoButton->Hide();
    // m_IsPlaying stays true during a hold, so a release knows that the song should go on. The
    // second test drops repeated calls: a hold counts only while the clock runs, a release only
    // while it rests.
    if (!m_IsPlaying || isHeld != Clock().IsPlaying()) return;
    if (isHeld) return Rest(SoftFade);
    Run(0);
}

void SequencerTransport::Run(double delay) {
    Clock().Play(delay);
    for (const auto& track : m_Tracks) {
        if (IsHeard(*track)) track->player.ContinueFromPlayhead();
    }
    // Updates the players within this call, instead of leaving them until the next frame.
    OnFrame();
}

void SequencerTransport::Rest(float fadeDuration) {
    Clock().Pause();
    for (const auto& track : m_Tracks) track->player.PauseTrack(fadeDuration);
}

void SequencerTransport::SetSolo(int trackNumber) {
    m_SoloTrack = trackNumber;
    // At rest it is enough to keep the number, since Run asks IsHeard for each track when the song
    // goes on.
    if (!Clock().IsPlaying()) return;
    for (const auto& track : m_Tracks) {
        if (!IsHeard(*track)) track->player.PauseTrack(SoftFade);
        // A track that plays already isn't started again. Going from solo 2 to 0, track 2 plays on
        // and the silent ones join at the playhead.
        if (IsHeard(*track) && !track->player.IsPlaying()) track->player.ContinueFromPlayhead();
    }
    // A fade reaches the whole instrument, which the solo track may share.
    if (SequencerTrack* solo = Track(trackNumber)) solo->player.RefreshScheduleNotes();
}

bool SequencerTransport::IsHeard(const SequencerTrack& track) const {
    return m_SoloTrack == 0 || m_SoloTrack == track.TrackNumber();
}

void SequencerTransport::SetLoop(bool isOn) {
    Clock().isLoopToggled = isOn;
    RefreshButtons();
}

void SequencerTransport::SetMetronomeAllowed(bool isAllowed) {
    m_IsMetronomeAllowed = isAllowed;
    RefreshButtons();
}

void SequencerTransport::SetTempo(float tempo) {
    // The same tempo again must not mark the song as changed. For a new one the song comes first,
    // then the clock and the players are told.
    if (tempo == Song().Tempo()) return;
    Song().SetTempo(tempo);
    Clock().Init();
    for (const auto& track : m_Tracks) track->player.OnTempoChange();
    SequencerScreenMain::Instance()->SetSongChanged();
}

std::optional<float> SequencerTransport::SecondsSince(int step, const SequencerTrack& track) {
    if (!track.player.IsPlaying()) return std::nullopt;
    // The clock counts in steps, with fractions. At 6.5, a step of 4 and a step duration of 0.125
    // s give 2.5 * 0.125 = 0.3125 s; a step of 7 gives none.
    const double steps = Clock().CurrentGridSlotValue() - step;
    return steps < 0 ? std::nullopt : std::optional(static_cast<float>(steps * Song().StepDuration()));
}

// ---- The buttons

void SequencerTransport::SetPlaying(bool isPlaying) {
    m_IsPlaying = isPlaying;
    RefreshButtons();
}

void SequencerTransport::RefreshButtons() {
    tempoButton->Hide();
    buttonPlay->SetButtonStyle(m_IsPlaying ? EGuiButtonType::Yes : EGuiButtonType::Action);
    buttonPlay->SetIcon(m_IsPlaying ? iconPause : iconPlay);
    ShowSwitch(*buttonLoop, Clock().isLoopToggled);
    ShowSwitch(*buttonMetronome, Song().Metronome());
    // The metronome needs all four: a song that plays, permission, the song's own switch and the
    // Tuner's. As this runs on each change of the first three made here, it also falls silent on
    // pause and stop.
    const bool isTicking = m_IsPlaying && m_IsMetronomeAllowed && Song().Metronome();
    SequencerMetronome::Instance()->Activate(isTicking && Tuner::Instance()->enableSequencerMetronome);
}

void SequencerTransport::ShowSwitch(PaperButton& button, bool isOn) {
    button.SetButtonStyle(isOn ? EGuiButtonType::Yes : EGuiButtonType::No);
    button.imagePin->SetOn(isOn);
}

void SequencerTransport::OnButtonPlay() {
    // Pausing leaves the tutorials as they are; OnButtonStop is what activates them again.
    if (m_IsPlaying) {
        Pause();
        return Paused.Send();
    }
    SequencerScreenMain::Instance()->DeactivateTutorials();
    Play();
    Played.Send();
}

void SequencerTransport::OnButtonStop() {
    StopPlaying();
    SequencerScreenMain::Instance()->ActivateTutorials();
    Stopped.Send();
}

void SequencerTransport::OnButtonLoop() {
    // The flag has flipped by the time the report is chosen, so switching the loop on sends
    // LoopOn.
    SetLoop(!Clock().isLoopToggled);
    (Clock().isLoopToggled ? LoopOn : LoopOff).Send();
}

void SequencerTransport::OnButtonMetronome() {
    Song().SetMetronome(!Song().Metronome());
    RefreshButtons();
}

void SequencerTempoButton::ReportOpening() {
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Sequencer, EButtonType::SequencerTempo);
}

void SequencerTempoButton::RefreshTempo(float tempo) { SequencerTransport::Instance()->SetTempo(tempo); }
