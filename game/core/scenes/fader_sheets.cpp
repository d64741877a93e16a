/*
 * Turns one progress value into the positions of a row of sheets, each setting off a fixed lag
 * after the one before.
 */
#include "game/core/scenes/fader_sheets.h"

#include "engine/interface/rect_transform.h"

COMPONENT(FaderSheets, Component, lag, edgeWidth, leavingDuration, curve)

void FaderSheets::ShowComing(float progress) {
    int turn = 0;
    for (Object* sheet : Owner().Children()) Place(*sheet, Travelled(turn++, progress) - 1);
}

void FaderSheets::ShowLeaving(float progress) {
    int turn = static_cast<int>(Owner().Children().size());
    for (Object* sheet : Owner().Children()) Place(*sheet, Travelled(--turn, progress));
}

float FaderSheets::Travelled(int turn, float progress) const {
    if (progress >= 1) return 1;
    // What the lags leave over for one sheet's own way. With three sheets and a lag of 0.24 that
    // is 1 - 0.48 = 0.52, so turn 2 starts at 0.48 and ends at 1.
    const float ownShare = 1 - lag * static_cast<float>(Owner().Children().size() - 1);
    return curve.Evaluate(std::clamp((progress - lag * static_cast<float>(turn)) / ownShare, 0.f, 1.f));
}

void FaderSheets::Place(Object& sheet, float screens) const {
    RectTransform& rectangle = RectTransform::Of(sheet);
    rectangle.SetAnchoredPosition({screens * (rectangle.Width() + edgeWidth), 0});
    sheet.SetActive(std::abs(screens) < 1);
}
