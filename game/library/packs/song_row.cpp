#include "game/library/packs/song_row.h"
#include "game/economy/hats/accessory_manager.h"

#include <numbers>

#include "engine/drawing/sprite.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/core/assets/cache_player_accessories.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/presence.h"
#include "game/core/util/text_utils.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/library/packs/song_item.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/progression/song_badge_controller.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(SongRow, Component, textSongTitle, textSongCreator, textSongDifficulty, textPlayerLevel, templatePlayerLvl, imageDisc,
          imageInstrument, imageHat, peaks, colorWorld, colorSongMode, markersExtreme, parentHatReward, exclamationMarker, iconAd,
          iconOffline, buttonPreview, iconPreview, iconPause, songBadgeScript, alphaBadgeNotWon, OnPreview, OnButtonSelect)

namespace {
constexpr float CHECK_OFFLINE_ICON_TIME = 0.25f;
constexpr float SwayDegrees = 10;  // of the instrument while its song plays
constexpr float NeckDegrees = 55, NeckScale = 1.35f;

int PeaksOf(ESongDifficulty difficulty) { return Clamp(static_cast<int>(difficulty), 1, 3); }

// The one that plays the tune.
std::string LeadInstrument(const SongPackFacts& pack) {
    const SongDataManager& catalogue = *SongDataManager::Instance();
    const std::vector<PuzzleData*> concert = catalogue.GetSongLevelPuzzles(pack.songId, pack.levelCount);
    if (!concert.empty()) return concert.back()->instrument;
    const std::vector<std::string> instruments = CatalogueSources::Get().backendPackInstruments(pack.songId);
    return instruments.empty() ? "" : instruments.front();
}
}  // namespace

void SongRow::Show(SongItem& item) {
    m_Item = &item;
    m_PreviewSeconds.reset();
    InitText();
    InitDifficulty();
    InitPicture();
    InitHatRewards();
    SetSongBadge();
    exclamationMarker->SetActive(item.IsNew());
    iconAd->SetActive(item.isVideoAd);
    buttonPreview->SetIcon(iconPreview);
    ShowPreview();
    WatchConnection();
}

void SongRow::OnFrame() {
    if (m_Item) ShowPreview();
}

// A second finger may lift when the first has already closed the list.
void SongRow::OnPreview() {
    if (IsAnyOpen<SongSelectionPopUp>()) m_Item->OnPreview();
}

void SongRow::OnButtonSelect() {
    if (IsAnyOpen<SongSelectionPopUp>()) m_Item->OnButtonSelect();
}

void SongRow::InitText() {
    const SongPackFacts& pack = m_Item->Pack();
    const std::string key = TextUtils::RemoveEmptySpaces(NoteManager::GetScaleKeyText(pack.scaleKey));
    textSongTitle->SetText(pack.name);
    textSongCreator->SetText(
        Join(pack.artist, " · ", key, " ", NoteManager::Instance()->GetScaleTypeText(pack.songInfoScaleType)));

    const int advisedLevel = SongDataManager::Instance()->GetSongPackLevelRequirement(pack.songId);
    textPlayerLevel->SetText(TextUtils::SetParameter(templatePlayerLvl, advisedLevel));
    textPlayerLevel->Owner().Parent()->SetActive(SaveManager::Instance()->PlayerLevel() < advisedLevel);
}

void SongRow::InitDifficulty() {
    const SongDataManager& catalogue = *SongDataManager::Instance();
    const int count = PeaksOf(m_Item->GetSongVisualDifficulty());
    const std::array colors{catalogue.colorSongDifficultyEasy, catalogue.colorSongDifficultyMedium,
                            catalogue.colorSongDifficultyHard};
    textSongDifficulty->SetText(m_Item->DifficultyText());
    for (int peak = 0; peak < count; ++peak) peaks.at(peak)->color = colors.at(count - 1);
}

void SongRow::ShowLeadInstrument(Image& image, const SongPackFacts& pack) {
    const std::string instrument = LeadInstrument(pack);
    image.SetSprite(ShopItemUtils::GetInstrumentSprite(instrument));
    if (InstrumentManager::GetInstrumentCategory(instrument) == EInstrumentCategory::Guitars) {  // lying, it would be tiny
        image.Owner().Parent()->SetLocalAngle(NeckDegrees);
        image.Owner().Parent()->SetLocalScale({NeckScale, NeckScale, 1});
    }
}

void SongRow::InitPicture() {
    Get<Image>()->color = colorSongMode.at(size_t(m_Item->SongMode()));
    imageDisc->color = colorWorld.at(size_t(m_Item->Pack().genre));
    ShowLeadInstrument(*imageInstrument, m_Item->Pack());
    for (const Ref<Object>& marker : markersExtreme) marker->SetActive(m_Item->SongMode() == ESongMode::Extreme);
}

void SongRow::InitHatRewards() {
    const EPlayerAccessoryHat hat = AccessoryManager::Instance()->GetValidHatSongChallenge(m_Item->SongId());
    const bool isOffered = hat != EPlayerAccessoryHat::Invalid && m_Item->SongMode() == ESongMode::Default;
    parentHatReward->SetActive(isOffered);
    if (isOffered) imageHat->SetSprite(CachePlayerAccessories::Instance()->GetSpriteHat_SoloHappy(hat));
}

void SongRow::SetSongBadge() {
    songBadgeScript->Owner().SetActive(m_Item->IsOwned());
    if (!m_Item->IsOwned()) return;
    const int stars =
        SongDataManager::Instance()->GetSongMedalStars(m_Item->SongId(), m_Item->SongDifficulty(), m_Item->SongMode());
    const int rank = Tuner::Instance()->enableSongBadgeDifficultyColor ? PeaksOf(m_Item->GetSongVisualDifficulty()) : stars;
    songBadgeScript->Init(static_cast<ESongBadgeType>(std::max(rank - 1, 0)), stars);
    songBadgeScript->Get<CanvasGroup>()->alpha = stars > 0 ? 1 : alphaBadgeNotWon;
}

void SongRow::ShowPreview() {
    const bool isPlaying = SongPreviewManager::Instance()->IsPlaying(PreviewKey::SongPack(m_Item->SongId()), m_Item->SongMode());
    if (!isPlaying && !m_PreviewSeconds) return;
    if (isPlaying != m_PreviewSeconds.has_value()) buttonPreview->SetIcon(isPlaying ? iconPause : iconPreview);
    m_PreviewSeconds = isPlaying ? std::optional(m_PreviewSeconds.value_or(0) + Time::Delta()) : std::nullopt;
    const float beats = m_PreviewSeconds.value_or(0) * static_cast<float>(m_Item->Pack().tempo) / 60;
    imageInstrument->Owner().SetLocalAngle(SwayDegrees * std::sin(beats * std::numbers::pi_v<float>));
}

Routine SongRow::WatchConnection() {
    while (m_Item) {
        iconOffline->SetActive(m_Item->IsOffline());
        co_await RealSeconds(CHECK_OFFLINE_ICON_TIME);
    }
}
