/*
 * Opens the shop's main page over the hub and leads on to its further pages. The hub is hidden
 * once the page has faded in, so both ways out, OnExit and ForceClose, bring it back first. The
 * button on the hub opens the page and, until the first visit, asks for an exclamation mark.
 */
#include "game/economy/shop/shop_screen.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/save/save_manager.h"
#include "game/economy/currency_panel.h"
#include "game/ui/exclamation_manager.h"
#include "game/world/hub/canvas_hub_manager.h"

COMPONENT(ShopScreen, ShopPopUp, OnFromShopMainToInstruments, OnFromShopMainToHats)
COMPONENT(ButtonShop, Component, exclamationSpawner, OnClick)
COMPONENT(ShopCounters, Component)

void ShopScreen::OpenShopMainScreen() {
    if (IsShowing()) return;
    SaveManager::Instance()->SetScreenVisitedShop(true);
    Open();
    HideHub();
}

// Once it is covered, the hub needn't be drawn.
Routine ShopScreen::HideHub() {
    while (IsFading()) co_await Frame();
    // The page may have been closed during the fade, and the hub must then stay.
    if (IsOpen()) CanvasHubManager::Instance()->GoToLibrary();
}

void ShopScreen::OnExit() {
    if (!IsOpen()) return;
    CanvasHubManager::Instance()->GoToHubMain();
    Close();
}

void ShopScreen::ForceClose() {
    CanvasHubManager::Instance()->GoToHubMain();
    ShopPopUp::ForceClose();
}

void ShopScreen::OpenPage(EShopScreen page, EButtonType button) {
    if (!IsOpen() || IsFading()) return;
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Hub, CurrentEventScreen(), button);
    // Pages enter themselves in the table, so this needs no knowledge of them; without a matching
    // row nothing opens.
    for (const ShopPage* row : ShopPageRow::All()) {
        if (row->page == page) row->open();
    }
}

void ButtonShop::OnClick() {
    if (CanvasHubManager::IsGameUiActive()) return;
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::OpenShop);
    ShopScreen::Instance()->OpenShopMainScreen();
}

void ButtonShop::RefreshContent() {
    if (SaveManager::Instance()->IsScreenVisitedShop()) return;
    ExclamationManager::Instance()->AddExclamation(EExclamationType::Hub_Button_Shop, {}, true);
    exclamationSpawner->Refresh();
}

void ShopCounters::OnEnable() {
    for (CurrencyPanel* panel : Owner().GetAllInChildren<CurrencyPanel>()) panel->RefreshCurrency();
}
