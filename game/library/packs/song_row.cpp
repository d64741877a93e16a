/*
 * Fills one row of a world's song list from a SongItem and passes the row's taps back to it. Show
 * stores the item first, and the private steps then read it, so none of them works before Show has
 * run. What the row displays is set again on each Show, while the offline icon is kept current by
 * a routine that runs on afterwards. The tap handlers check that the list is still open before
 * they reach for the item or the pop-up.
 */
#include "game/library/packs/song_row.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/core/assets/cache_player_accessories.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/presence.h"
#include "game/core/util/text_utils.h"
#include "game/economy/hats/accessory_manager.h"
#include "game/library/packs/song_item.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/library/screen/genre_disc.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/progression/song_badge_controller.h"

COMPONENT(SongRow, PreviewedRow, textSongTitle, textSongCreator, textSongDifficulty, textPlayerLevel, templatePlayerLvl, imageHat,
          peaks, colorSongMode, markersExtreme, parentHatReward, exclamationMarker, iconAd, iconOffline,
          parentButtonAdminRemoveSong, songBadgeScript, OnPreview, OnButtonSelect, OnAdminRemoveSongPack)

namespace {
constexpr float CHECK_OFFLINE_ICON_TIME = 0.25f;

// The clamp keeps the result between 1 and 3, so count - 1 is a valid index into the three
// difficulty colours: a value of 0 still gives one peak, and 5 gives three.
int PeaksOf(ESongDifficulty difficulty) { return Clamp(static_cast<int>(difficulty), 1, 3); }

// The one that plays the tune.
std::string LeadInstrument(const SongPackFacts& pack) {
    const SongDataManager& catalogue = *SongDataManager::Instance();
    // The last puzzle of the pack's last level carries the tune, the same one that
    // PackTracks::LayAll takes. A pack without such puzzles falls back on the first instrument its
    // backend data names, and on an empty name if there is none.
    const std::vector<PuzzleData*> concert = catalogue.GetSongLevelPuzzles(pack.songId, pack.levelCount);
    if (!concert.empty()) return concert.back()->instrument;
    const std::vector<std::string> instruments = CatalogueSources::Get().backendPackInstruments(pack.songId);
    return instruments.empty() ? "" : instruments.front();
}
}  // namespace

void SongRow::Show(SongItem& item) {
    m_Item = &item;
    InitText();
    InitDifficulty();
    InitPicture();
    InitHatRewards();
    SetSongBadge();
    exclamationMarker->SetActive(item.IsNew());
    iconAd->SetActive(item.isVideoAd);
    parentButtonAdminRemoveSong->SetActive(item.Pack().isFromBackend && SaveManager::Instance()->IsDeveloperCustomSongsEnabled());
    FollowPreview(PreviewKey::SongPack(item.SongId()), item.SongMode());
    WatchConnection();
}

// A second finger may lift when the first has already closed the list.
void SongRow::OnPreview() {
    if (IsAnyOpen<SongSelectionPopUp>()) m_Item->OnPreview();
}

void SongRow::OnButtonSelect() {
    if (IsAnyOpen<SongSelectionPopUp>()) m_Item->OnButtonSelect();
}

void SongRow::OnAdminRemoveSongPack() {
    // The removal is a routine that goes on by itself after this call returns. It gets the id and
    // a joined title, not the item, since the list is built anew once the pack is gone.
    if (IsAnyOpen<SongSelectionPopUp>())
        SongSelectionPopUp::Instance()->RemoveSongPack(m_Item->SongId(),
                                                       Join(m_Item->Pack().name, " ", m_Item->DifficultyText()));
}

void SongRow::InitText() {
    const SongPackFacts& pack = m_Item->Pack();
    const std::string key = TextUtils::RemoveEmptySpaces(NoteManager::GetScaleKeyText(pack.scaleKey));
    textSongTitle->SetText(pack.name);
    textSongCreator->SetText(
        Join(pack.artist, " · ", key, " ", NoteManager::Instance()->GetScaleTypeText(pack.songInfoScaleType)));

    const int advisedLevel = SongDataManager::Instance()->GetSongPackLevelRequirement(pack.songId);
    textPlayerLevel->SetText(TextUtils::SetParameter(templatePlayerLvl, advisedLevel));
    // The label's parent is switched, so whatever surrounds the text goes with it. It is advice
    // for players below the level: with 5 advised, level 4 sees it and level 5 doesn't.
    textPlayerLevel->Owner().Parent()->SetActive(SaveManager::Instance()->PlayerLevel() < advisedLevel);
}

void SongRow::InitDifficulty() {
    const SongDataManager& catalogue = *SongDataManager::Instance();
    const int count = PeaksOf(m_Item->GetSongVisualDifficulty());
    const std::array colors{catalogue.colorSongDifficultyEasy, catalogue.colorSongDifficultyMedium,
                            catalogue.colorSongDifficultyHard};
    textSongDifficulty->SetText(m_Item->DifficultyText());
    // All coloured peaks share the colour of the difficulty, not one each: a count of 2 paints the
    // first two peaks in the medium colour, colors[1].
    for (int peak = 0; peak < count; ++peak) peaks.at(peak)->color = colors.at(count - 1);
}

void SongRow::ShowLeadInstrument(Image& image, const SongPackFacts& pack) {
    GenreDisc::ShowInstrument(image, LeadInstrument(pack));
}

void SongRow::InitPicture() {
    // The mode is used as an index, so colorSongMode needs an entry for each mode a song can have;
    // at() throws for a missing one.
    Get<Image>()->color = colorSongMode.at(size_t(m_Item->SongMode()));
    disc->Show(m_Item->Pack().genre, LeadInstrument(m_Item->Pack()));
    for (const Ref<Object>& marker : markersExtreme) marker->SetActive(m_Item->SongMode() == ESongMode::Extreme);
}

void SongRow::InitHatRewards() {
    const EPlayerAccessoryHat hat = AccessoryManager::Instance()->GetValidHatSongChallenge(m_Item->SongId());
    // A hat is offered in the default mode alone, even if the challenge has a valid one. The
    // sprite is looked up after this test, so Invalid never reaches the cache.
    const bool isOffered = hat != EPlayerAccessoryHat::Invalid && m_Item->SongMode() == ESongMode::Default;
    parentHatReward->SetActive(isOffered);
    if (isOffered) imageHat->SetSprite(CachePlayerAccessories::Instance()->GetSpriteHat_SoloHappy(hat));
}

void SongRow::SetSongBadge() {
    // The badge is switched both ways, because the row may have shown another song before. A song
    // that isn't owned ends here, before its stars are looked up.
    songBadgeScript->Owner().SetActive(m_Item->IsOwned());
    if (!m_Item->IsOwned()) return;
    const int stars =
        SongDataManager::Instance()->GetSongMedalStars(m_Item->SongId(), m_Item->SongDifficulty(), m_Item->SongMode());
    songBadgeScript->Init(m_Item->GetSongVisualDifficulty(), stars);
}

Routine SongRow::WatchConnection() {
    // The icon is set before the wait, so a new row doesn't keep a stale one for the first quarter
    // of a second. The loop ends once the row has no item.
    while (m_Item) {
        iconOffline->SetActive(m_Item->IsOffline());
        co_await RealSeconds(CHECK_OFFLINE_ICON_TIME);
    }
}
