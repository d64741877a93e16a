#pragma once

#include "game/music/theory/note.h"
#include "game/types/instrument_type.h"
#include "game/types/music_types.h"
#include "game/ui/behaviours/timed_behaviour.h"
#include "game/world/welcome/welcome_screen.h"

class Animator;

// A musician, an island or a button of the welcome. Tapped, it comes to the front, plays, and tells what it is.
// In the world it has a collider and a SortingGroup; on a canvas a Button that calls OnClick.
class WelcomeElementZoomIn : public TimedBehaviour {
public:
    enum class EState { ReadyZoomedOut, ReadyZoomedIn, ZoomIn, ZoomOut };

    WelcomeScreen::EInteractiveElement elementType{};
    Vector2 zoomPosition;  // in the world
    float zoomScale = 1.6f, duration = 0.35f;
    Curve curve;

    EInstrumentType instrument = EInstrumentType::Piano_Upright;
    std::vector<Note> tune;
    float secondsPerNote = 0.25f;
    Ref<Animator> animator;          // may be none
    std::vector<std::string> clips;  // one with each note, in turn

    void OnClick();
    void OnColliderTouchDown(Object*) { OnClick(); }
    void OnReset() override;
    void PushToBehindFader();

    bool IsInFront() const { return m_State == EState::ZoomIn || m_State == EState::ReadyZoomedIn; }

protected:
    void Apply() override;
    void OnFinished() override;

private:
    void ZoomIn();
    void ZoomOut();
    void MoveTo(Vector2 position, float scale);
    Routine Play();

    EState m_State = EState::ReadyZoomedOut;
    Ref<Object> m_DefaultParent;
    Vector2 m_RestPosition, m_StartPosition, m_EndPosition;
    float m_RestScale = 1, m_StartScale = 1, m_EndScale = 1;
    RoutineHandle m_Playing;
};
