/*
 * Lists song packs once for each mode and answers questions about their progress. An entry stores
 * no progress itself: medals, completion and stars are asked of the song manager or the save at
 * each call, so the answers follow the save even when the list is older.
 */
#include "game/progression/played_packs.h"

#include "game/core/save/save_manager.h"
#include "game/music/catalogue/song_data_manager.h"

std::vector<PlayedPack> PlayedPack::All() {
    std::vector<PlayedPack> packs;
    const auto add = [&](const SongPackFacts& pack, bool isHidden) {
        for (const ESongMode mode : {ESongMode::Default, ESongMode::Extreme}) packs.push_back({pack, mode, isHidden});
    };
    SongDataManager& songs = *SongDataManager::Instance();
    for (const SongData& song : songs.GetSongPacks()) {
        add(songs.GetSongPackFacts(song.songId), song.playerLevel == SongData::NeverListedLevel);
    }
    for (const SongPackFacts& pack : CatalogueSources::Get().backendPacks()) add(pack, false);
    return packs;
}

bool PlayedPack::IsTutorial() const { return pack.songId == SongData::TutorialSongId; }
int PlayedPack::MapSongId() const { return SongDataManager::GetSongPackIdByDifficulty(pack.songId, pack.difficulty, mode); }
int PlayedPack::Medal() const { return SongDataManager::Instance()->GetSongMedalStars(pack.songId, pack.difficulty, mode); }
bool PlayedPack::IsCompleted() const { return SongDataManager::Instance()->IsSongCompleted(pack.songId, pack.difficulty, mode); }

// Levels count from 1, so the loop tests the one after those already counted. Stars on levels 1, 2
// and 4 give 2 here, but 4 in HighestLevel.
int PlayedPack::LevelsInARow() const {
    int count = 0;
    while (count < pack.levelCount && HasStars(count + 1)) ++count;
    return count;
}

// Searches down from the last level, so gaps below the found level don't matter.
int PlayedPack::HighestLevel() const {
    int level = pack.levelCount;
    while (level > 0 && !HasStars(level)) --level;
    return level;
}

bool PlayedPack::HasStars(int level) const {
    return SaveManager::Instance()->GetLevelStars(pack.songId, level, pack.difficulty, mode) > 0;
}
