/*
 * Runs the pop-ups for buying, wearing, winning and receiving a hat. Buying is handed to the
 * shared PurchasePopUp as a set of callbacks, while the others store the hat with SetHat and open
 * themselves. In the challenge pop-up a tap is only noted, and OnClosed leads to the song
 * afterwards. The gift works in two steps: CheckSongCompleteHat grants the hat and raises a flag,
 * and ShowPopUp presents the stored hat later.
 */
#include "game/economy/hats/hat_pop_ups.h"

#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/text_utils.h"
#include "game/economy/hats/hat_challenge.h"
#include "game/economy/hats/hat_shop.h"
#include "game/economy/purchase/purchase_pop_up.h"
#include "game/library/screen/library_screen.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/outreach/in_app_message_pop_up.h"
#include "game/ui/widgets/portrait_hat.h"
#include "game/world/map/map_return_manager.h"

COMPONENT(HatPopUp, ShopPopUp, bird, textHatName, textDescription)
COMPONENT(SelectAccessoryHatPopUp, HatPopUp, buttonEquip, buttonUnequip, messageDescriptionEquip, messageDescriptionUnequip,
          OnAction)
COMPONENT(SongChallengeAccessoryHatPopUp, HatPopUp, messageDescription, challengeTimer, OnChallenge)
COMPONENT(GiftHatPopUp, HatPopUp, particleSystem_StarBurst)

namespace {
bool IsWorn(EPlayerAccessoryHat hat) { return SaveManager::Instance()->PlayerHatType() == hat; }
}  // namespace

void PurchaseAccessoryHatPopUp::ShowPopUp(const PlayerAccessoryHatData& hat) {
    // The callbacks run after this function has returned, so they capture copies of the type and
    // the ID, not the reference to the hat.
    const EPlayerAccessoryHat type = hat.hatType;
    const std::string id(Enum::Name(type));
    PurchasePopUp::Instance()->ShowPopUp({
        .title = hat.name,
        .dress = [type](Object& stage) { Instantiate("hat_shop/model", {.parent = &stage})->Get<PortraitHat>()->TryOn(type); },
        .price = {hat.priceType, hat.priceValue},
        .category = EPurchaseCategory::AccessoryHat,
        .itemId = id,
        .isOwned = [type] { return SaveManager::Instance()->IsAccessoryHatPurchased(type); },
        .grant =
            [type] {
                AccessoryManager::GiveHat(type);
                // The shop may not exist where the purchase happens; where it does, its cards swap
                // the price for the check mark at once.
                if (const auto shop = HatShop::Instance()) shop->RefreshPrices();
            },
        .onShown = [id] { AnalyticsManager::Instance()->SendPurchaseAccessoryHatOpenEvent(id); },
        .onCancel = [id] { AnalyticsManager::Instance()->SendPurchaseAccessoryHatCloseEvent(id); },
    });
}

// ---- What they share

void HatPopUp::SetHat(const PlayerAccessoryHatData& hat) {
    // A copy, so a newly loaded table can't pull the data away from under an open pop-up.
    m_Hat = hat;
    bird->TryOn(hat.hatType);
    textHatName->SetText(hat.name);
}

std::string_view HatPopUp::HatName() const { return Enum::Name(m_Hat.hatType); }

// ---- Wearing

void SelectAccessoryHatPopUp::ShowPopUp(const PlayerAccessoryHatData& hat) {
    // While the pop-up shows, another call must not swap the hat under the player's hands.
    if (IsShowing()) return;
    SetHat(hat);
    const bool isWorn = IsWorn(hat.hatType);
    textDescription->SetText(isWorn ? messageDescriptionUnequip : messageDescriptionEquip);
    buttonEquip->SetActive(!isWorn);
    buttonUnequip->SetActive(isWorn);
    Open();
}

void SelectAccessoryHatPopUp::OnAction() {
    if (!IsOpen()) return;
    // Reads the saved hat again to choose the direction, so the one handler serves both buttons.
    if (IsWorn(m_Hat.hatType)) {
        AnalyticsManager::Instance()->SendUnequipAccessoryHatEvent(HatName());
        SaveManager::Instance()->SavePlayerAccessoryHat(EPlayerAccessoryHat::Invalid);
        // Bares the bird while the pop-up is still in view. The other branch needs no such step,
        // since SetHat has already put the hat on it.
        bird->TryOn(EPlayerAccessoryHat::Invalid);
    } else {
        AnalyticsManager::Instance()->SendEquipAccessoryHatEvent(HatName());
        SaveManager::Instance()->SavePlayerAccessoryHat(m_Hat.hatType);
    }
    Close();
}

