#pragma once

#include "game/puzzle/screen/covered_button.h"

class CheckButtonHeldDown;

// Zooms in or out for as long as it is held.
class ButtonPuzzleZoom : public CoveredButton {
public:
    bool isZoomIn = true;
    Ref<CheckButtonHeldDown> checkHoldDown;

    void Clear();

protected:
    void OnFrame() override;

private:
    void Press();

    std::optional<double> m_ZoomTapTimeStart;  // of the press that is under way
};
