#pragma once

#include "game/economy/purchase/wallet.h"
#include "game/ui/popups/pop_up_controller.h"

enum class EButtonType;

// A row of buttons to the game's pages. One without an address is hidden; a child meets the parental gate.
class SocialFollowUs : public Component {
public:
    std::string facebookUrl, instagramUrl, twitterUrl, youTubeUrl;
    Ref<Object> buttonFacebook, buttonInstagram, buttonTwitter, buttonYouTube;

    void OnFacebook();
    void OnInstagram();
    void OnTwitter();
    void OnYouTube();
    bool HasPages() const { return !(facebookUrl + instagramUrl + twitterUrl + youTubeUrl).empty(); }

protected:
    void OnEnable() override;

private:
    void OpenPage(const std::string& address, EButtonType button);
};

// One reward of the SocialPopUp. It shows what is to be done, then the button that pays, then a check mark.
struct SocialRewardRow {
    Ref<Object> row, buttonAction, buttonReward, iconCheck, iconCoins, iconDiamonds;
    Ref<Text> textReward;
    std::string textEarn;
};

// The game's pages, opened from the settings; where the Tuner has the network's sign-in, also the rewards for it.
class SocialPopUp : public SingletonComponent<SocialPopUp, PopUpController> {
public:
    Ref<SocialFollowUs> followUs;
    SocialRewardRow login, pageLike;

    void ShowPopUp(bool isFaderImmediate = false);
    void OnRewardFacebookLogin();
    void OnRewardFacebookPageLike();

protected:
    void OnClosed() override;

private:
    struct Reward {
        Price price;
        bool isActive, isClaimed;
    };

    static Reward LoginReward();
    static Reward PageLikeReward();
    static void Fill(const SocialRewardRow& row, const Reward& reward);
    static bool Pay(const Reward& reward);  // false where it isn't due
    void Refresh();
};
