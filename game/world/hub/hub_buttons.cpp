/*
 * Each component does its one piece of arranging in OnStart and then has no further work.
 */
#include "game/world/hub/hub_buttons.h"

#include "engine/interface/rect_transform.h"
#include "game/core/context/tuner.h"

COMPONENT(HubButtonGroupBottomLeft, Component, parentWidth)
COMPONENT(HubSidePanel, Component, parentButtons, buttonOrder)
COMPONENT(HubSimonSays, Component)

void HubButtonGroupBottomLeft::OnStart() { RectTransform::Of(Owner()).SetWidth(parentWidth.Current()); }

void HubSidePanel::OnStart() {
    for (const Ref<Object>& button : buttonOrder) {
        // Each button goes behind the ones before it, so the column ends up in the order of
        // buttonOrder, after any children that were already there.
        button->SetParent(parentButtons.Get(), EKeep::LocalValues);
        button->PlaceLast();
    }
}

void HubSimonSays::OnStart() {
    if (!Tuner::Instance()->enableMiniGameSimonSays) Owner().SetActive(false);
}
