#include "game/world/hub/hub_world_banner.h"

#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text/world_text.h"

RECORD(WorldBannerData, worldType, bannerColor, worldName)
COMPONENT(HubWorldBanner, Component, textBanner, bannerImage, bannerData)

void HubWorldBanner::SetBanner(EWorldType worldType) {
    const auto banner = std::ranges::find(bannerData, worldType, &WorldBannerData::worldType);
    if (banner == bannerData.end()) return;
    bannerImage->color = banner->bannerColor;
    textBanner->SetText(banner->worldName);
}
