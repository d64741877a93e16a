#pragma once

#include "game/core/util/table_row.h"
#include "game/economy/purchase/shop_pop_up.h"
#include "game/types/analytics_types.h"
#include "game/types/shop_screen.h"

class ExclamationSpawner;

// A page that the main page leads to. It lies over the main page, so its way back is just to close. In its own .cpp:
//     const ShopPageRow page({EShopScreen::ShopHats, [] { HatShop::Instance()->Open(); }});
struct ShopPage {
    EShopScreen page;
    void (*open)();
};
using ShopPageRow = TableRow<ShopPage>;

// The shop's main page, on the hub: instruments, hats and coins. Template "shop/main_page".
class ShopScreen : public SingletonComponent<ShopScreen, ShopPopUp> {
public:
    void OpenShopMainScreen();
    void OnFromShopMainToInstruments() { OpenPage(EShopScreen::ShopInstruments, EButtonType::ShopInstruments); }
    void OnFromShopMainToHats() { OpenPage(EShopScreen::ShopHats, EButtonType::ShopHats); }
    void OnExit() override;
    void ForceClose() override;
    EPopUpType CurrentEventScreen() const { return EPopUpType::ShopMainScreen; }

private:
    Routine HideHub();
    void OpenPage(EShopScreen page, EButtonType button);
};

// The hub's side button. It bears a mark until the shop has been visited.
class ButtonShop : public SingletonComponent<ButtonShop> {
public:
    Ref<ExclamationSpawner> exclamationSpawner;

    void OnClick();
    void RefreshContent();
};

// The two counters of a page: they read the wallet each time that the page appears.
class ShopCounters : public Component {
protected:
    void OnEnable() override;
};
