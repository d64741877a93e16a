#pragma once

#include "game/core/stand_in.h"
#include "game/economy/economy_types.h"

class CoinShopPopUp : public PopUpStandIn<CoinShopPopUp> {};
class MissingCurrencyPopUp : public PopUpStandIn<MissingCurrencyPopUp> {};
class GiftInstrumentPopUp : public PopUpStandIn<GiftInstrumentPopUp> {};
class SpinWheel : public PopUpStandIn<SpinWheel> {};

class LostHeartsPopUp : public PopUpStandIn<LostHeartsPopUp> {
public:
    virtual void Clear() { isOpen = false; }
};
