#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

class ColorShowHide;
class Sprite;

// Strews the main camera's view with stars in a world's colour, as its children. Hidden ones are inactive.
class SkyStars : public Component {
public:
    std::vector<Asset<Sprite>> spriteSkyStars;
    EWorldType worldType = EWorldType::Natural;
    float areaSizeVertical = 1;    // the share of the screen's height, from the top
    Asset<Template> starTemplate;  // with a sprite and a ColorShowHide
    float starCountMultiplier = 1;
    float fadeDuration = 0.5f;
    bool isAutoEnable = false;

    virtual void Init(EWorldType world);
    void SetFadeDuration(float duration);
    void ShowStars(bool immediate);
    void HideStars(bool immediate);
    void Clear();

protected:
    void OnCreate() override { Init(worldType); }
    void OnFrame() override;

private:
    int StarCount() const;

    std::vector<Ref<ColorShowHide>> m_StarShowHide;
    bool m_IsShown = false;
};
