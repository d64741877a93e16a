#pragma once

#include "game/puzzle/screen/covered_button.h"

class PaperButton;
class Sprite;

// Zooms onto a river, and back.
class ButtonPuzzleEnableZoom : public SingletonComponent<ButtonPuzzleEnableZoom, CoveredButton> {
public:
    Ref<PaperButton> look;
    Asset<Sprite> iconZoomIn, iconZoomOut;

    void OnClick() { OnClick(false); }
    void OnClick(bool isFastZoom);
    bool IsToggleZoomIn() const { return m_IsToggleZoomIn; }
    void SetToggleZoomIn(bool isZoomIn);

private:
    bool m_IsToggleZoomIn = false;
};
