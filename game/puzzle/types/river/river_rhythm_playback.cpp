/*
 * A tap plays the solution as one-shot samples, one a beat, while the sprite is half transparent
 * and the object swells and shrinks. Play keeps m_IsPlaying raised for its whole run: the tap
 * handler ignores taps by it, and Pulse loops on it.
 */
#include "game/puzzle/types/river/river_rhythm_playback.h"

#include "engine/drawing/sprite_renderer.h"
#include "game/core/context/game_controller.h"

COMPONENT(RiverRhythmPlayback, Component, solution, samples, OnColliderTouchUp)

namespace {
constexpr float LeadIn = 0.5f;  // seconds
constexpr float PlayingAlpha = 0.5f;
constexpr float PulseSize = 0.1f, PulseRate = 8;
}  // namespace

void RiverRhythmPlayback::OnColliderTouchUp(Object*) {
    if (!m_IsPlaying) Play();
}

Routine RiverRhythmPlayback::Play() {
    const RaisedFlag playing(m_IsPlaying);
    SpriteRenderer& sprite = *Owner().GetInChildren<SpriteRenderer>();
    const float alpha = std::exchange(sprite.color.a, PlayingAlpha);
    Pulse();
    co_await Seconds(LeadIn);
    for (const int sample : solution) {
        Owner().Children().at(0)->Send("Highlight");
        Get<AudioSource>()->PlayOneShot(samples.at(sample));
        // At a tempo of 120 this waits 0.5 seconds. The last beat is waited out too before the
        // alpha comes back.
        co_await Seconds(60.f / static_cast<float>(GameController::Instance()->currentPuzzleTempo));
    }
    sprite.color.a = alpha;
}

Routine RiverRhythmPlayback::Pulse() {
    const Vector3 scale = Owner().LocalScale();
    while (m_IsPlaying) {
        // The sine plus 1 runs from 0 to 2, so each axis aims at 0 to 0.2 above the resting scale.
        const Vector3 swollen = scale + Vector3(1, 1, 1) * PulseSize * (std::sin(PulseRate * Time::StepTime()) + 1);
        Owner().SetLocalScale(Lerp(Owner().LocalScale(), swollen, 0.5f));
        co_await EndOfFrame();
    }
    Owner().SetLocalScale(scale);
}
