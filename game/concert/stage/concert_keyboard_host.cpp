/*
 * Ties the on-screen keyboard to the concert. Showing and hiding it swaps the piano button and
 * moves the camera, sounding keys send up note effects, and openings, closings and key presses go
 * to analytics. It keeps no state of its own and reaches the concert's managers through their
 * instances.
 */
#include "game/concert/stage/concert_keyboard_host.h"

#include "game/analytics/analytics_manager.h"
#include "game/concert/stage/cache_performance_effects.h"
#include "game/concert/stage/performance_camera_handler.h"
#include "game/concert/stage/performance_manager.h"
#include "game/keyboards/button_piano_keyboard.h"
#include "game/keyboards/key_look.h"
#include "game/keyboards/keyboards.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/progression/statistics/user_analytics_concert_manager.h"

COMPONENT(ConcertKeyboardHost, KeyboardHost)

namespace {
// Musicians' notes go through ShowEffect, which leaves the size at 1, so this is also the scale
// itself.
constexpr float KeyNoteSize = 1.6f;  // times a musician's
}

void ConcertKeyboardHost::OnShow(const KeyboardSlide& slide) {
    ButtonPianoKeyboard::Instance()->Hide(false);
    PerformanceManager::Instance()->OnHideTempoSlider();
    // The camera gets the keyboard's own slide, so both take the same duration and curve, or both
    // jump when it is immediate.
    PerformanceCameraHandler::Instance()->ZoomOut(true, slide);
}

void ConcertKeyboardHost::OnHide(const KeyboardSlide& slide) {
    ButtonPianoKeyboard::Instance()->Show(false);
    PerformanceCameraHandler::Instance()->ZoomOut(false, slide);
}

float ConcertKeyboardHost::Tempo() const { return SequencerManager::Instance()->Tempo(); }

// Only the player's: a musician may have the same instrument.
void ConcertKeyboardHost::FadeOutKeyNotes(const std::string& instrument) {
    // A fade of 0, for the virtual instrument's notes alone.
    InstrumentManager::Instance()->FadeOutVirtualInstrumentNotes(instrument, 0);
}

void ConcertKeyboardHost::OnKeySounds(const VirtualInstrumentKey& key, bool isEffects) {
    if (!isEffects) return;
    // The note starts over the middle of its key but at the top edge of the piano area, so it
    // isn't drawn from within the keys. A keyboard must be showing, as its border is read here.
    const Vector3 aboveBar{key.look->TopCenter().x, ShowingKeyboard()->PianoAreaBorderTop(), 0};
    CachePerformanceEffects::Instance()->ShowKeyEffect(aboveBar, key.colorEffectSelected, KeyNoteSize);
}

void ConcertKeyboardHost::SendOpenEvent() { AnalyticsManager::Instance()->SendConcertPianoKeyboardOpenEvent(); }

void ConcertKeyboardHost::SendCloseEvent() { AnalyticsManager::Instance()->SendConcertPianoKeyboardCloseEvent(); }

void ConcertKeyboardHost::SendKeyEvent(const VirtualInstrumentKey& key, const std::string& instrument) {
    // The statistics may be absent, and then only the analytics event is sent.
    if (const auto statistics = UserAnalyticsConcertManager::Instance()) {
        statistics->IncreaseConcertParticipated();
        statistics->IncreaseParticipateInstrumentNotePlay(instrument);
    }
    AnalyticsManager& analytics = *AnalyticsManager::Instance();
    // A key pressed over MIDI has an event of its own, and the return keeps it from being sent as
    // a screen press too.
    if (key.touchType == EPianoKeyTouchType::Midi)
        return analytics.SendConcertMidiKeyboardPressKeyEvent(Enum::Name(key.note), key.isScaleNote);
    analytics.SendConcertPianoKeyboardPressKeyEvent(Enum::Name(key.note), key.isScaleNote);
}