// ---- The challenge

void SongChallengeAccessoryHatPopUp::ShowPopUp(const PlayerAccessoryHatData& hat) {
    const SongData* song = SongDataManager::Instance()->GetSongPack(hat.songId);
    // The description names the song, so nothing opens when the song can't be found.
    if (IsShowing() || !song) return;
    SetHat(hat);
    m_IsChallengeAction = false;
    AnalyticsManager::Instance()->SendSongChallengeHatOpenEvent(HatName());
    challengeTimer->Init(hat.hatType);
    textDescription->SetText(TextUtils::SetParameter(messageDescription, song->songName));
    Open();
}

void SongChallengeAccessoryHatPopUp::OnChallenge() {
    if (!IsOpen()) return;
    m_IsChallengeAction = AccessoryManager::Instance()->IsValidHatSongChallenge(m_Hat.hatType);  // it may be over by now
    Close();
}

void SongChallengeAccessoryHatPopUp::OnExit() {
    if (!IsOpen()) return;
    AnalyticsManager::Instance()->SendSongChallengeHatCloseEvent(HatName());
    Close();
}

void SongChallengeAccessoryHatPopUp::OnClosed() {
    HatPopUp::OnClosed();
    // The exchange reads and clears the choice in one go, and it comes first so that the flag is
    // cleared outside the hub too. A later close without a tap then starts nothing.
    if (!std::exchange(m_IsChallengeAction, false) || !SceneLauncher::IsHub()) return;
    AnalyticsManager::Instance()->SendSongChallengeHatPlayEvent(m_Hat.songId, HatName());
    // The library is closed before the song is chosen, and m_Hat still holds the hat because
    // closing doesn't reset it here.
    LibraryScreen::Instance()->Close();
    InAppMessagePopUp::Instance()->OnChooseSongPack(m_Hat.songId);
}

// ---- The gift

void GiftHatPopUp::CheckSongCompleteHat() {
    const GameController& game = *GameController::Instance();
    // Custom games and the extreme mode win no hats.
    if (SongDataManager::IsCustomGameMode() || game.mapSongMode == ESongMode::Extreme) return;
    const AccessoryManager& hats = *AccessoryManager::Instance();
    // Without an open challenge for this song the inner call gives Invalid, for which the table
    // has no row, so the result is null.
    const PlayerAccessoryHatData* hat = hats.GetHatData(hats.GetValidHatSongChallenge(game.currentSongPackID));
    if (!hat || !SongDataManager::Instance()->IsSongCompleted(game.currentSongPackID, game.mapSongDifficulty, game.mapSongMode))
        return;
    SetHat(*hat);
    // Owning the hat closes its challenge, so playing the song again doesn't give it twice. As it
    // is granted before the pop-up shows, the player keeps it even if the pop-up never opens.
    AccessoryManager::GiveHat(hat->hatType);
    AnalyticsManager::Instance()->SendGiftHatEvent(hat->name);
    m_IsWaitingToShow = true;
}

bool GiftHatPopUp::ShowPopUp() {
    m_IsWaitingToShow = false;
    SoundManager::Instance()->PlaySoundRewardItem();
    Open();
    // Not awaited: the burst waits for the fade by itself while the caller goes on.
    Burst();
    return true;
}

Routine GiftHatPopUp::Burst() {
    while (IsFading()) co_await Frame();
    // The pop-up may have been closed during the wait, and then no stars should fly.
    if (IsOpen()) particleSystem_StarBurst->Play();
}

void GiftHatPopUp::OnExit() {
    // Leaving is ignored during a fade, so it can't cut into the opening or repeat the closing.
    if (IsFading()) return;
    const auto queue = MapReturnManager::Instance();
    // Turns the fader on before Close where the queue allows a fade. In the other case this close
    // keeps the current setting, and OnClosed turns the fader on for the next showing.
    if (queue && queue->IsFadeInAllowed()) SetUseFader(true);
    // Removes stars still in flight, which would otherwise outlast the pop-up.
    particleSystem_StarBurst->StopAndClear();
    Close();
}
