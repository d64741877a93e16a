#pragma once

#include "game/core/camera/camera_swipe.h"

// The drag of the puzzle's camera: by a single finger that holds nothing, and never past the bounds.
class PuzzleCameraSwipe : public CameraSwipe {
public:
    bool IsOverCameraSwipeBounds(Vector2 position, bool includeX, bool includeY, float extraNoteBlockMargin) const;  // in slots
    void SetScrollingLayers(const std::vector<Ref<ScrollingLayer>>& layers) override { m_ScrollingLayers = layers; }
    void EnableLayerScrolling(bool enable) override;
    bool CheckBounds() override;  // all of the way back

protected:
    void OnFrame() override;
    void OnTouchDown(Object* touch) override;
    Routine DragToMove(Ref<Object> touch) override;

private:
    std::vector<Ref<ScrollingLayer>> m_ScrollingLayers;
    float m_PreviousPosX = 0;
    bool m_EnableLayerScrolling = false;
};
