#pragma once

#include "engine/objects/component.h"
#include "game/core/util/per_aspect.h"
#include "game/types/analytics_types.h"

// Shares the game's address, for a child only after the parental question. It hides at school, and without an address.
class ButtonDeepLink : public Component {
public:
    std::string shareLink, shareDialogMessage;
    EDeepLinkType deepLinkType = EDeepLinkType::HubInviteFriends;
    Ref<Object> parentGraphics;
    bool isKeepObjectActive = false;  // only `parentGraphics` hides, so that a layout keeps its room
    bool isFeatureDisabled = false;

    void OnClick();
    void ForceClose();  // takes back a parental question that it has asked
    void Hide();

protected:
    void OnEnable() override { Refresh(); }
    void OnFrame() override { Refresh(); }
    void OnDisable() override { ForceClose(); }

private:
    bool IsOffered() const;
    void Refresh();
    void AccessDeepLink() const;
};

// The hub's, placed by the screen's shape. The widest screens take the values of the next narrower ones.
class ButtonHubInviteFriends : public SingletonComponent<ButtonHubInviteFriends, ButtonDeepLink> {
public:
    PerAspect<float> positionVertical, scale{1, 1, 1, 1, 1};

protected:
    void OnStart() override;
    bool NewestWins() const override { return true; }
};
