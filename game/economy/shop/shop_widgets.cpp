/*
 * Takes a tap on the hub's shop button to the library's shop screen, marks that button until the
 * shop has been seen, and has currency panels read their amounts again when they are enabled.
 */
#include "game/economy/shop/shop_widgets.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/save/save_manager.h"
#include "game/economy/currency_panel.h"
#include "game/library/screen/library_screen.h"
#include "game/ui/exclamation_manager.h"
#include "game/world/hub/canvas_hub_manager.h"

COMPONENT(ButtonShop, Component, exclamationSpawner, OnClick)
COMPONENT(ShopCounters, Component)

void ButtonShop::OnClick() {
    if (CanvasHubManager::IsGameUiActive()) return;
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::OpenShop);
    LibraryScreen::Instance()->OpenShopMainScreen();
}

void ButtonShop::RefreshContent() {
    if (SaveManager::Instance()->IsScreenVisitedShop()) return;
    ExclamationManager::Instance()->AddExclamation(EExclamationType::Hub_Button_Shop, {}, true);
    // Comes after the mark is registered, so that the spawner finds it.
    exclamationSpawner->Refresh();
}

void ShopCounters::OnEnable() {
    for (CurrencyPanel* panel : Owner().GetAllInChildren<CurrencyPanel>()) panel->RefreshCurrency();
}
