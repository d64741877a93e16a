#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

class Animator;
class SpriteRenderer;
struct StageTrack;

// A lamp that swings while the band plays. It follows one track, now and then another, and changes colour with each of its notes.
class StageSlotLight : public TimedBehaviour {
public:
    std::vector<Ref<SpriteRenderer>> tinted;  // each keeps its alpha
    Ref<Animator> myAnimator;                 // with a RandomAnimSpeed
    int colorIndex = 0;
    float colorDuration = 0.1f;
    float audioChangeTimeMin = 0.5f, audioChangeTimeMax = 3;  // seconds with one track
    bool isFollowingDrums = false;                            // while the band has any that are awake

    void Init(const std::vector<Color>& colors);
    void SetPlaying(bool isPlaying);

protected:
    void Apply() override;

private:
    Routine FollowTracks();
    void SelectTrackToFollow();
    void OnNextStep(int column);

    std::vector<Color> m_Colors;
    Color m_StartColor;
    const StageTrack* m_Track = nullptr;
};
