/*
 * Lets the player share a link, and takes the button away while sharing is not on offer. Refresh
 * tests IsOffered on enabling and on every frame, and can only hide. A click repeats the test,
 * then needs a connection, and reaches AccessDeepLink through ParentAgeGate; disabling the button
 * withdraws the question.
 */
#include "game/outreach/button_deep_link.h"

#include "engine/device/device.h"
#include "engine/interface/rect_transform.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"

COMPONENT(ButtonDeepLink, Component, shareLink, shareDialogMessage, deepLinkType, parentGraphics, isKeepObjectActive,
          isFeatureDisabled, OnClick)
COMPONENT(ButtonHubInviteFriends, ButtonDeepLink, positionVertical, scale)

void ButtonDeepLink::OnClick() {
    if (!IsOffered()) return;
    if (!ServerManager::Instance()->IsOnlineConnection()) {
        if (const auto popUp = LostWifiPopUp::Instance()) popUp->Show(&Owner(), false);
        return;
    }
    // Sent before the parental question, so it counts clicks and not completed shares.
    AnalyticsManager::Instance()->SendDeepLinkEvent(deepLinkType);
    ParentAgeGate::Guard(*this, [this] { AccessDeepLink(); });
}

void ButtonDeepLink::ForceClose() { ParentAgeGate::Withdraw(*this); }

// Without `parentGraphics` the button's own object goes, even if isKeepObjectActive is set.
void ButtonDeepLink::Hide() { (isKeepObjectActive && parentGraphics ? *parentGraphics : Owner()).SetActive(false); }

bool ButtonDeepLink::IsOffered() const {
    const SaveManager& save = *SaveManager::Instance();
    return !isFeatureDisabled && !shareLink.empty() && !save.IsMultiAccountEnabled() && !save.IsStudyModeEnabled();
}

void ButtonDeepLink::Refresh() {
    if (!IsOffered()) Hide();
}

void ButtonDeepLink::AccessDeepLink() const { Device::Share({.text = shareLink, .title = shareDialogMessage}); }

void ButtonHubInviteFriends::OnStart() {
    // Only the height and the x and y scale come from the aspect values; the horizontal position
    // and the z scale stay as laid out.
    const float y = positionVertical.Current(/*hasWidest=*/false), factor = scale.Current(/*hasWidest=*/false);
    RectTransform& rectangle = RectTransform::Of(Owner());
    rectangle.SetAnchoredPosition({rectangle.AnchoredPosition().x, y});
    Owner().SetLocalScale({factor, factor, Owner().LocalScale().z});
}
