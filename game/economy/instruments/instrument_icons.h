#pragma once

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"

class Gradient;
class Image;

struct InstrumentShopIcon {
    std::string instrumentID;
    std::string sprite;  // loaded when it is asked for
    float turn = 0;      // degrees by which one with a neck stands up on a card
};

// The picture of each instrument.
class InstrumentShopIconManager : public SingletonComponent<InstrumentShopIconManager> {
public:
    Vector2 trackPanelIconSize, trackEditorIconSize;
    std::vector<InstrumentShopIcon> shopIcons;
    std::vector<Color> worldColors;  // by EWorldType
    Color lightColor;                // towards which a backdrop pales

    const InstrumentShopIcon* Find(std::string_view instrumentId) const;
    Asset<Sprite> GetShopIcon(std::string_view instrumentId) const;
    Color WorldColorOf(std::string_view instrumentId) const;
    void ShowIcon(std::string_view instrumentId, Image& parentImage, Vector2 maxSize) const;  // without one nothing changes
};

// An instrument's picture, as large as fits, before the colour of its world.
class ItemSpriteInstrument : public Component {
public:
    Ref<Image> iconItem;
    Ref<Gradient> backdrop;  // may be none
    float itemIconSizeX = 320, itemIconMaxSizeY = 350;
    float standingLength = 400;  // of one that is turned

    void SetInstrument(std::string_view instrumentName);
};
