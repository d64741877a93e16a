#pragma once

#include "engine/drawing/animation/animated_part.h"

// Plays the clips of an Animation on its object and the ones below, in game time, once a frame after all OnFrame.
// Off or inactive it stands still; its parameters, its state and the pose stay.
class Animator : public Component {
public:
    float speed = 1;  // 0 stands still

    // Only the value at the end of the frame's updates counts. An unknown name is logged once and ignored.
    void SetBool(AnimationId parameter, bool value);
    bool GetBool(AnimationId parameter) const;

    // Starts a state at a share of its length, without a cross-fade. It lasts until the parameters ask for another one.
    void Play(AnimationId state, float share = 0);
    AnimationId State() const;  // a state is named like its clip
    float StateLength() const;  // in seconds at speed 1
    float StateShare() const;   // 0 to 1; a loop begins at 0 again
    float ClipLength(AnimationId clip) const;

    // Of the parts that its animation keys, the first that is missing or has nothing to colour; empty where all is well.
    std::string FirstBadPart() const;

    static void AdvanceAll();  // the engine's

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnReset() override;

private:
    friend Declaration<Animator>;

    const AnimationClip* CurrentClip() const;
    AnimatedPart Bind(const Animation::Part& part) const;
    void WarnOnce(std::string_view kind, AnimationId unknown);

    void Advance();
    void FollowParameters();
    void Begin(const AnimationClip& clip, float fadeSeconds, double time = 0);
    void RunClip(double seconds);
    bool RaiseDueEvents();
    void Raise(const std::string& event);
    void RunBlink(float seconds);
    void ShowPose();
    bool HasEnded() const;

    Asset<Animation> m_Animation;

    std::vector<AnimatedPart> m_Parts;
    uint64_t m_Parameters = 0;
    const AnimationClip *m_Clip = nullptr, *m_AskedClip = nullptr;  // none until something is played or asked for
    double m_Time = 0;
    size_t m_NextEvent = 0;
    int m_BeginCount = 0;
    float m_FadeLeft = 0, m_FadeSeconds = 0;
    float m_BlinkTime = 0;  // below 0 while it waits
    std::vector<uint32_t> m_WarnedOf;
    bool m_IsListed = false;
};
