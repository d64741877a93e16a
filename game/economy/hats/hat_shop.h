#pragma once

#include "game/economy/hats/accessory_manager.h"

class PortraitHat;
class ScrollView;
class Text;

// A hat's card: it shows a price, a tick or the mark of a song challenge, and opens the pop-up that fits.
class HatItem : public Component {
public:
    Ref<PortraitHat> bird;
    Ref<Text> textName, textPrice;
    Ref<Object> priceContainer, iconPriceCoins, iconPriceDiamonds, iconPriceCheck, parentHatChallenge;
    Ref<Object> effectCardGlitter;  // on an owned one

    void Init(const PlayerAccessoryHatData& hat);
    void RefreshPriceIcons();
    void OnClick();
    EPlayerAccessoryHat HatType() const { return m_Hat.hatType; }
    bool IsPurchased() const;

private:
    PlayerAccessoryHatData m_Hat;
};

// The library's page of hats.
class HatShop : public SingletonComponent<HatShop> {
public:
    Ref<Object> page, parentCards;
    Ref<ScrollView> scrollView;
    Asset<Template> templateCard;

    void Show(bool isShown);  // for the LibraryScreen
    void OnButtonExit();
    bool IsOpen() const { return page->IsActive(); }
    void RefreshPrices();

private:
    void Open();
    void Close();
    Routine FollowDeadlines();

    std::vector<Ref<HatItem>> m_HatItems;
};
