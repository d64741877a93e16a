#pragma once

#include "engine/objects/component.h"

class Camera;
class CameraZoom;
class ScrollingLayer;
class WorldInput;

// Lets the latest finger drag the camera on its object, which glides on afterwards and is pulled back into its bounds.
// The base of each scene's own camera drag. Swiping is off at first. Its shares count per frame.
class CameraSwipe : public Component {
public:
    float sensitivity = 2;
    float swipeForce = 0.2f;            // the share of the movement that the camera makes
    float inertia = 0.08f;              // the share that a glide loses
    float openMenuThresholdMax = 0.5f;  // a touch that moved the camera further was a drag
    float overshootMax = 1000;          // how far beyond the bounds may be seen: what scenery there is

    void ResetSwiping();      // ends a drag or a glide at once
    void OnReset() override;  // the same, and swiping is on again
    void SubscribeTouchEvents();
    void UnsubscribeTouchEvents();

    // ---- Switches
    void SetPlayerInput(bool isEnabled);  // touches, bounds and swiping together; on only once the puzzle's input is
    void SetPuzzleInputEnabled(bool isEnabled) { m_IsPuzzleInputEnabled = isEnabled; }
    void SetSwipeEnabled(bool isEnabled) { m_IsSwipeEnabled = isEnabled; }
    void SetHorizontalSwipeEnabled(bool isEnabled) { m_IsHorizontalSwipeEnabled = isEnabled; }
    void SetVerticalSwipeEnabled(bool isEnabled) { m_IsVerticalSwipeEnabled = isEnabled; }
    bool IsSwipeEnabled() const { return m_IsSwipeEnabled; }
    bool HasTouchMovedCamera() const { return m_TotalDragDelta > openMenuThresholdMax; }  // the latest touch

    // ---- Bounds. These four name limits of the camera's centre: the first when zoomed out fully, the others as it is now.
    virtual void SetScreenBounds(float minX, float maxX, float minY, float maxY);
    virtual void SetScreenBoundsTop(float maxY);
    virtual void SetScreenBoundsBottom(float minY);
    // These name limits of what is seen.
    virtual void SetScreenBoundsEdgeLeft(float x) { m_Bounds.min.x = x; }
    virtual void SetScreenBoundsEdgeRight(float x) { m_Bounds.max.x = x; }
    void SetScreenBoundsEdges(Rect edges) {
        m_Bounds = edges;
        m_IsScreenBounds = true;
    }
    const Rect& Bounds() const { return m_Bounds; }
    Vector2 PositionInBounds() const;  // the nearest; where the view is too large, the left and the lower limit win
    virtual bool CheckBounds();        // half of the way back

    // ---- The view, as of the last refresh
    void RefreshDimensions();
    void RefreshDimensions(float orthoSize);
    float CameraHalfWidth() const { return m_HalfExtent.x; }
    float GetCurrentPosLeft() const { return Owner().Position().x - m_HalfExtent.x; }
    float GetCurrentPosRight() const { return Owner().Position().x + m_HalfExtent.x; }
    float GetCurrentPosTop() const { return Owner().Position().y + m_HalfExtent.y; }
    void ShowBackgroundFirework() const;  // somewhere in the view

    virtual void SetScrollingLayers(const std::vector<Ref<ScrollingLayer>>& /*layers*/) {}
    virtual void EnableLayerScrolling(bool /*enable*/) {}

protected:
    static constexpr float RestingDelta = 0.01f;  // a glide ends below it

    void OnCreate() override;
    void OnFrame() override;

    virtual void OnTouchDown(Object* touch);
    virtual void OnTouchUp(Object* touch);
    virtual Routine DragToMove(Ref<Object> touch);

    // The steps of a drag, for subclasses with a routine of their own.
    bool IsFollowing(const Ref<Object>& touch) const;  // false also where the touch was dropped without an event
    void DragStep(Vector2 touchMovement, float force);
    void GlideStep(float force);

    Ref<Camera> m_MyCamera;
    Ref<CameraZoom> m_CameraZoomInput;
    Ref<WorldInput> m_WorldInput;

    Vector2 m_Delta;  // of the drag or glide, in units
    float m_TotalDragDelta = 0;
    Vector2 m_HalfExtent;
    Rect m_Bounds;
    bool m_IsDragging = false, m_IsScreenBounds = false;
    bool m_IsSwipeEnabled = false, m_IsPlayerInputEnabled = true, m_IsPuzzleInputEnabled = false;
    bool m_IsHorizontalSwipeEnabled = true, m_IsVerticalSwipeEnabled = true;

private:
    RoutineHandle m_Drag;
};

namespace CameraUtils {
inline float GetWorldSpaceUnits(float orthographicSize, float pixels, float screenHeight) {
    return pixels * 2 * orthographicSize / screenHeight;
}
}  // namespace CameraUtils
