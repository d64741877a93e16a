#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

class Button;
class ItemSpriteInstrument;
class ParticleSystem;
class Text;
struct AssetBundleInstrumentItem;

// An instrument's card: owned, for sale, or locked by the player's level. Template: "shop/instrument_card".
class InstrumentItem : public Component {
public:
    Ref<ItemSpriteInstrument> icon;
    Ref<Text> textName, textPrice, textLevel;
    Ref<Object> priceContainer, iconCoin, iconDiamond, iconCheck, levelBadge;
    Ref<ParticleSystem> glitterEffect;
    Color lockedTint;
    std::string instrumentName;

    static InstrumentItem& Create(const Template& card, Object& parent, const AssetBundleInstrumentItem& itemData);
    void InitInstrumentItem(const AssetBundleInstrumentItem& itemData);
    void RefreshPriceIcons();  // and whether it takes taps

    const std::string& InstrumentName() const { return instrumentName; }
    bool IsPurchased() const;
    bool IsLocked() const;

    void OnButtonClick();
    void BuyItem();

private:
    bool IsButtonEnabled() const;
};

// The card of a category; it opens that page.
class InstrumentCategoryItem : public Component {
public:
    EInstrumentCategory category = EInstrumentCategory::Special;

    void OnClick();
};
