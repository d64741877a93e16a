#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

class SpriteRenderer;
class WorldText;

struct WorldBannerData {
    EWorldType worldType = EWorldType::Natural;
    Color bannerColor;
    std::string worldName;
};

// The ribbon that names the world in front. Its arrows fetch the island on their side.
class HubWorldBanner : public SingletonComponent<HubWorldBanner> {
public:
    Ref<WorldText> textBanner;
    Ref<SpriteRenderer> bannerImage;  // white
    std::vector<WorldBannerData> bannerData;

    void SetBanner(EWorldType worldType);
    void OnLeftArrow();
    void OnRightArrow();
};
