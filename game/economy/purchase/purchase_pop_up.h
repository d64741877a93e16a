#pragma once

#include <functional>

#include "game/economy/purchase/shop_pop_up.h"
#include "game/economy/purchase/wallet.h"

class Gradient;
class Image;
class Sprite;

// One thing for sale. Every function may be left out.
struct Offer {
    std::string title = {};                   // its name
    Asset<Sprite> picture = {};               // or, for more than a sprite:
    std::function<void(Object&)> dress = {};  // puts objects below this point, into about 640 x 440; they go at the next offer
    std::optional<Color> backdrop = {};       // behind the picture
    std::string caption = {};                 // below the picture
    Price price = {};
    std::optional<EPurchaseCategory> category = {};  // of the analytics' event for what was spent; none: no event
    std::string itemId = {};

    std::function<bool()> isOwned = {};    // then it is never charged for
    std::function<void()> grant = {};      // in the frame of the payment, once
    std::function<void()> onShown = {};    // also on the way back from the coin shop
    std::function<void()> onCancel = {};   // at the tap on the close button
    std::function<void()> onBought = {};   // when the pop-up has gone
    std::function<void()> onGivenUp = {};  // when it, or the detour for missing currency, has ended without the thing
};

// Sells what an Offer says. It pays and grants in one frame, so that no kill can part the two. Template "shop/purchase".
class PurchaseFrame : public ShopPopUp {
public:
    float purchaseActionDuration = 1;  // the counters run down for so long
    Ref<Text> textTitle, textCaption, textPrice;
    Ref<Image> picture;
    Ref<Gradient> backdrop;
    Color backdropColor, backdropLight;
    Ref<Object> stage, buttonExit, buttonPurchase, iconPriceCoins, iconPriceDiamonds, iconCheckmark, clickCatcher;

    void ShowPopUp(Offer offer);  // does nothing while another is showing
    void ShowPrevious() { ShowPopUp(m_Offer); }
    const Offer& CurrentOffer() const { return m_Offer; }
    bool CanAfford() const { return Wallet::CanAfford(m_Offer.price); }
    int MissingCurrencyValue() const { return Wallet::Missing(m_Offer.price); }

    void OnPurchase();
    void OnClick();  // ends the purchase's animation early
    void OnExit() override;

protected:
    void OnClosed() override;
    virtual void OnMissingCurrency();  // tells what is missing, and nothing follows

private:
    enum class EState { Offering, Cancelled, Missing, Bought };

    void ShowOffer();
    void ShowBought(bool isBought);
    void PayAndGrant();
    Routine Celebrate();

    Offer m_Offer;
    EState m_State = EState::Offering;
};

// The frame for instruments, hats, song packs and composer tracks. It keeps its offer while the child looks for coins.
class PurchasePopUp : public SingletonComponent<PurchasePopUp, PurchaseFrame> {
public:
    bool IsWaitingToReturn() const { return m_IsWaitingToReturn; }
    void StopWaiting() { m_IsWaitingToReturn = false; }
    void Return();  // ends the detour: to the offer if it can be paid now, else to its onGivenUp

protected:
    void OnMissingCurrency() override;

private:
    bool m_IsWaitingToReturn = false;
};
