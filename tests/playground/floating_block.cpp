/*
 * Moves blocks that can be dragged by a finger and dropped into slots. In each step a spring pulls
 * the block to its target, and the pointer events only change what that target is. A slot notices
 * a dropped block by touch and calls Settle, which links the two in both directions; picking the
 * block up has to undo both links. Pressing a block also plays its note and starts its animation.
 */
#include "tests/playground/floating_block.h"

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/sorting_group.h"
#include "engine/interface/pointer_event.h"
#include "engine/physics/physics.h"
#include "engine/sound/audio.h"
#include "engine/sound/audio_source.h"

COMPONENT(SpringSlot, Component, block)
COMPONENT(FloatingBlock, Component, semitones, isPinned, sparkle)

namespace {
constexpr float HoldingSpring = 300, HomeSpring = 20;  // force for each unit of distance
constexpr float Damping = 0.72f;                       // of the velocity, in each step
constexpr float BobHeight = 0.04f, BobSpeed = 2;

void ShowIn(Object& block, std::string_view layer) { block.Get<SortingGroup>()->layer = SortingLayer::Named(layer); }
}  // namespace

// Only in the step after the drop: on its way home a block passes other slots.
void SpringSlot::OnTriggerStay(Collider& other) {
    // A block dropped in step 100 is taken in step 101 or not at all. If the slot is full, the
    // block floats home.
    const auto dropped = other.Get<FloatingBlock>();
    if (!block && dropped && dropped->IsLoose() && Time::StepCount() == dropped->m_DropStep + 1) dropped->Settle(*this);
}

void FloatingBlock::OnCreate() {
    m_Body = Get<RigidBody>();
    m_Home = Owner().Position().XY();
    m_HomeAngle = Owner().Angle();
    // Twelve semitones double the pitch: 12 gives 2, 7 about 1.5, -12 gives 0.5. Without the cast,
    // 7 / 12 would be 0.
    Get<AudioSource>()->SetPitch(std::exp2(static_cast<float>(semitones) / 12));
    SetOn(!isPinned);
}

void FloatingBlock::OnStep() {
    const Vector2 bob{0, BobHeight * std::sin(Time::StepTime() * BobSpeed)};
    // The finger goes before the slot and the slot before home; only at home does the block bob.
    const Vector2 target = m_Finger ? m_FingerPlace : m_Slot ? m_Slot->Owner().Position().XY() : m_Home + bob;
    m_Body->AddForce((target - Owner().Position().XY()) * (IsLoose() ? HomeSpring : HoldingSpring));
    // Works by step, not by second: without a force, ten steps leave about 4% of the speed.
    m_Body->velocity *= Damping;
    Owner().SetRotation(Quaternion::Blend(Owner().Rotation(), Quaternion::AboutZ(IsLoose() ? m_HomeAngle : 0), 0.2f));
}

void FloatingBlock::OnPointerDown(const PointerEvent& event) {
    if (m_Finger) return;
    m_Finger = event.finger;
    m_FingerPlace = event.WorldPosition();
    // Clears both sides, or the slot would count as full and refuse other blocks.
    if (m_Slot) std::exchange(m_Slot, nullptr)->block = nullptr;
    ShowIn(Owner(), "Foreground_02");
    SingAt(Audio::Time());
}

void FloatingBlock::OnDrag(const PointerEvent& event) {
    if (m_Finger == event.finger) m_FingerPlace = event.WorldPosition();
}

void FloatingBlock::OnPointerUp(const PointerEvent& event) {
    // Also leaves when no finger holds the block.
    if (m_Finger != event.finger) return;
    m_Finger.reset();
    m_DropStep = Time::StepCount();
    ShowIn(Owner(), "Middle");
}

void FloatingBlock::Settle(SpringSlot& slot) {
    m_Slot = &slot;
    slot.block = this;
    // Comes last, because Glitter reads the place from m_Slot.
    Glitter();
}

void FloatingBlock::SingAt(double audioTime) {
    Get<AudioSource>()->PlayAt(audioTime);
    AtAudioTime(*this, audioTime, [this] { Sing(); });
}

Routine FloatingBlock::Sing() {
    Get<Animator>()->SetBool("Singing", true);
    co_await Frame();
    Get<Animator>()->SetBool("Singing", false);
}

Routine FloatingBlock::Glitter() {
    // Uses the slot only here, at the start, so the effect plays to its end even if the block is
    // taken away meanwhile.
    const Ref<ParticleSystem> effect = Instantiate(*sparkle, {.position = m_Slot->Owner().Position()}).Get<ParticleSystem>();
    while (effect->IsPlaying()) co_await Frame();
    effect->Owner().Destroy();
}
