#pragma once
// A drag that is shown without the puzzle's hints, in any scene.

#include "engine/objects/component.h"

// Drags from the object "Note" to "Snap" and rests at "Pointing Hand Idle Position", until the note is touched.
class TutorialPointingHandController : public Component {
public:
    Vector3 pivotPointOffset{1, -1, 0};
    float lerpCoefficient = 0.1f;

    void OnNoteTouched() { m_IsNoteTouched = true; }
    void OnNoteReleased();

protected:
    void OnEnable() override { PlayAnimation(); }

private:
    void PlayAnimation();
    Routine PlayAgain();
    Routine Animate();
    Routine MoveToTarget(std::string_view name);
    Routine TurnTo(float angle);

    RoutineHandle m_Animation;
    bool m_IsNoteTouched = false;
};

// On that note, at or below the hand: tells it when the note is taken, and when it is dropped outside a slot.
class TutorialNoteController : public Component {
protected:
    void OnFrame() override;

private:
    bool m_IsGrabbed = false;
};
