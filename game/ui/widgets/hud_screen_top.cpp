/*
 * Multiplies a top bar's height once, at start, by the factor current for the screen.
 */
#include "game/ui/widgets/hud_screen_top.h"

#include "engine/interface/rect_transform.h"

COMPONENT(HudScreenTopCenter, Component, scale)
COMPONENT(HudScreenTopRight, HudScreenTopCenter, leftSideObject, offsetRight)

void HudScreenTopCenter::OnStart() {
    RectTransform& bar = RectTransform::Of(Owner());
    bar.SetHeight(bar.Height() * scale.Current());
}

void HudScreenTopRight::OnStart() {
    // A neighbour at x 20 that is 300 wide gives a left margin of 320.
    const float left = leftSideObject->Width() + leftSideObject->AnchoredPosition().x;
    RectTransform::Of(Owner()).SetMargins({.left = left, .right = offsetRight});
    HudScreenTopCenter::OnStart();
}
