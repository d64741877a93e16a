#pragma once

#include "engine/objects/component.h"

class AudioSource;
class SpringSlot;

// Plays the slots from left to right, and lands on each at the moment of its note.
class HoppingBird : public Component {
public:
    std::vector<Ref<SpringSlot>> slots;
    Ref<Object> goal;
    Ref<AudioSource> music;  // rests while the melody plays
    float beatSeconds = 0.5f;

    void PlayMelody();
    bool IsPlaying() const { return m_Run.IsRunning(); }
    double TimeOfBeat(size_t beat) const { return m_FirstBeat + static_cast<double>(beat) * beatSeconds; }

private:
    Routine Run();
    Routine Hop(Vector3 to, double landingTime);

    RoutineHandle m_Run;
    double m_FirstBeat = 0;
};
