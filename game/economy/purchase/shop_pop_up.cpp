/*
 * Keeps the currency counters and the hub's widgets in step with the pop-ups derived from it.
 * Subclasses pass through Open and OnClosed, and a scene load ends them by ForceClose, which also
 * drops a waiting purchase.
 */
#include "game/economy/purchase/shop_pop_up.h"

#include <algorithm>

#include "game/core/scenes/scene_launcher.h"
#include "game/economy/purchase/purchase_pop_up.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(ShopPopUp, PopUpController)

void ShopPopUp::OnStart() {
    PopUpController::OnStart();
    SceneLauncher::OnStartLoading().Add(this, [this](ESceneType) {
        if (IsShowing()) ShopPopUp::ForceClose();  // not a subclass's: there is no screen to give back
    });
}

void ShopPopUp::Open() {
    PopUpController::Open();
    Wallet::RefreshCounters();
    HubWidgets::OnOpenPopUp();
}

void ShopPopUp::OnClosed() {
    Wallet::RefreshCounters();
    // One may lie over another, so the widgets wait for the last.
    if (std::ranges::none_of(Object::FindAll<ShopPopUp>(), &ShopPopUp::IsShowing)) HubWidgets::OnClosePopUp();
}

void ShopPopUp::ForceClose() {
    PopUpController::ForceClose();
    PurchasePopUp::Instance()->StopWaiting();
    Wallet::RefreshCounters();
}
