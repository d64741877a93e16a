#pragma once

#include "engine/objects/component.h"

// Tells code of a click on the Button of its object, which stays off until somebody waits for one.
class InputClickCaller : public Component {
public:
    Event<> onClicked;

    void EnableButton(bool enable);
    void OnClick() { onClicked.Raise(); }  // bind the button to it

protected:
    void OnStart() override { EnableButton(m_IsButtonEnabled); }

private:
    bool m_IsButtonEnabled = false;
};

// The base of interface parts that act while they are pressed.
class PointerListener : public Component {
protected:
    void OnPointerDown(const PointerEvent&) override { ButtonDown(); }
    void OnPointerUp(const PointerEvent&) override { ButtonUp(); }
    virtual void ButtonDown() {}
    virtual void ButtonUp() {}
};

// For whoever polls a button: bind its onPress and onRelease.
class CheckButtonHeldDown : public Component {
public:
    bool IsHeldDown() const { return m_IsHeldDown; }
    void OnPress() { m_IsHeldDown = true; }
    void OnRelease() { m_IsHeldDown = false; }

private:
    bool m_IsHeldDown = false;
};
