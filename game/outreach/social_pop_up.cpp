/*
 * Runs the social pop-up: buttons that open the game's pages, and two rewards that can be claimed
 * once each. Each reward is built anew from the Tuner, which gives the price, and the save data,
 * which tells whether it is active and claimed. Refresh turns that into visible buttons and icons,
 * while the two reward handlers pay, mark the claim and refresh again. SocialFollowUs also works
 * outside the pop-up, and its pages open through the parental gate.
 */
#include "game/outreach/social_pop_up.h"

#include "engine/device/device.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/ui/popups/fader_taps.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(SocialFollowUs, Component, facebookUrl, instagramUrl, twitterUrl, youTubeUrl, buttonFacebook, buttonInstagram,
          buttonTwitter, buttonYouTube, OnFacebook, OnInstagram, OnTwitter, OnYouTube)
RECORD(SocialRewardRow, row, buttonAction, buttonReward, iconCheck, iconCoins, iconDiamonds, textReward, textEarn)
COMPONENT(SocialPopUp, PopUpController, followUs, login, pageLike, OnRewardFacebookLogin, OnRewardFacebookPageLike)

namespace {
constexpr float CountingTime = 0.5f;

const FaderTapRow tapBeside(FaderTap::Exiting<SocialPopUp>(EFaderTap::Social));
}  // namespace

void SocialFollowUs::OnEnable() {
    buttonFacebook->SetActive(!facebookUrl.empty());
    buttonInstagram->SetActive(!instagramUrl.empty());
    buttonTwitter->SetActive(!twitterUrl.empty());
    buttonYouTube->SetActive(!youTubeUrl.empty());
}

void SocialFollowUs::OnFacebook() { OpenPage(facebookUrl, EButtonType::SocialFacebook); }

void SocialFollowUs::OnInstagram() { OpenPage(instagramUrl, EButtonType::SocialInstagram); }

void SocialFollowUs::OnTwitter() { OpenPage(twitterUrl, EButtonType::SocialTwitter); }

void SocialFollowUs::OnYouTube() { OpenPage(youTubeUrl, EButtonType::SocialYoutube); }

void SocialFollowUs::OpenPage(const std::string& address, EButtonType button) {
    // The same buttons can stand in a scene without the pop-up, so the event names the place where
    // the tap was made.
    if (IsAnyOpen<SocialPopUp>()) {
        AnalyticsManager::Instance()->SendButtonEvent(EPopUpType::PopUpSocial, button);
    } else {
        AnalyticsManager::Instance()->SendButtonEvent(SceneLauncher::CurrentSceneType(), button);
    }
    // The address is copied into the callback, which then doesn't depend on the reference if it
    // runs after this method has returned.
    ParentAgeGate::Guard(*this, [address] { Device::OpenAddress(address); });
}

// ---- SocialPopUp

void SocialPopUp::ShowPopUp(bool isFaderImmediate) {
    AnalyticsManager::Instance()->SendButtonEvent(SceneLauncher::CurrentSceneType(), EButtonType::OpenSocialMenu);
    // OnClosed makes the matching call, so each opening needs its closing.
    HubWidgets::OnOpenPopUp();
    // The rows are filled before the pop-up opens, so it doesn't appear with the state of an
    // earlier visit.
    Refresh();
    Open(false, isFaderImmediate);
}

void SocialPopUp::OnRewardFacebookLogin() {
    // The claim is saved only after a payment. From then on LoginReward reports it as claimed, and
    // a second tap makes Pay return false.
    if (Pay(LoginReward())) SaveManager::Instance()->SetRewardClaimedFbLogin(true);
    Refresh();
}

void SocialPopUp::OnRewardFacebookPageLike() {
    if (Pay(PageLikeReward())) SaveManager::Instance()->SetRewardClaimedFbPageLike(true);
    Refresh();
}

void SocialPopUp::OnClosed() { HubWidgets::OnClosePopUp(); }

void SocialPopUp::Refresh() {
    const Tuner& tuner = *Tuner::Instance();
    followUs->Owner().SetActive(followUs->HasPages());
    login.row->SetActive(tuner.enableFacebook);
    // The page's row needs both switches, as it is of no use where the network itself is off.
    pageLike.row->SetActive(tuner.enableFacebook && tuner.enableFbPageLike);
    Fill(login, LoginReward());
    Fill(pageLike, PageLikeReward());
}

// Nothing is cached: Pay and Fill each get the state as it is saved at that moment, also right
// after a claim.
SocialPopUp::Reward SocialPopUp::LoginReward() {
    return {.price = {Tuner::Instance()->rewardFbLoginType, Tuner::Instance()->rewardFbLoginAmount},
            .isActive = SaveManager::Instance()->IsRewardActiveFbLogin(),
            .isClaimed = SaveManager::Instance()->IsRewardClaimedFbLogin()};
}

SocialPopUp::Reward SocialPopUp::PageLikeReward() {
    return {.price = {Tuner::Instance()->rewardFbPageLikeType, Tuner::Instance()->rewardFbPageLikeAmount},
            .isActive = SaveManager::Instance()->IsRewardActiveFbPageLike(),
            .isClaimed = SaveManager::Instance()->IsRewardClaimedFbPageLike()};
}

// A row shows one of three states. Not active shows the action, active but unclaimed shows the
// paying button, and active and claimed shows the check mark. A reward marked as claimed but not
// active still shows the action, because isActive is tested in all three.
void SocialPopUp::Fill(const SocialRewardRow& row, const Reward& reward) {
    row.iconCoins->SetActive(reward.price.type == EPriceType::Coins);
    row.iconDiamonds->SetActive(reward.price.type == EPriceType::Diamonds);
    row.textReward->SetText(Join(row.textEarn, reward.price.value));
    row.buttonAction->SetActive(!reward.isActive);
    row.buttonReward->SetActive(reward.isActive && !reward.isClaimed);
    row.iconCheck->SetActive(reward.isActive && reward.isClaimed);
}

bool SocialPopUp::Pay(const Reward& reward) {
    // The button's visibility isn't relied on here: the state is tested again before any currency
    // is added.
    if (!reward.isActive || reward.isClaimed) return false;
    Wallet::Add(reward.price);
    Wallet::CountUp(reward.price, CountingTime);
    return true;
}
