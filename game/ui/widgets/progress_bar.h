#pragma once

#include "engine/objects/component.h"

class RectTransform;
class Text;

// A bar whose fill grows in width, at once or over a moment; also in a paused game. Values run from 0 to 1.
// What is anchored to the fill's right side rides on its end.
class ProgressBar : public Component {
public:
    Ref<RectTransform> spriteProgressMask;                       // the fill, or a mask over it; its pivot is on the left
    float progressMaskHeight = 61, progressMaskEndValue = 1810;  // its size when full
    Ref<Text> textProgressValue;                                 // whole per cent
    float forcedStartValue = -1;                                 // -1: none

    void SetProgressValue(float value);  // during a fill it only changes where that ends
    // These three do nothing unless the value is above the present one.
    void FillUpToProgressValue(float value) { FillUpToProgressValue(1, value); }
    void FillUpToProgressValue(int includedSteps, float value);
    void FillUpToProgressValue(float value, float duration);
    void SetFillUpDuration(float secondsPerStep);  // else the Tuner's
    void Deactivate() { m_IsFillingUp = false; }   // the fill stops where it is

    bool IsFillingUp() const { return m_IsFillingUp; }
    float ProgressValue() const { return m_Value; }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Show(float value);

    std::optional<float> m_SecondsPerStep;
    float m_Value = 0, m_From = 0, m_To = 0, m_Timer = 0, m_Duration = 0;
    bool m_IsFillingUp = false, m_HasValue = false;
};

// The bar of the launch picture.
class ProgressBarInstance : public SingletonComponent<ProgressBarInstance, ProgressBar> {};
