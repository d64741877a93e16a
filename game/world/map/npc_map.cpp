/*
 * Dresses a musician for its instrument and keeps its animation and its track in step. Create
 * makes the object and its body, which all later calls need. SetAudioController may then tie it to
 * a track, and SwitchState moves sound, beat animation and frame updates together.
 */
#include "game/world/map/npc_map.h"

#include "engine/data/unicode.h"
#include "engine/drawing/animation/animator.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/track_audio_controller.h"
#include "game/ui/behaviours/beat_animation.h"
#include "game/ui/behaviours/params.h"

COMPONENT(NpcMap, Component, isLooping)

namespace {
constexpr EInstrumentType LastDrawn = EInstrumentType::Synth_Lead_1, ForAllOthers = EInstrumentType::Misc_Marimba;
}  // namespace

NpcMap& NpcMap::Create(std::string_view instrumentId, Object& place) {
    NpcMap& musician = *Instantiate("map/musician", {&place})->Get<NpcMap>();
    musician.SetCharacterValues(InstrumentManager::GetInstrumentType(instrumentId));
    return musician;
}

void NpcMap::SetCharacterValues(EInstrumentType instrumentType) {
    // Relies on the enum's order: types after Synth_Lead_1 have no body and get the marimba's.
    // InstrumentNpc goes by this stored type too.
    m_InstrumentType = instrumentType <= LastDrawn ? instrumentType : ForAllOthers;
    m_Body = Instantiate(Join("map/musicians/", Unicode::Lower(Enum::Name(m_InstrumentType))), {&Owner()});
    m_Body->Get<Animator>()->Play("idle", Random::Float());
}

ENpcInstrument NpcMap::InstrumentNpc() const { return InstrumentManager::GetNpcInstrumentType(m_InstrumentType); }

// ---- With a track

void NpcMap::SetAudioController(SequencerTrackAudioController* audioController) {
    m_AudioController = audioController;
    if (audioController) {
        // Kept because muting sets the volume to 0, and UpdateMuted needs this value to bring the
        // sound back.
        m_DefaultVolume = audioController->MasterVolume();
        m_Body->Get<BeatAnimationController>()->SetInstrument(audioController->InstrumentName());
        audioController->SetBeatAnimation(m_Body->Get<BeatAnimationController>());
    }
    SwitchState(EState::StopTrack);
}

void NpcMap::SwitchState(EState nextState) {
    const bool runs = nextState == EState::PlayTrack || nextState == EState::MuteTrack;
    // UpdateMuted is a toggle, so it is called only when the wanted state differs. PlayTrack
    // brings a muted musician back; MuteTrack on a muted one changes nothing, and its track runs
    // on in silence.
    if (runs && m_IsMuted != (nextState == EState::MuteTrack)) UpdateMuted();
    ShowPlaying(nextState == EState::PlayTrack);
    // On only with a track that is to run, so OnFrame can use the controller without a test.
    SetOn(runs && m_AudioController);
    if (!m_AudioController) return;
    m_AudioController->isLooping = isLooping;
    if (nextState == EState::StopTrack) m_AudioController->StopTrack();
    if (nextState == EState::PauseTrack) m_AudioController->PauseTrack();
    if (runs && !IsPlaying()) m_AudioController->PlayTrack();
}

void NpcMap::OnFrame() {
    m_AudioController->Update();
    if (!isLooping && !IsPlaying()) SwitchState(EState::StopTrack);
}

void NpcMap::UpdateMuted() {
    m_IsMuted = !m_IsMuted;
    if (m_AudioController) m_AudioController->MuteTrack(m_IsMuted ? 0 : m_DefaultVolume, m_IsMuted);
    m_Body->Get<Animator>()->SetBool(AnimationParam::isDisabled, m_IsMuted);
    ShowPlaying(!m_IsMuted && IsPlaying());
}

bool NpcMap::IsPlaying() const { return m_AudioController && m_AudioController->IsPlaying(); }

void NpcMap::ShowPlaying(bool isPlaying) {
    if (isPlaying) return m_Body->Get<BeatAnimationController>()->SetPlay();
    m_Body->Get<BeatAnimationController>()->SetRest();
}
