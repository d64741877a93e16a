#pragma once

#include "game/economy/hats/accessory_manager.h"
#include "game/economy/purchase/shop_pop_up.h"

class ParticleSystem;
class PortraitHat;
class TimerHatSongChallenge;

// A hat as an offer of the one purchase pop-up.
namespace PurchaseAccessoryHatPopUp {
void ShowPopUp(const PlayerAccessoryHatData& hat);
}

// A pop-up in which the bird tries a hat on. Template: "hat_shop/pop_up".
class HatPopUp : public ShopPopUp {
public:
    Ref<PortraitHat> bird;
    Ref<Text> textHatName, textDescription;

protected:
    void SetHat(const PlayerAccessoryHatData& hat);
    std::string_view HatName() const;  // for the analytics

    PlayerAccessoryHatData m_Hat;
};

// Puts an owned hat on, or takes it off.
class SelectAccessoryHatPopUp : public SingletonComponent<SelectAccessoryHatPopUp, HatPopUp> {
public:
    Ref<Object> buttonEquip, buttonUnequip;
    std::string messageDescriptionEquip, messageDescriptionUnequip;

    void ShowPopUp(const PlayerAccessoryHatData& hat);
    void OnAction();
};

// Tells which song wins a hat, and leads to it.
class SongChallengeAccessoryHatPopUp : public SingletonComponent<SongChallengeAccessoryHatPopUp, HatPopUp> {
public:
    std::string messageDescription = "Complete [%U] To Win";
    Ref<TimerHatSongChallenge> challengeTimer;

    void ShowPopUp(const PlayerAccessoryHatData& hat);
    void OnChallenge();
    void OnExit() override;

protected:
    void OnClosed() override;

private:
    bool m_IsChallengeAction = false;
};

// Shows a hat that was won, as a step of the return to the map. The hat is owned and worn before it shows.
class GiftHatPopUp : public SingletonComponent<GiftHatPopUp, HatPopUp> {
public:
    Ref<ParticleSystem> particleSystem_StarBurst;

    void CheckSongCompleteHat();
    bool IsWaitingToShow() const { return m_IsWaitingToShow; }
    bool ShowPopUp();
    void OnExit() override;

protected:
    void OnClosed() override { SetUseFader(true); }

private:
    Routine Burst();

    bool m_IsWaitingToShow = false;
};
