/*
 * Works out the figures that the group pages show from the loaded statistics: top lists, finished
 * songs, medals and runs. It keeps nothing itself; each call reads the records held at that
 * moment, so the players have to be loaded first. Two ids run through it: a songId stands for a
 * song, a mapSongId for that song at a difficulty and in a mode. The statistics go by mapSongId,
 * so the functions translate between the two on the way.
 */
#include "game/groups/screen/group_statistics.h"

#include "engine/data/unicode.h"
#include "game/groups/rows/row_texts.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/statistics/server_player_statistics.h"

namespace {
constexpr size_t TopCount = 5;
// Ids up to the tutorial song's are left out of the top songs and the medals.
constexpr int FirstCountedMapSongId = SongData::TutorialSongId + 1;

using Entries = std::vector<GroupTopLists::Entry>;

const ServerPlayerStatistics& Statistics() { return *ServerPlayerStatistics::Instance(); }
const SongDataManager& Songs() { return *SongDataManager::Instance(); }
bool IsExtreme(int mapSongId) { return SongDataManager::GetSongPackMode(mapSongId) == ESongMode::Extreme; }

// Students without a record are skipped, so the result can be shorter than the list and its
// indices don't match the students'.
std::vector<const PlayerStatsData*> RecordsOf(const std::vector<GroupStudent>& students) {
    std::vector<const PlayerStatsData*> records;
    for (const GroupStudent& student : students) {
        if (const PlayerStatsData* record = Statistics().GetPlayerData(student.id)) records.push_back(record);
    }
    return records;
}

// Adds up what bears the same name: ids counted 4 and 3 times under one name become a single entry
// with 7. The picture of the first one stays.
void Add(Entries& entries, GroupTopLists::Entry entry) {
    const auto same = std::ranges::find(entries, entry.name, &GroupTopLists::Entry::name);
    if (same == entries.end()) return entries.push_back(std::move(entry));
    same->count += entry.count;
}

// Equals keep their order.
Entries TopOf(Entries entries) {
    // Entries without a name go before the list is cut, or they would take places from others.
    std::erase_if(entries, [](const GroupTopLists::Entry& entry) { return entry.name.empty(); });
    std::ranges::stable_sort(entries, std::greater(), &GroupTopLists::Entry::count);
    // The minimum keeps a short list from being filled up with blank entries: 8 become 5, but 3
    // stay 3.
    entries.resize(std::min(entries.size(), TopCount));
    return entries;
}

// A song counts once for each puzzle of it that a student has a result for.
Entries TopSongs(const std::vector<const PlayerStatsData*>& records) {
    std::map<int, int> puzzlesOfSong;
    for (const PlayerStatsData* record : records) {
        for (const AnalyticsCustomSongPuzzleData::List& song : record->CustomSongPuzzleAnalyticsData()) {
            // Two students with results for 3 puzzles of a song each bring it to 6.
            for (const AnalyticsCustomSongPuzzleData& puzzle : song) ++puzzlesOfSong[puzzle.MapSongId()];
        }
    }
    Entries songs;
    for (const auto& [mapSongId, count] : puzzlesOfSong) {
        if (mapSongId < FirstCountedMapSongId || IsExtreme(mapSongId)) continue;
        // The count so far is by mapSongId; Add joins those whose names are the same.
        Add(songs, {.name = Songs().GetSongPackNameFromMapSongId(mapSongId, false), .count = count});
    }
    // Sorting by name first settles ties, as TopOf sorts stably by count: of two songs with 4
    // each, the one earlier in the alphabet comes first.
    std::ranges::sort(songs, Unicode::IsBefore, &GroupTopLists::Entry::name);
    return TopOf(std::move(songs));
}

Entries TopThemes(const std::vector<const PlayerStatsData*>& records) {
    // A vector rather than a map, because ties in TopOf fall by this order.
    std::vector<std::pair<ELevelType, int>> runsOfTheme;  // as they are first met
    for (const PlayerStatsData* record : records) {
        for (const PlayerPracticeRunData& run : record->GetPracticeRunData()) {
            auto same = std::ranges::find(runsOfTheme, run.Theme(), &std::pair<ELevelType, int>::first);
            // Inserting can move the whole vector, so the iterator is taken from emplace before
            // the count goes up.
            if (same == runsOfTheme.end()) same = runsOfTheme.emplace(same, run.Theme(), 0);
            ++same->second;
        }
    }
    Entries themes;
    for (const auto& [theme, count] : runsOfTheme)
        Add(themes, {RowTexts::GetThemeName(theme), std::string(Enum::Name(theme)), count});
    return TopOf(std::move(themes));
}
}  // namespace

// Members without a record are left out. One whose record has no name stays in, under the text for
// nameless students, and is sorted by that text.
std::vector<GroupStudent> GroupStatistics::StudentsOf(const std::vector<std::string>& memberIds) {
    std::vector<GroupStudent> students;
    for (const std::string& id : memberIds) {
        const PlayerStatsData* record = Statistics().GetPlayerData(id);
        if (record)
            students.push_back({id, record->playerName.empty() ? RowTexts::OfScreen("Nameless Student") : record->playerName});
    }
    std::ranges::stable_sort(students, Unicode::IsBefore, &GroupStudent::name);
    return students;
}

