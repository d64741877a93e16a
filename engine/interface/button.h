#pragma once

#include "engine/interface/control.h"

class Button : public Control {
public:
    Event<> onClick;

    void Click();  // as a finger would: nothing unless it is usable

protected:
    void OnTapped(const PointerEvent&) override { Click(); }
};

// A switch that a tap flips. A real change raises onValueChanged inside the call, whoever made it.
class Toggle : public Control {
public:
    Event<bool> onValueChanged;
    Ref<Object> checkmark;  // active while the value is true; may be none

    bool Value() const { return m_Value; }
    void SetValue(bool value);
    void SetValueWithoutEvent(bool value);

protected:
    void OnCreate() override { SetValueWithoutEvent(m_Value); }
    void OnReset() override {
        Control::OnReset();
        SetValueWithoutEvent(m_Value);
    }
    void OnTapped(const PointerEvent&) override { SetValue(!m_Value); }

private:
    friend Declaration<Toggle>;
    bool m_Value = false;
};
