/*
 * Moves the camera between its default and stepped-back views. One share from 0 to 1 drives size,
 * height and curtains: ZoomOut sets its ends, the timed base class runs it, and Show applies it.
 */
#include "game/concert/stage/performance_camera_handler.h"

#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "game/keyboards/keyboard_host.h"

COMPONENT(PerformanceCameraHandler, TimedBehaviour, cameraSizeDefault, cameraSizeZoomOut, cameraScrollZoomOut, curtainLeft,
          curtainRight, curtainDistanceMin)

void PerformanceCameraHandler::OnStart() {
    // A new screen shape changes the view's width, so the curtains are placed again at the present
    // share.
    Screen::OnChanged().Add(this, [this] { Show(m_Share); });
    Show(0);
}

void PerformanceCameraHandler::ZoomOut(bool isOut, const KeyboardSlide& slide) {
    m_Curve = *slide.curve;
    // Starts from where the camera is: turned back at 0.6, it runs from 0.6 to 0 without a jump.
    m_From = m_Share;
    m_To = isOut ? 1 : 0;
    Run(slide.immediate ? 0 : slide.duration);
}

void PerformanceCameraHandler::Show(float share) {
    m_Share = share;
    Camera& camera = *Get<Camera>();
    // Halfway, sizes 5.4 and 6.48 give 5.94. Set before HalfExtent is read below, as the extent
    // follows from it.
    camera.SetSize(Lerp(cameraSizeDefault, cameraSizeZoomOut, share));
    Owner().SetPositionXY({0, cameraScrollZoomOut * share});
    const float edge = std::max(camera.HalfExtent().x, curtainDistanceMin);
    curtainLeft->SetPositionXY({-edge, curtainLeft->Position().y});
    curtainRight->SetPositionXY({edge, curtainRight->Position().y});
}
