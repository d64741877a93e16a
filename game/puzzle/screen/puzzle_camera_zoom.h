#pragma once

#include "game/core/camera/camera_zoom.h"

class PuzzleBaseController;

// The zoom of the puzzle's camera: by the held buttons and by itself, never by a pinch. A new zoom replaces a running one.
class PuzzleCameraZoom : public CameraZoom {
public:
    bool IsCurrentlyZoomDifference() const;  // from the default size
    Vector3 DefaultPuzzleCameraPosition() const { return m_DefaultPuzzleCameraPosition; }
    void SetDefaultPuzzleCameraPosition(Vector3 position) { m_DefaultPuzzleCameraPosition = position; }

    // To the default size; afterwards it sets the bounds and tells the bird that the puzzle has started.
    void ShowIntroZoom(PuzzleBaseController& builder, Vector2 target, float duration, float dictationPosX);
    void ShowDefaultZoomToTarget(Vector2 target, std::optional<float> duration, bool enableInputAfterDone);  // none: one beat
    void ShowPuzzleOutroZoom(Vector2 target, float duration);
    void ShowPuzzleZoom(AutoZoom zoom);  // and sets the bounds for what it shows
    void ShowZoomInRiver(bool isFastZoom);
    void ShowZoomOutRiver(bool isFastZoom);

protected:
    void OnStart() override;
    void UpdateCycleNormal() override {}
    void PressHoldZoomChangeValue(float offset) override;
    void UpdateBoundsAfterZoom() override;

private:
    Routine IntroZoom(Ref<PuzzleBaseController> builder, Vector2 target, float duration);
    Rect RiverView() const;
    float LeftBound() const;
    float RightBound() const;

    RoutineHandle m_IntroZoom;
    float m_DictationPosX = 0, m_BeatsPerMinute = 0;
    Vector3 m_DefaultPuzzleCameraPosition;
};
