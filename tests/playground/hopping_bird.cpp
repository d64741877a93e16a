#include "tests/playground/hopping_bird.h"

#include "engine/drawing/animation/animator.h"
#include "engine/sound/audio.h"
#include "engine/sound/audio_source.h"
#include "tests/playground/floating_block.h"

COMPONENT(HoppingBird, Component, slots, goal, music, beatSeconds, PlayMelody)

namespace {
constexpr Vector3 AboveASlot{0, 0.62f};
constexpr float HopHeight = 0.8f;
constexpr float CrouchShare = 0.22f;  // of the clip "hop", before the feet leave the ground
constexpr double LeadSeconds = 0.61;  // no whole number of frames: the notes must not depend on those
}  // namespace

void HoppingBird::PlayMelody() {
    if (!IsPlaying()) m_Run = Run();
}

Routine HoppingBird::Run() {
    const Vector3 home = Owner().Position();
    music->Pause();
    m_FirstBeat = Audio::Time() + LeadSeconds;
    for (size_t beat = 0; beat < slots.size(); ++beat) {
        if (FloatingBlock* block = slots[beat]->block) block->SingAt(TimeOfBeat(beat));
    }
    for (size_t beat = 0; beat < slots.size(); ++beat)
        co_await Hop(slots[beat]->Owner().Position() + AboveASlot, TimeOfBeat(beat));
    co_await Hop(goal->Position(), TimeOfBeat(slots.size()));

    Animator& animator = *Get<Animator>();
    animator.Play("back_flip");
    co_await Seconds(animator.StateLength() + beatSeconds);
    Owner().SetPosition(home);
    animator.Play("landing");
    music->Resume();
}

// Led by the audio clock, so that eye and ear stay together when frames are late.
Routine HoppingBird::Hop(Vector3 to, double landingTime) {
    const Vector3 from = Owner().Position();
    const double seconds = Get<Animator>()->ClipLength("hop"), start = landingTime - seconds;
    while (Audio::Time() < start) co_await Frame();
    Get<Animator>()->Play("hop");
    while (Audio::Time() < landingTime) {
        const float share = InverseLerp(CrouchShare, 1, static_cast<float>((Audio::Time() - start) / seconds));
        Owner().SetPosition(Lerp(from, to, share) + Vector3(0, 4 * HopHeight * share * (1 - share)));
        co_await Frame();
    }
    Owner().SetPosition(to);
}
