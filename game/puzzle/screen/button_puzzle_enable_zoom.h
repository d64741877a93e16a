/*
 * Pairs a click that zooms with a toggle state that can also be set alone, without moving the
 * camera.
 */
#pragma once

#include "game/puzzle/screen/covered_button.h"

// Zooms onto a river, and back.
class ButtonPuzzleEnableZoom : public SingletonComponent<ButtonPuzzleEnableZoom, CoveredButton> {
public:
    void OnClick() { OnClick(false); }
    void OnClick(bool isFastZoom);
    void SetToggleZoomIn(bool isZoomIn) { m_IsToggleZoomIn = isZoomIn; }

private:
    bool m_IsToggleZoomIn = false;
};
