/*
 * Switches between the hub's screens by pairing one canvas layer with a backdrop. The GoTo calls
 * all run through ShowOnly, which hides and locks the other layers, and then set the sky and the
 * world to match. EnableWorld handles what belongs to the main screen: icons, sprites, the
 * tutorial hand and the islands, and on the way in it also brings the wheel's corner, the portrait
 * and the shop up to date. The objects it reaches through Instance are partly optional and are
 * then checked before use.
 */
#include "game/world/hub/canvas_hub_manager.h"

#include "engine/interface/canvas_group.h"
#include "game/backend/connection/connection_indicators.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/economy/shop/shop_widgets.h"
#include "game/flow/screen_buttons.h"
#include "game/outreach/in_app_message_pop_up.h"
#include "game/outreach/in_app_messages_manager.h"
#include "game/tutorials/taps/tutorial_hub_island_tap.h"
#include "game/world/hub/hub_mini_games.h"
#include "game/world/hub/hub_sphere.h"

COMPONENT(CanvasHubManager, CanvasManager, hubParentObject, canvasHubMain, canvasSongSelection, canvasSpinWheel, canvasLibrary,
          canvasUserGroups, canvasScoreboards, skyObjects, hubSprites, scriptOfflineIcon)

namespace {
void SetAllActive(const std::vector<Ref<Object>>& objects, bool isActive) {
    for (const Ref<Object>& object : objects) object->SetActive(isActive);
}
}  // namespace

void CanvasHubManager::Init() {
    // Only the layers change here: sky and world stay as they are until the first GoTo.
    ShowOnly(canvasHubMain);
    if (const auto shop = ButtonShop::Instance()) shop->RefreshContent();
}

void CanvasHubManager::ShowHubCanvas(bool enable) {
    if (enable) return GoToHubMain();
    // The argument leaves the sky off as well, unlike the default of GoToEmptyScreen.
    GoToEmptyScreen(false);
}

void CanvasHubManager::ShowInAppMessage() {
    const auto popUp = InAppMessagePopUp::Instance();
    if (popUp && InAppMessagesManager::Instance()->IsReadyToShow()) popUp->ShowPopUp();
}

void CanvasHubManager::EnableSky(bool enable) { SetAllActive(skyObjects, enable); }

void CanvasHubManager::EnableHubOfflineIcons(bool enable) {
    for (const Ref<OfflineIcon>& icon : scriptOfflineIcon) icon->SetOn(enable);
}

void CanvasHubManager::EnableHubSprites(bool enable) { SetAllActive(hubSprites, enable); }

void CanvasHubManager::EnableHubIslandTutorialHand(bool enable) {
    const auto hand = TutorialHubIslandTap::Instance();
    if (!hand) return;
    if (enable) return hand->Reactivate();
    hand->MakeWay();
}

// A layer that is still partly faded counts as not enabled, since the alpha must be exactly 1.
bool CanvasHubManager::IsHubMainCanvasEnabled() const { return canvasHubMain->alpha == 1; }

bool CanvasHubManager::IsGameUiActive() {
    const GUIController& screens = *GUIController::Instance();
    // A requested switch and a loading scene count too, so taps are refused before the next screen
    // is actually there.
    return screens.IsGameUiActive() || screens.IsSwitchRequested() || SceneLauncher::IsSceneLoading();
}

void CanvasHubManager::GoTo(const Ref<CanvasGroup>& layer, EBackdrop backdrop) {
    ShowOnly(layer);
    // World includes the sky: World turns both on, Sky only the first, None neither.
    EnableSky(backdrop != EBackdrop::None);
    EnableWorld(backdrop == EBackdrop::World);
}

// A hidden layer's buttons are locked too: a second finger may be resting on one.
void CanvasHubManager::ShowOnly(const Ref<CanvasGroup>& layer) {
    for (const auto& each :
         {canvasHubMain, canvasSongSelection, canvasSpinWheel, canvasLibrary, canvasUserGroups, canvasScoreboards}) {
        // This check must come before the comparison: for an empty screen the layer is null, and a
        // layer that isn't set would otherwise match it and be dereferenced.
        if (!each) continue;
        // Compared by the object behind the reference. With a null layer nothing matches, so all
        // of them are locked and hidden.
        each->interactable = each.Get() == layer.Get();
        if (each->interactable) {
            EnableCanvas(*each);
        } else {
            DisableCanvas(*each);
        }
    }
}

void CanvasHubManager::EnableWorld(bool enable) {
    EnableHubOfflineIcons(enable);
    EnableHubSprites(enable);
    EnableHubIslandTutorialHand(enable);
    // Hiding needs no refresh, so it ends here. HubSphere is used without a check and must exist
    // whenever a screen is changed.
    if (!enable) return HubSphere::Instance()->HideIslands();
    HubSphere::Instance()->ShowIslands();
    // The panels are chosen before Activate decides whether the corner is seen at all.
    HubMiniGames::Instance()->InitSpinWheel();
    HubMiniGames::Instance()->Activate();  // the corner came back with the sprites, but may have to give way to a present
    if (const auto portrait = ButtonUserProfile::Instance()) portrait->RefreshExclamationIcon();
    if (const auto shop = ButtonShop::Instance()) shop->RefreshContent();
}
