/*
 * The song catalogue is tested from two sides: as text, whole or damaged, that Catalogue::Read
 * turns into packs, and through the running game's SongDataManager, which answers for packs,
 * puzzles, medals and melodies. Many expected values are worked out from the catalogue file itself
 * through PacksIn, so that added packs don't break them. Tests of the manager go to the hub before
 * they ask it anything, and those about progress first write stars, purchases or a player level
 * into the save.
 */
#include "engine/data/content.h"
#include "game/core/context/game_controller.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/ui/exclamation_manager.h"
#include "tests/driver/game_test.h"

using namespace testing;
using enum ESongDifficulty;

namespace {
constexpr std::string_view File = "songs/catalogue.txt";

class CatalogueTest : public GameTest {
protected:
    static SongDataManager& Songs() { return *SongDataManager::Instance(); }
    // Counts the packs of the offline list, which the manager adds to those of the catalogue.
    static int BackendPacks() {
        return static_cast<int>(Content::ReadJson("songs/offline/offlineCustomSongs.json").Root()["array"].Size());
    }
};

// Sorted, so that lists of packs can be compared whatever their order in the file.
std::vector<int> PacksIn(const Catalogue& catalogue) {
    std::vector<int> ids;
    for (const SongData& song : catalogue.songs) ids.push_back(song.songId);
    std::ranges::sort(ids);
    return ids;
}

// The first `from` behind `after`.
std::string Replaced(std::string text, std::string_view after, std::string_view from, std::string_view to) {
    // If either text isn't found, the position is npos and replace throws. A changed catalogue
    // thus can't leave a case to run on undamaged text.
    return text.replace(text.find(from, text.find(after)), from.size(), to);
}

TEST_F(CatalogueTest, ADamagedFileGivesTheSoundPacksAndOneLine) {
    const std::string whole = *Content::Read(File);
    const std::vector<int> all = PacksIn(Catalogue::Read(whole));
    ASSERT_THAT(all, IsSupersetOf({1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11}));
    // Damage inside one pack may cost that pack only, so the expectation is the full list less one
    // id.
    const auto allBut = [&](int lost) {
        std::vector<int> ids = all;
        std::erase(ids, lost);
        return ids;
    };
    // Where a file is cut off, the row before the cut isn't trusted either.
    constexpr std::string_view Row = "{\"songId\": \"";
    const size_t lastRow = whole.rfind(Row);
    std::vector<int> untouched = all;
    // Takes out the last two rows. The search from just before the last row finds the one ahead of
    // it, and stoi reads the id up to the closing quote.
    for (const size_t row : {lastRow, whole.rfind(Row, lastRow - 1)})
        std::erase(untouched, std::stoi(whole.substr(row + Row.size())));
    const struct {
        std::string what, text;
        std::vector<int> packs;
    } cases[]{
        {"cut in its last row", whole.substr(0, whole.rfind("solutionIds")), untouched},
        {"cut half-way", whole.substr(0, whole.size() / 2), {}},
        {"empty", "", {}},
        {"an unknown instrument", Replaced(whole, "scaleType", "Piano_Upright", "Kazoo"), allBut(2)},
        {"a melody without lengths", Replaced(whole, "melodyName", "1/4 1/4 1/4 1/4", ""), allBut(1)},
        {"a puzzle that is no JSON", Replaced(whole, "emptySlots", ":", "?"), allBut(1)},
        {"a dictation that no melody fits", Replaced(whole, "\"melodyLength\"", "melodyId", "unknownKey"), allBut(1)},
        {"a word for a tempo", Replaced(whole, "tempo", "100", "\"fast\""), allBut(1)},
    };
    for (const auto& [what, text, packs] : cases) {
        SCOPED_TRACE(what);
        const size_t linesBefore = player.LogLines().size();
        const Catalogue catalogue = Catalogue::Read(text);
        EXPECT_EQ(PacksIn(catalogue), packs);
        // One line in the log for each damaged file, neither silence nor one for every pack lost.
        EXPECT_EQ(player.LogLines().size(), linesBefore + 1);
    }
}

TEST_F(CatalogueTest, TheGameStartsWithoutAnyPack) {
    // The file has to be replaced before the game starts, since it is read on the way to the hub.
    player.WriteContent(File, "<html>");
    player.GoToHub();
    EXPECT_TRUE(Songs().GetSongPacks().empty());
    EXPECT_EQ(Songs().GetMelodyWithID(3), nullptr);
}

TEST_F(CatalogueTest, PacksAreFoundByWorldAndByTheirMapIds) {
    player.GoToHub();
    EXPECT_FALSE(player.HasLogged("song catalogue"));
    Catalogue catalogue = Catalogue::Read(*Content::Read(File));
    const int withoutTutorial = std::ssize(catalogue.songs) - 1;
    // With 12 packs in the file, one of them the tutorial, and 3 from the offline list, this would
    // be 2 * (11 + 3) = 28.
    EXPECT_EQ(Songs().GetSongPackCountTotal(false), 2 * (withoutTutorial + BackendPacks())) << "each plain and extreme";
    std::erase_if(catalogue.songs, [](const SongData& song) { return song.WorldType() != EWorldType::Natural; });
    std::vector<int> natural;
    for (const SongData* song : Songs().GetSongPacks(EWorldType::Natural)) natural.push_back(song->songId);
    EXPECT_EQ(natural, PacksIn(catalogue));
    EXPECT_THAT(natural, IsSupersetOf({1, 2, 3}));
    // WhenSortedBy sorts a copy and compares it with the list as given, so the puzzles must
    // already come in the order of CompareTo.
    EXPECT_THAT(Songs().GetSongLevelPuzzles(1, 1),
                AllOf(SizeIs(6), WhenSortedBy([](auto* a, auto* b) { return a->CompareTo(*b) < 0; },
                                              ElementsAreArray(Songs().GetSongLevelPuzzles(1, 1)))));

    // Pack 10 is of Medium difficulty.
    for (const auto& [mapId, pack] : {std::pair{20'010, 10}, {30'010, 10}, {10, -1}, {10'002, 2}, {60'002, -1}}) {
        EXPECT_EQ(Songs().GetSongPackIdFromMapSongId(mapId), pack) << mapId;
    }
    EXPECT_EQ(Songs().GetSongPackMode(30'010), ESongMode::Extreme);
    // Max stands for no mode, given for an id that belongs to no pack.
    EXPECT_EQ(Songs().GetSongPackMode(-1), ESongMode::Max);
    EXPECT_EQ(Songs().GetSongPackNameFromMapSongId(30'010, false), "");
}

TEST_F(CatalogueTest, TheWeakestLevelDecidesTheMedal) {
    player.GoToHub();
    // SaveLevelStars is given no pack, so the current one has to be set before any stars are
    // saved.
    GameController::Instance()->currentSongPackID = 2;
    const auto medal = [] { return Songs().GetSongMedalStars(2); };
    for (int level = 1; level <= 5; ++level) Save().SaveLevelStars(level, 3);
    Save().PurchaseSongPack(2, Easy, ESongMode::Default);
    EXPECT_THAT(Songs().GetNotCompletedSongIDs(), ElementsAre(2));
    // Two packs are missing from the count: the tutorial, and pack 2, which has just been bought.
    // The 12 and 3 packs of a catalogue like that would give 12 - 2 + 3 = 13.
    EXPECT_THAT(Songs().GetNotPurchasedSongIDs(),
                AllOf(SizeIs(std::ssize(PacksIn(Catalogue::Read(*Content::Read(File)))) - 2 + BackendPacks()), Not(Contains(2))));
    EXPECT_TRUE(Songs().IsCustomSongConcertModeUnlocked(2, Easy, ESongMode::Default));
    EXPECT_FALSE(Songs().IsCustomSongConcertModeUnlocked(2, Easy, ESongMode::Extreme));
    // Levels 1 to 5 have three stars, so the sixth decides: 3, 3, 3, 3, 3 and 1 give a medal of 1.
    // The stars rise from step to step, so no save has to lower an earlier result.
    for (const int stars : {0, 1, 2, 3}) {
        Save().SaveLevelStars(6, stars);
        EXPECT_EQ(medal(), stars);
    }
}

TEST_F(CatalogueTest, ALevelUpMarksItsPacksAndTheirWorlds) {
    player.GoToHub();
    EXPECT_FALSE(Songs().IsHubWorldUnlocked(EWorldType::Rock));
    Save().SavePlayerLevel(4);
    // The marks are set by this call, which comes after the new level is saved because it goes by
    // that level.
    Songs().ShowExclamationsOnPlayerLevelUp();
    EXPECT_TRUE(Songs().IsHubWorldUnlocked(EWorldType::Rock) && Save().IsSongUnlockedExclamation(8));
    EXPECT_TRUE(ExclamationManager::Instance()->IsClickRequired(EExclamationType::Library_Songs_Category_Rock));
    // Pop shows that only the worlds concerned are marked, not all of them.
    EXPECT_FALSE(ExclamationManager::Instance()->IsClickRequired(EExclamationType::Library_Songs_Category_Pop));
}

TEST_F(CatalogueTest, NoMelodyOrDictationComesTwiceInALevel) {
    player.GoToHub();
    NoteManager::Instance()->UpdateCurrentScaleNotes();
    // A set drops what it already holds, so five draws leave five entries only if none came twice.
    // Melodies are told apart by address, dictations by their notes.
    std::set<const MelodyData*> melodies;
    std::set<std::vector<Note>> dictations;
    for (int draw = 0; draw < 5; ++draw) {
        melodies.insert(Songs().GetMelodyWithLengthAndInstrument(4, EMelodyType::Melody, "Piano_Upright"));
        dictations.insert(Songs().GetBeatDictation(5));
    }
    EXPECT_THAT(melodies, SizeIs(5));
    EXPECT_THAT(dictations, SizeIs(5));
    // When no melody has the length asked for, there is none, rather than one of another length.
    EXPECT_EQ(Songs().GetMelodyWithLengthAndInstrument(999, EMelodyType::Max, "Piano_Upright"), nullptr);
}
}  // namespace
