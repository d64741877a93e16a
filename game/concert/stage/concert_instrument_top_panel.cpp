/*
 * Adds a volume panel, an instrument choice and concert analytics to the keyboard's top bar. The
 * overrides for closing and toggling wrap the base class's own handling. Choosing an instrument is
 * a routine that pauses the band, waits for the shelf to close and hands the result to
 * PerformanceManager, which in turn calls RefreshContent here.
 */
#include "game/concert/stage/concert_instrument_top_panel.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "engine/interface/slider.h"
#include "game/analytics/analytics_manager.h"
#include "game/concert/stage/performance_manager.h"
#include "game/economy/instruments/instrument_selection.h"
#include "game/keyboards/virtual_instrument_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/ui/behaviours/single_scale.h"

COMPONENT(ConcertInstrumentTopPanel, VirtualInstrumentTopPanel, scalerMixerPanel, mixerVolumeSlider, imageInstrument,
          OnButtonMixer, OnButtonInstrument, SetMixerVolume)

void ConcertInstrumentTopPanel::RefreshContent(std::string_view instrumentName) {
    imageInstrument->SetSprite(Asset<Sprite>::Load(Join("band/", instrumentName)));
    Refresh(InstrumentManager::IsDrumInstrument(instrumentName));
}

void ConcertInstrumentTopPanel::OnClose() {
    // The panel's flag is reset too, so the next press of the mixer button opens it.
    EnableMixerPanel(false);
    VirtualInstrumentTopPanel::OnClose();
}

void ConcertInstrumentTopPanel::OnToggleEffects() {
    VirtualInstrumentTopPanel::OnToggleEffects();
    // Read after the base call, so the event tells the state that the toggle has left.
    if (IsEffects()) return AnalyticsManager::Instance()->SendConcertPianoKeyboardToggleEffectsOnEvent();
    AnalyticsManager::Instance()->SendConcertPianoKeyboardToggleEffectsOffEvent();
}

void ConcertInstrumentTopPanel::OnToggleKeyColors() {
    VirtualInstrumentTopPanel::OnToggleKeyColors();
    if (IsColoredKeys()) return AnalyticsManager::Instance()->SendConcertPianoKeyboardToggleColorsOnEvent();
    AnalyticsManager::Instance()->SendConcertPianoKeyboardToggleColorsOffEvent();
}

void ConcertInstrumentTopPanel::SetMixerVolume(float volume) {
    // Goes to each keyboard in the list, not just to the active one.
    for (const Ref<VirtualInstrumentManager>& keyboard : keyboards) keyboard->mixerVolume = volume;
}

void ConcertInstrumentTopPanel::EnableMixerPanel(bool enable) {
    m_IsMixerOpen = enable;
    mixerVolumeSlider->SetOn(enable);
    if (enable) return scalerMixerPanel->ScaleUp();
    scalerMixerPanel->ScaleDown();
}

void ConcertInstrumentTopPanel::OnButtonInstrument() {
    // A second press while the shelf is open must not start another routine: its MusicPlay would
    // act on a band that is already paused.
    if (!m_Choice.IsRunning()) m_Choice = ChooseInstrument();
}

// The band waits meanwhile.
Routine ConcertInstrumentTopPanel::ChooseInstrument() {
    PerformanceManager& concert = *PerformanceManager::Instance();
    InstrumentSelection& shelf = *InstrumentSelection::Instance();
    // Held keys are let go before the shelf opens.
    for (const Ref<VirtualInstrumentManager>& keyboard : keyboards) keyboard->ClearKeyTouches();
    shelf.Open();
    // MusicPlay is a toggle, so the state is noted first: a playing band is paused here and
    // resumed by the second call, while a paused one is left alone by both.
    const bool wasPlaying = concert.IsCurrentlyPlaying();
    if (wasPlaying) concert.MusicPlay();
    while (shelf.IsOpen()) co_await Frame();
    // An empty selection keeps the present instrument. The change comes before the band resumes.
    if (!shelf.SelectedInstrument().empty()) concert.ChangeVirtualPianoInstrument(shelf.SelectedInstrument());
    if (wasPlaying) concert.MusicPlay();
}
