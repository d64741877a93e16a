/*
 * Keeps the countdown and the hub's button in step with the open hat challenges. On each refresh
 * the timer looks its hat up again, and it switches its own object off when no challenge is open.
 * HubHatChallenge watches that object: once it is inactive, the button moves on to the next hat or
 * hides itself.
 */
#include "game/economy/hats/hat_challenge.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/core/assets/cache_player_accessories.h"
#include "game/core/util/text_utils.h"
#include "game/economy/hats/hat_pop_ups.h"
#include "game/world/hub/canvas_hub_manager.h"

COMPONENT(TimerHatSongChallenge, Component, textTimer, messageTimer, waitSeconds)
COMPONENT(HubHatChallenge, Component, imageHat, timerScript, OnClick)

void TimerHatSongChallenge::Init(EPlayerAccessoryHat hatType) {
    m_HatType = hatType;
    Refresh();
}

void TimerHatSongChallenge::OnLateFrame() {
    // Unscaled time keeps the countdown going when the game's time is slowed or stopped.
    m_RefreshTimer -= Time::UnscaledDelta();
    if (m_RefreshTimer <= 0) Refresh();
}

void TimerHatSongChallenge::Refresh() {
    m_RefreshTimer = waitSeconds;
    const PlayerAccessoryHatData* hat = AccessoryManager::Instance()->GetOpenChallenge(m_HatType);
    Owner().SetActive(hat);
    if (!hat) return;
    const TimeSpan left = hat->ChallengeTimeLeft();
    textTimer->SetText(TextUtils::SetParameters(messageTimer, {Join(left.Days()), Join(left.Hours()), Join(left.Minutes())}));
}

void HubHatChallenge::OnFrame() {
    if (!timerScript->Owner().IsActive()) ShowNext();
}

void HubHatChallenge::ShowNext() {
    const EPlayerAccessoryHat hat = AccessoryManager::Instance()->GetNextValidHatSongChallenge();
    if (hat == EPlayerAccessoryHat::Invalid) return Owner().SetActive(false);
    imageHat->SetSprite(CachePlayerAccessories::Instance()->GetSpriteHat_SoloHappy(hat));
    // Init also switches the timer's object back on, which stops OnFrame from searching again.
    timerScript->Init(hat);
}

void HubHatChallenge::OnClick() {
    // Asks again at the tap, because the challenge may have ended since the last refresh.
    const PlayerAccessoryHatData* hat = AccessoryManager::Instance()->GetOpenChallenge(timerScript->HatType());
    if (hat && !CanvasHubManager::IsGameUiActive()) SongChallengeAccessoryHatPopUp::Instance()->ShowPopUp(*hat);
}
