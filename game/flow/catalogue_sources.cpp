// Joins the song catalogue to the features that bring songs of their own.
#include "game/music/catalogue/catalogue_sources.h"

#include "game/core/save/save_manager.h"
#include "game/economy/instruments/instrument_data_manager.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"

namespace {
// Built anew from the manager's packs at each call, so a list fetched earlier doesn't gain packs
// that come later.
std::vector<SongPackFacts> BackendPacks() {
    std::vector<SongPackFacts> packs;
    for (const CustomSongPackData& pack : ServerCustomSongPackManager::Instance()->CustomSongPacks()) {
        // A fraction of the tempo is dropped, not rounded: 92.7 becomes 92.
        packs.push_back({.songId = pack.songId,
                         .name = pack.songName,
                         .artist = pack.songArtist,
                         .genre = pack.SongGenre(),
                         .tempo = static_cast<int>(pack.songMainData.tempo),
                         .difficulty = pack.difficulty,
                         .scaleType = pack.songMainData.scaleType,
                         .songInfoScaleType = pack.SongInfoScaleType(),
                         .scaleKey = pack.songMainData.scaleKey,
                         .levelCount = pack.mapLevelCount,
                         .isFromBackend = true});
    }
    return packs;
}

CatalogueSources::Instruments MySongLevelInstruments(int level) {
    std::vector<PuzzleData*> puzzles = MySongAnalyzeManager::Instance()->GetSongLevelPuzzles(level);
    CatalogueSources::Instruments instruments;
    // One entry for each puzzle that the filter leaves, in its order, so an instrument that plays
    // in two puzzles is listed twice. With no puzzle left the list is empty.
    for (const PuzzleData* puzzle : PuzzleDataUtils::RemoveBackgroundTrackOnlyPuzzles(puzzles)) {
        instruments.push_back(puzzle->instrument);
    }
    return instruments;
}

// Another device may have edited or deleted it while it is played here.
bool IsOrWasMySong(std::string_view id) {
    // The second test catches an id that is no longer among the player's own songs but that the
    // save knows as replaced; either one is enough.
    return UserSongManager::Instance()->IsMySongId(id) || SaveManager::Instance()->IsUserSongReplaced(id);
}

// Each entry fetches its manager when it is called, not when this table is built. That matters
// because a static object is built before the game starts, when no manager can be counted on. The
// same goes for the two named functions above.
const TableRow<CatalogueSources> sources({
    .backendPacks = BackendPacks,
    .backendPackDifficulty = [](int id) { return ServerCustomSongPackManager::Instance()->GetCustomSongDifficulty(id); },
    .backendPackInstruments = [](int id) { return ServerCustomSongPackManager::Instance()->GetSongInstruments(id); },
    .sharedSongInstruments = [](std::string_view id) { return UserSongManager::Instance()->GetSharedSongInstruments(id); },
    .mySongLevelInstruments = MySongLevelInstruments,
    .mySongLevelCount = [] { return MySongAnalyzeManager::Instance()->MapLevelCount(); },
    .isMySongId = IsOrWasMySong,
    .isGiftInstrument = [](std::string_view name) { return InstrumentDataManager::Instance()->IsGiftInstrument(name); },
    .practiceDifficulty = [] { return PracticeModeManager::Instance()->CurrentDifficulty(); },
});
}  // namespace
