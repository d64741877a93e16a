#pragma once

#include "engine/interface/graphic.h"
#include "engine/interface/pointer_event.h"

// What a finger works: one finger at a time. Off, it takes no touch and keeps its look; not interactable, it is tinted too.
// Touches reach it through the graphics on and below its object, and through its own rectangle where it has no graphic itself.
class Control : public Widget {
public:
    struct Colors {
        Color normal, pressed{0.86f, 0.86f, 0.86f, 1}, disabled{0.78f, 0.78f, 0.78f, 0.5f};
    };

    Event<> onPress, onRelease;  // always in pairs, also when it is hidden under the finger
    Event<> onInteractableChanged;

    bool IsInteractable() const { return m_Interactable; }
    void SetInteractable(bool interactable);
    bool IsUsable() const;  // enabled and interactable, and so are all groups above it
    bool IsPressed() const { return m_Finger != NoFinger; }

protected:
    void OnEnable() override { ShowState(); }
    void OnDisable() override { Release(); }
    void OnReset() override { ShowState(); }
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    bool Catches(Vector2 localPoint) const override;

    virtual void OnTapped(const PointerEvent&) {}
    bool IsHeldBy(const PointerEvent& event) const { return m_Finger == event.finger && IsUsable(); }

private:
    friend Declaration<Control>;
    static constexpr int NoFinger = INT32_MIN;

    void Release();
    void ShowState();
    const Color& StateColor() const;

    bool m_Interactable = true;
    Ref<Graphic> m_Target;  // what is tinted; may be none
    Colors m_Colors;
    int m_Finger = NoFinger, m_LiftedFinger = NoFinger;
};
