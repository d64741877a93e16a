/*
 * Builds the offers for song packs and composer tracks, which PurchasePopUp then shows and sells.
 * Title, caption and price are fixed when the offer is built, while ownership, granting and what
 * follows are functions that the pop-up calls later. Both grants write the purchase down, and the
 * price has been taken from the wallet by then.
 */
#include "game/economy/purchase/offers.h"

#include "engine/data/content.h"
#include "engine/drawing/sprite.h"
#include "engine/objects/template.h"
#include "game/analytics/events/song_events.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/library/custom_song_pack_data.h"
#include "game/library/packs/song_item.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/tutorials/ftue_tutorial_manager.h"

namespace {
Price PriceOf(const SongPackFacts& pack) {
    if (pack.isFromBackend) {
        const CustomSongPackData* record = ServerCustomSongPackManager::Instance()->GetSongPack(pack.songId);
        // A pack without a record gets the default Price. Its type MaxCount fails Wallet::IsValid,
        // so the pack can't be bought, where a price of 0 coins would give it away.
        return record ? Price{record->priceType, record->priceValue} : Price{};
    }
    const SongData* record = SongDataManager::Instance()->GetSongPack(pack.songId);
    return record ? Price{record->PriceType(), record->priceValue} : Price{};
}

void GrantSongPack(SongItem& item) {
    if (FTUE_Tutorial_Manager::Instance()->SelectFirstSong()) item.Report(&SongEvents::SendFirstSongPurchasedEvent);
    item.SetSongPackPurchased();
}
}  // namespace

Offer SongPackOffer(SongItem& songItem) {
    const SongPackFacts& pack = songItem.Pack();
    // The functions below run long after this call, so they hold the item through a Ref, not
    // through the parameter.
    const Ref<SongItem> item = &songItem;
    return {.title = Content::Text("economy/PurchaseSongPopUp/Title"),
            .picture = Asset<Sprite>::Load("ui/record"),
            .caption = Join(pack.name, "\n", pack.artist),
            .price = PriceOf(pack),
            .category = EPurchaseCategory::Song,
            .itemId = pack.name,
            .isOwned = [item] { return item->IsOwned(); },
            .grant = [item] { GrantSongPack(*item); },
            .onBought = [item] { item->OpenSongPackModeSelection(); },
            .onGivenUp = SongSelectionPopUp::ComeBack};
}

Offer SequencerTracksOffer() {
    // Without a category no analytics event is sent for the spent diamonds, and without onGivenUp
    // nothing follows a refusal.
    return {.title = Content::Text("economy/PurchaseSequencerTracksPopUp/Title"),
            .dress =
                [](Object& stage) {
                    Instantiate("shop/band", {.parent = &stage})->SetLocalPositionXY({0, 50});
                },
            .caption = Content::Text("economy/PurchaseSequencerTracksPopUp/Message"),
            .price = {EPriceType::Diamonds, Tuner::Instance()->sequencerUnlockTracksCost},
            .isOwned = [] { return SaveManager::Instance()->IsSequencerTracksUnlocked(); },
            .grant = [] { SaveManager::Instance()->SetSequencerTracksUnlocked(true); },
            .onBought =
                [] {
                    // There may be no composer by now; the saved flag has been set by grant either
                    // way.
                    if (const auto composer = SequencerScreenMain::Instance()) composer->SetTracksUnlocked();
                }};
}

void ShowSequencerTracksOffer() {
    if (const auto composer = SequencerScreenMain::Instance()) composer->StopPlaying();
    PurchasePopUp::Instance()->ShowPopUp(SequencerTracksOffer());
}
