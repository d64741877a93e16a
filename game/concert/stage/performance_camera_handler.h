#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

struct KeyboardSlide;

// On the concert's camera: steps back for the keyboard, and keeps the curtains at the view's edges.
class PerformanceCameraHandler : public SingletonComponent<PerformanceCameraHandler, TimedBehaviour> {
public:
    float cameraSizeDefault = 5.4f, cameraSizeZoomOut = 6.48f;
    float cameraScrollZoomOut = 0;  // its height then
    Ref<Object> curtainLeft, curtainRight;
    float curtainDistanceMin = 0;  // from the middle: a narrow screen sees only their hems

    void ZoomOut(bool isOut, const KeyboardSlide& slide);

protected:
    void OnStart() override;
    void Apply() override { Show(Blend(m_From, m_To, m_Curve)); }

private:
    void Show(float share);

    Curve m_Curve;
    float m_Share = 0, m_From = 0, m_To = 0;  // 1: stepped back
};
