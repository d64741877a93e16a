#pragma once

#include "engine/objects/component.h"
#include "game/music/theory/note.h"

// A hand of the mole, which rings its bell.
class IntervalAnimalHandController : public Component {
public:
    Note note = Note::Z;
    Vector2 clapTogetherPosition, clapSeparatelyPosition;  // local
    float clapDuration = 0.25f;                            // out and back
    Ref<Object> arm;                                       // a sibling that hangs down from the shoulder; it reaches for the hand
    float armLength = 1;
    float ringAngle = 0;  // degrees by which it turns on its way

    void SetNote(Note newNote) { note = newNote; }
    void Play(bool together);

protected:
    void OnCreate() override;

private:
    Routine Shake(bool isTogether);
    void Pose(Vector2 target, float share);

    Vector2 m_StartPosition;
    float m_StartAngle = 0;
};
