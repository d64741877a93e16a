#pragma once

#include "engine/interface/control.h"

// A value from left to right. A real change raises onValueChanged inside the call, whoever made it.
// The slider sets the horizontal anchors of fill and handle: each runs through the whole width of its parent.
class Slider : public Control {
public:
    Event<float> onValueChanged;
    Ref<RectTransform> fill, handle;  // either may be none

    float Value() const { return m_Value; }
    void SetValue(float value);  // clamped: set the range first
    void SetValueWithoutEvent(float value);
    float Share() const { return InverseLerp(m_Min, m_Max, m_Value); }

    void SetRange(float min, float max);  // clamps the value
    void SetWholeNumbers(bool wholeNumbers);

    Vector3 WorldPointAt(float share) const;  // of its track

protected:
    void OnCreate() override { SetValueWithoutEvent(m_Value); }
    void OnReset() override {
        Control::OnReset();
        SetValueWithoutEvent(m_Value);
    }
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;

private:
    friend Declaration<Slider>;

    RectTransform& Track() const;

    float m_Value = 0, m_Min = 0, m_Max = 1;
    bool m_WholeNumbers = false;
    float m_Grip = 0;  // from the handle's place to the finger that took it
};
