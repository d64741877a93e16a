/*
 * Labels the world in front from a table of names and colours, and lets the ribbon's arrows turn
 * the sphere unless game UI is active.
 */
#include "game/world/hub/hub_world_banner.h"

#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text/world_text.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_sphere.h"

RECORD(WorldBannerData, worldType, bannerColor, worldName)
COMPONENT(HubWorldBanner, Component, textBanner, bannerImage, bannerData, OnLeftArrow, OnRightArrow)

void HubWorldBanner::SetBanner(EWorldType worldType) {
    const auto banner = std::ranges::find(bannerData, worldType, &WorldBannerData::worldType);
    // A world without a row keeps the last text and colour.
    if (banner == bannerData.end()) return;
    bannerImage->color = banner->bannerColor;
    textBanner->SetText(banner->worldName);
}

// A swipe to the right brings the island on the left to the front, so arrow and swipe are
// opposite.
void HubWorldBanner::OnLeftArrow() {
    if (!CanvasHubManager::IsGameUiActive()) HubSphere::Instance()->OnSwipeRight();
}

void HubWorldBanner::OnRightArrow() {
    if (!CanvasHubManager::IsGameUiActive()) HubSphere::Instance()->OnSwipeLeft();
}