GroupTopLists GroupStatistics::TopListsOf(const std::vector<GroupStudent>& students) {
    const std::vector<const PlayerStatsData*> records = RecordsOf(students);
    return {TopSongs(records), TopThemes(records)};
}

int GroupStatistics::StudentsWhoCompleted(const std::vector<GroupStudent>& students, int songId) {
    const SongPackFacts song = Songs().GetSongPackFacts(songId);
    // Only the song's own difficulty in the default mode counts as having completed it.
    const int mapSongId = SongDataManager::GetSongPackIdByDifficulty(songId, song.difficulty, ESongMode::Default);
    return std::ranges::count_if(students, [&](const GroupStudent& student) {
        // Without the test for levels, a song with a levelCount of 0 would count as completed by
        // each student, since 0 >= 0.
        return song.levelCount > 0 &&
               Statistics().GetPlayerCustomSongCompletedMapLevelTotal(student.id, mapSongId) >= song.levelCount;
    });
}

ESongDifficulty GroupStatistics::ListedUnder(ESongDifficulty difficulty) {
    return std::ranges::count(Difficulties, difficulty) > 0 ? difficulty : ESongDifficulty::Easy;
}

ESongDifficulty GroupStatistics::ShownDifficulty(int songId) {
    return ListedUnder(Songs().GetSongPackDifficultyFromVisualInfo(songId));
}

GroupStatistics::SongProgress GroupStatistics::ProgressOf(const std::string& playerId, int songId) {
    const SongPackFacts song = Songs().GetSongPackFacts(songId);
    // The same id as in StudentsWhoCompleted, so a player's progress and the group's count go by
    // the same levels.
    const int mapSongId = SongDataManager::GetSongPackIdByDifficulty(songId, song.difficulty, ESongMode::Default);
    return {.songId = songId,
            .levels = Statistics().GetPlayerCustomSongCompletedMapLevelTotal(playerId, mapSongId),
            .levelCount = song.levelCount,
            .stars = Statistics().GetPlayerCustomSongStars(playerId, mapSongId)};
}

std::vector<GroupStatistics::SongProgress> GroupStatistics::PlayedSongsOf(const std::string& playerId,
                                                                          ESongDifficulty difficulty) {
    std::vector<SongProgress> songs;
    for (const auto& [mapSongId, levels] : Statistics().GetPlayerCustomSongCompletedMapLevels(playerId)) {
        if (levels <= 0 || IsExtreme(mapSongId)) continue;
        const int songId = Songs().GetSongPackIdFromMapSongId(mapSongId);
        // A negative id is skipped before its difficulty is asked for. Songs of a difficulty
        // without a list appear under Easy, because ShownDifficulty puts them there.
        if (songId < 0 || ShownDifficulty(songId) != difficulty) continue;
        songs.push_back({.songId = songId,
                         .levels = levels,
                         .levelCount = Songs().GetSongPackLevelCount(songId),
                         .stars = Statistics().GetPlayerCustomSongStars(playerId, mapSongId)});
    }
    std::ranges::stable_sort(songs, Unicode::IsBefore,
                             [](const SongProgress& song) { return Songs().GetSongPackName(song.songId); });
    // This second sort decides, and the order by name remains only among songs equal in both stars
    // and share. 3 stars come before 2 whatever the levels; at 2 stars each, 8 of 10 levels come
    // before 5 of 10.
    std::ranges::stable_sort(songs, std::greater(), [](const SongProgress& song) {
        return std::pair(song.stars, RowTexts::Share(song.levels, song.levelCount));
    });
    return songs;
}

std::vector<GroupMedal> GroupStatistics::MedalsOf(const std::string& playerId) {
    std::vector<GroupMedal> medals;
    for (const auto& [mapSongId, stars] : Statistics().GetPlayerCustomSongStars(playerId)) {
        if (stars == 0 || mapSongId < FirstCountedMapSongId) continue;
        const ESongDifficulty difficulty = Songs().GetSongPackDifficultyFromMapSongId(mapSongId);
        // Unlike in ListedUnder, a difficulty outside the three isn't turned into Easy here: it
        // gives no medal.
        if (std::ranges::count(Difficulties, difficulty) > 0) medals.push_back({difficulty, stars});
    }
    return medals;
}

// An unknown player and one who completed no run both give an empty list, so a caller can't tell
// them apart.
GroupStatistics::Runs GroupStatistics::CompletedRunsOf(const std::string& playerId) {
    const PlayerStatsData* record = Statistics().GetPlayerData(playerId);
    if (!record) return {};
    Runs runs;
    for (const PlayerPracticeRunData& run : record->GetPracticeRunData()) {
        if (!run.IsCompleted()) continue;
        runs.push_back({.theme = run.Theme(),
                        .difficulty = run.Difficulty(),
                        .scaleType = run.ScaleType(),
                        .key = run.ScaleKey(),
                        .mistakes = run.Mistakes(),
                        .playTime = run.Playtime()});
    }
    return runs;
}
