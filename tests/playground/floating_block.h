#pragma once

#include "engine/objects/component.h"

class AudioSource;
class FloatingBlock;
class RigidBody;

// A place in the melody. It takes a loose block that lies in its trigger.
class SpringSlot : public Component {
public:
    Ref<FloatingBlock> block;

protected:
    void OnTriggerStay(Collider& other) override;
};

// A note that a spring pulls to the finger that holds it, else to its slot, else back to its place in the water.
class FloatingBlock : public Component {
public:
    int semitones = 0;  // above C
    bool isPinned = false;
    Asset<Template> sparkle;

    bool IsLoose() const { return !m_Finger && !m_Slot && !isPinned; }
    void Settle(SpringSlot& slot);
    void SingAt(double audioTime);

protected:
    void OnCreate() override;
    void OnStep() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

private:
    Routine Sing();
    Routine Glitter();

    Ref<RigidBody> m_Body;
    Ref<SpringSlot> m_Slot;
    std::optional<int> m_Finger;
    Vector2 m_Home, m_FingerPlace;
    float m_HomeAngle = 0;
    int64_t m_DropStep = -1;
    friend SpringSlot;
};
