/*
 * Builds the song entries of each world during loading and hands them to the lists. PacksInOrder
 * gathers a world's catalogue and backend packs, sorts them and moves the pinned ones, and
 * AddSongPack makes the SongItems of each pack. They are kept per world in m_SongItems, whose
 * order is the order of the list, and until CreateSongObjects has run the lookups find nothing.
 */
#include "game/library/packs/cache_custom_song_items.h"

#include "engine/data/unicode.h"
#include "game/core/save/save_manager.h"
#include "game/core/startup/loading_step.h"
#include "game/library/packs/song_item.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/music/catalogue/song_data_manager.h"

RECORD(PinnedSong, worldType, name, place)
COMPONENT(CacheCustomSongItems, Component, pinnedSongs)

namespace {
const LoadingStepRow createEntries({.state = ELoadingState::CacheCustomSongItems,
                                    .start = [] { CacheCustomSongItems::Instance()->CreateSongObjects(); }});

// A backend pack has exactly one difficulty. A catalogue pack has those that are flagged, from
// easy to hard, and one without any flag gets no entry at all.
std::vector<ESongDifficulty> DifficultiesOf(const SongPackFacts& pack) {
    if (pack.isFromBackend) return {pack.difficulty};
    const SongData& song = *NotNone(SongDataManager::Instance()->GetSongPack(pack.songId));
    std::vector<ESongDifficulty> offered;
    if (song.isDifficultyEasy) offered.push_back(ESongDifficulty::Easy);
    if (song.isDifficultyMedium) offered.push_back(ESongDifficulty::Medium);
    if (song.isDifficultyHard) offered.push_back(ESongDifficulty::Hard);
    return offered;
}

// The name decides first. Under equal names a catalogue pack precedes a backend one, as false
// sorts before true, and then the lower difficulty value wins.
bool IsListedBefore(const SongPackFacts& first, const SongPackFacts& second) {
    if (const int order = Unicode::Compare(first.name, second.name)) return order < 0;
    return std::pair(first.isFromBackend, first.difficulty) < std::pair(second.isFromBackend, second.difficulty);
}

// Moves the first pack whose name contains the pin's text, and does nothing if there is none.
// Places count from 1, so place 3 becomes index 2; with two other packs in the list, place 9 is
// clamped to index 2, which is the end.
void Pin(std::vector<SongPackFacts>& packs, const PinnedSong& pin) {
    const auto found =
        std::ranges::find_if(packs, [&](const SongPackFacts& pack) { return pack.name.find(pin.name) != pack.name.npos; });
    if (found == packs.end()) return;
    // A copy, because erase invalidates the iterator and the pack has to be inserted again.
    const SongPackFacts pack = *found;
    packs.erase(found);
    packs.insert(packs.begin() + std::clamp<std::ptrdiff_t>(pin.place - 1, 0, std::ssize(packs)), pack);
}
}  // namespace

void CacheCustomSongItems::CreateSongObjects() {
    // The map is emptied before the objects are destroyed, so a second call rebuilds the entries
    // instead of adding to them.
    for (const auto& [world, items] : std::exchange(m_SongItems, {})) {
        for (const Ref<SongItem>& item : items) item->Owner().Destroy();
    }
    for (const EWorldType world : Enum::Values<EWorldType>()) {
        for (const SongPackFacts& pack : PacksInOrder(world)) AddSongPack(pack);
    }
}

std::vector<SongPackFacts> CacheCustomSongItems::PacksInOrder(EWorldType worldType) const {
    const SongDataManager& catalogue = *SongDataManager::Instance();
    std::vector<SongPackFacts> packs;
    for (const SongData* song : catalogue.GetSongPacks(worldType)) {
        const bool isListed = song->songId != SongData::TutorialSongId && song->playerLevel < SongData::NeverListedLevel;
        if (isListed) packs.push_back(catalogue.GetSongPackFacts(song->songId));
    }
    for (const CustomSongPackData* song : ServerCustomSongPackManager::Instance()->GetSongPacksByGenre(worldType)) {
        const bool isListed = song->isReleased || SaveManager::Instance()->IsDeveloperCustomSongsEnabled();
        if (isListed) packs.push_back(catalogue.GetSongPackFacts(song->songId));
    }
    // Sorting has to precede the pins, or it would undo them. The pins apply in their own order,
    // so a later one can shift an earlier one: A pinned to 1 and then B pinned to 1 leaves A
    // second.
    std::ranges::stable_sort(packs, IsListedBefore);
    for (const PinnedSong& pin : pinnedSongs) {
        if (pin.worldType == worldType) Pin(packs, pin);
    }
    return packs;
}

void CacheCustomSongItems::AddSongPack(const SongPackFacts& pack) {
    for (const ESongDifficulty difficulty : DifficultiesOf(pack)) {
        // A pack with easy and hard gives four entries: easy plain, easy extreme, hard plain, hard
        // extreme.
        for (const ESongMode mode : {ESongMode::Default, ESongMode::Extreme}) {
            SongItem& item = Object::Create("Song Item", &Owner()).AddComponent<SongItem>();
            item.Create(pack, difficulty, mode);
            // Filed under the pack's own genre, which is the key that SongItems looks up.
            m_SongItems[pack.genre].push_back(&item);
        }
    }
}

std::span<const Ref<SongItem>> CacheCustomSongItems::SongItems(EWorldType worldType) const {
    const auto items = m_SongItems.find(worldType);
    // A world without entries gives an empty span, so callers can loop over it without a check.
    if (items == m_SongItems.end()) return {};
    return items->second;
}

// Returns the first match, and as AddSongPack adds the difficulties from easy to hard, that is the
// easiest one in this mode.
SongItem* CacheCustomSongItems::GetSongItem(EWorldType worldType, int songId, ESongMode songMode) const {
    for (const Ref<SongItem>& item : SongItems(worldType)) {
        if (item->SongId() == songId && item->SongMode() == songMode) return item.Get();
    }
    return nullptr;
}

void CacheCustomSongItems::UpdateCurrentItems(EWorldType worldType) {
    for (const Ref<SongItem>& item : SongItems(worldType)) item->UpdateContent();
}
