/*
 * Joins one musician, its podium and its sign to one track. Init dresses the musician and hands it
 * the track; from then on a tap flips the musician's mute, and the podium's colour and the sign
 * follow the state that results. Taps do nothing until EnableInteraction has allowed them.
 */
#include "game/concert/band/npc_stage.h"

#include "engine/drawing/sprite.h"
#include "engine/drawing/sprite_renderer.h"
#include "game/analytics/analytics_manager.h"
#include "game/concert/band/musician.h"
#include "game/concert/stage/performance_info_bubble_manager.h"
#include "game/concert/stage/performance_manager.h"
#include "game/music/song/track_audio_controller.h"

COMPONENT(NpcStage, Component, musician, spritePodium, spriteSign, signOn, signOff, colorPodiumNeutral, OnColliderTouchDown)

void NpcStage::Init(SequencerTrackAudioController& audioController, Color colorPodiumActive) {
    m_InstrumentName = audioController.InstrumentName();
    m_ColorPodiumActive = colorPodiumActive;
    musician->SetCharacterValues(m_InstrumentName);
    // After the dressing, because it reaches for the beat animation on the body that
    // SetCharacterValues has just created.
    musician->SetAudioController(audioController);
    SetPodiumActive(true);
}

void NpcStage::OnColliderTouchDown(Object*) {
    if (!m_IsInteractive) return;
    PerformanceManager& concert = *PerformanceManager::Instance();
    PerformanceInfoBubbleManager::Instance()->SetActionDone();
    concert.OnHideTempoSlider();
    musician->UpdateMuted();
    // Asked after UpdateMuted, so this and the event below tell the new state.
    SetPodiumActive(!musician->IsMuted());

    concert.CountSongPackPlay();
    AnalyticsManager::Instance()->SendPerformanceNpcEvent(concert.PerformanceMode(), m_InstrumentName, musician->IsMuted());
}

void NpcStage::SetPodiumActive(bool enable) {
    spritePodium->color = enable ? m_ColorPodiumActive : colorPodiumNeutral;
    spriteSign->sprite = enable ? signOn : signOff;
}
