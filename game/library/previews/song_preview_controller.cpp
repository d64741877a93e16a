/*
 * Runs one song preview as a small state machine. Play sets FadeIn, which puts tempo, scale and
 * instruments in place; the next OnFrame moves on to Play and restarts the tracks. Stop leads to
 * FadeOut, which OnFrame counts down to Idle. The work tied to a state is done once, on entry, in
 * SwitchState.
 */
#include "game/library/previews/song_preview_controller.h"

#include "game/core/assets/garbage_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/theory/note_manager.h"

COMPONENT(SongPreviewController, Component)

void SongPreviewController::Tuning::ActivateScale() const {
    NoteManager::Instance()->SetCurrentScaleKey(scaleType, scaleKey);
    NoteManager::Instance()->UpdateCurrentScaleNotes();
    GameController::Instance()->currentPuzzleOctaveLift = octaveLift;
}

void SongPreviewController::OnFrame() {
    if (m_CurrentState == EState::FadeIn) SwitchState(EState::Play);
    // The players are updated during the fade too, so this stands before the return for the other
    // states.
    for (Track& track : m_Tracks) track.player.Update();
    if (m_CurrentState != EState::FadeOut) return;
    m_StateTimer -= Time::UnscaledDelta();
    // With a fade of 0.5 s and frames of 0.2 s the timer goes 0.3, 0.1, -0.1, and the third frame
    // ends it.
    if (m_StateTimer > 0) return;
    SwitchState(EState::Idle);
    if (const auto garbage = GarbageManager::Instance()) garbage->IncreaseSongPreview();
}

void SongPreviewController::AddTrack(SequencerTrackNoteController notes, float volume) {
    Track& track = m_Tracks.emplace_back();
    // The notes move into the list first, so the player is given the stored table and not the
    // parameter, which ends with this call.
    track.notes = std::move(notes);
    track.player.Init(track.notes.InstrumentName(), track.notes);
    track.player.isLibraryScene = true;
    track.player.SetMasterVolume(volume);
}

bool SongPreviewController::Stop() {
    // A preview already in FadeOut returns here as well, so its timer is not started over.
    if (!IsPlaying()) return false;
    SwitchState(EState::FadeOut);
    return true;
}

void SongPreviewController::SwitchState(EState nextState) {
    if (std::exchange(m_CurrentState, nextState) == nextState) return;
    SetOn(nextState != EState::Idle);
    switch (nextState) {
        case EState::Idle: EnableInstruments(false); break;
        case EState::FadeIn:
            SequencerManager::Instance()->SetTempo(tuning.tempo);
            tuning.ActivateScale();
            EnableInstruments(true);
            break;
        case EState::Play:
            for (Track& track : m_Tracks) track.player.RestartTrack();
            break;
        case EState::FadeOut:
            for (Track& track : m_Tracks) track.player.StopTrack(true);
            m_StateTimer = Tuner::Instance()->audioFadeDurationMin;
            break;
    }
}

void SongPreviewController::Remove() {
    Stop();
    Owner().Destroy();
}

void SongPreviewController::EnableInstruments(bool enable) {
    for (const Track& track : m_Tracks) InstrumentManager::Instance()->EnableAudioSources(track.notes.InstrumentName(), enable);
}
