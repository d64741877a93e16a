/*
 * Moves a tapped element between its resting place and the front, and plays its tune there.
 * OnClick toggles: ZoomIn notes the resting place, has the WelcomeScreen present the element and
 * starts move and tune; ZoomOut starts the way back and ends the presentation. Both moves run
 * through MoveTo, whose end points Apply blends. The element drops behind the fader only once the
 * way back has finished, or when another one is presented.
 */
#include "game/world/welcome/welcome_element_zoom_in.h"

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/sorting_group.h"
#include "game/analytics/analytics_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/ui/behaviours/params.h"

COMPONENT(WelcomeElementZoomIn, TimedBehaviour, elementType, zoomPosition, zoomScale, duration, curve, instrument, tune,
          secondsPerNote, animator, clips, OnClick, OnColliderTouchDown)

namespace {
// As the reports know them, in the order of EInteractiveElement.
constexpr std::string_view MusicianNames[] = {"Bossy", "Kitaro", "Sticky", "Okto", "Finga"};
}  // namespace

void WelcomeElementZoomIn::Apply() {
    const float scale = Blend(m_StartScale, m_EndScale, curve);
    Owner().SetPositionXY(Blend(m_StartPosition, m_EndPosition, curve));
    Owner().SetLocalScale({scale, scale, 1});
}

void WelcomeElementZoomIn::OnFinished() {
    m_State = m_State == EState::ZoomIn ? EState::ReadyZoomedIn : EState::ReadyZoomedOut;
    if (m_State == EState::ReadyZoomedOut) PushToBehindFader();
}

void WelcomeElementZoomIn::OnClick() {
    if (IsInFront()) return ZoomOut();
    if (WelcomeScreen::Instance()->CanPresent()) ZoomIn();
}

void WelcomeElementZoomIn::OnReset() {
    if (m_State == EState::ReadyZoomedOut) return;
    ZoomOut();
    // Steps the move by its whole length at once, so that a page change needn't wait for the way
    // back.
    Advance(duration);
}

void WelcomeElementZoomIn::PushToBehindFader() {
    if (!m_DefaultParent) return;  // it has never left
    if (const auto group = Get<SortingGroup>()) {
        group->layer = SortingLayerParam::Middleground_01;
    } else if (Owner().Parent() != m_DefaultParent.Get()) {
        Owner().SetParent(m_DefaultParent.Get());
    }
}

void WelcomeElementZoomIn::ZoomIn() {
    WelcomeScreen& screen = *WelcomeScreen::Instance();
    // A tap on the way back finds the element between its two places, so the resting place is
    // noted only at full rest. With a rest scale of 1, a tap at 1.3 would otherwise make 1.3 the
    // new rest.
    if (m_State == EState::ReadyZoomedOut) {
        m_DefaultParent = Owner().Parent();
        m_RestPosition = Owner().Position().XY();
        m_RestScale = Owner().LocalScale().x;
    }
    // Present pushes all elements behind the fader, this one too, so it has to come before the
    // raising below.
    screen.Present(*this);
    if (const auto group = Get<SortingGroup>()) {
        group->layer = SortingLayerParam::Foreground_04;
    } else {
        Owner().SetParent(screen.parentZoomIn.Get());
    }
    m_State = EState::ZoomIn;
    MoveTo(zoomPosition, zoomScale);
    // ZoomOut lets the tune play on; without this stop a quick second tap would run two tunes at
    // once.
    m_Playing.Stop();
    m_Playing = Play();
    // The musicians come first in the enum, so the index also tells them from the rest:
    // Character_Keys is 4 and is reported, Island_Universal is 5 and isn't.
    if (const auto index = static_cast<size_t>(elementType); index < std::size(MusicianNames)) {
        AnalyticsManager::Instance()->SendWelcomeScreenMusicianTapEvent(MusicianNames[index]);
    }
}

void WelcomeElementZoomIn::ZoomOut() {
    m_State = EState::ZoomOut;
    MoveTo(m_RestPosition, m_RestScale);
    WelcomeScreen::Instance()->EndPresentation();
}

void WelcomeElementZoomIn::MoveTo(Vector2 position, float scale) {
    // Starting from the current place and scale lets a move turn round halfway without a jump.
    m_StartPosition = Owner().Position().XY();
    m_EndPosition = position;
    m_StartScale = Owner().LocalScale().x;
    m_EndScale = scale;
    Run(duration);
}

Routine WelcomeElementZoomIn::Play() {
    InstrumentManager& instruments = *InstrumentManager::Instance();
    const std::string name = InstrumentManager::GetInstrumentId(instrument);
    if (!tune.empty()) instruments.EnableAudioSources(name, true);
    for (size_t index = 0; index < tune.size(); ++index) {
        instruments.PlayNote(name, tune[index]);
        // The clips repeat when the tune is longer: with 3 clips, the note at index 4 gets clip 1.
        if (animator) animator->Play(AnimationId(clips.at(index % clips.size())));
        co_await Seconds(secondsPerNote);
    }
    if (animator) animator->Play("idle");
}
