/*
 * Puts a musician on the map and dresses it, then lets it play a track it doesn't own.
 * SetCharacterValues brings the body through NpcAccessories, and SetAudioController ties the track
 * to that body's BeatAnimationController, so the dressing has to come first. After that, play,
 * pause, stop and mute each pair a call on the track with ShowPlaying, which sets both the pose
 * and whether OnFrame runs.
 */
#include "game/concert/band/musician.h"

#include "engine/drawing/animation/animator.h"
#include "game/concert/band/npc_accessories.h"
#include "game/core/context/game_controller.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/track_audio_controller.h"
#include "game/ui/behaviours/beat_animation.h"
#include "game/ui/behaviours/params.h"

COMPONENT(Musician, Component, parentPlayEffect)

Musician& Musician::CreateOnMap(std::string_view instrumentId, Object& place) {
    Musician& musician = *Instantiate("map/musician", {&place})->Get<Musician>();
    musician.SetCharacterValues(instrumentId);
    return musician;
}

void Musician::SetCharacterValues(std::string_view instrumentId) {
    SetCharacterValues(instrumentId, GameController::Instance()->currentWorldType);
}

void Musician::SetCharacterValues(std::string_view instrumentId, EWorldType world) {
    m_InstrumentType = InstrumentManager::GetInstrumentType(instrumentId);
    NpcAccessories& accessories = *Get<NpcAccessories>();
    accessories.SetInstrumentObject(instrumentId);
    accessories.Body().Get<Animator>()->Play("idle", Random::Float());  // a band doesn't breathe as one
    accessories.SetCharacterAssets(world);
}

BeatAnimationController& Musician::BeatAnimation() const { return *Get<NpcAccessories>()->Body().Get<BeatAnimationController>(); }

// ---- With a track

void Musician::SetAudioController(SequencerTrackAudioController& audioController) {
    m_AudioController = &audioController;
    // The volume is read once, here. Unmuting returns to this value, so a master volume changed
    // later on the track isn't what comes back.
    m_DefaultVolume = audioController.MasterVolume();
    BeatAnimation().SetInstrument(audioController.InstrumentName());
    audioController.SetBeatAnimation(&BeatAnimation());
    audioController.playEffectTransform = parentPlayEffect;
}

void Musician::TrackPlay() {
    ShowPlaying(true);
    // Needs SetAudioController before it, as do the other track methods: the pointer is used
    // unchecked.
    m_AudioController->ContinueTrack();
    m_AudioController->Update();
}

void Musician::OnFrame() { m_AudioController->Update(); }

void Musician::TrackPause() {
    ShowPlaying(false);
    m_AudioController->PauseTrack();
}

void Musician::TrackStop(float fadeOutDuration) {
    ShowPlaying(false);
    m_AudioController->StopTrack(true, fadeOutDuration);
}

void Musician::UpdateMuted() {
    m_IsMuted = !m_IsMuted;
    BeatAnimation().Get<Animator>()->SetBool(AnimationParam::isDisabled, m_IsMuted);
    // Comes after the flag has flipped, since ShowPlaying reads it to choose between playing and
    // resting.
    ShowPlaying(m_AudioController->IsPlaying());
    m_AudioController->MuteTrack(m_IsMuted ? 0 : m_DefaultVolume, m_IsMuted);
    if (m_IsMuted) m_AudioController->RefreshScheduleNotes();  // or notes would still rise from it
}

void Musician::ShowPlaying(bool isPlaying) {
    // A muted musician that plays stays switched on, so OnFrame goes on updating its track. Only
    // its pose rests.
    SetOn(isPlaying);
    if (isPlaying && !m_IsMuted) return BeatAnimation().SetPlay();
    BeatAnimation().SetRest();
}
