/*
 * Checks that the texts of the music catalogue become the right typed values. Row turns one JSON
 * object into a record and Rows turns an array into many, and both run Init on the records before
 * a test asks for typed values. The tests first feed hand-made rows with odd spellings, gaps and
 * missing fields, then a puzzle built in code and one fitted to an instrument's range. The last
 * test reads the real catalogue, where the melody ids gathered from one part are needed to check
 * the puzzles in later parts.
 */
#include <set>

#include "engine/data/content.h"
#include "engine/data/unicode.h"
#include "game/music/catalogue/melody_data.h"
#include "game/music/catalogue/puzzle_data.h"
#include "game/music/catalogue/song_data.h"
#include "game/music/instruments/addressable_instruments.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "tests/driver/engine_test.h"

using testing::ElementsAre;
using enum Note;

namespace {
template <class Record>
Record Row(std::string_view json) {
    // Init comes second because it can only work on fields that decoding has filled.
    Record record = FromJson<Record>(json).value();
    record.Init();
    return record;
}

// Read as strictly as our own files, so that a key without a field is a fault.
template <class Record>
std::vector<Record> Rows(std::string_view json) {
    std::vector<Record> records;
    Reading reading("catalogue", Reading::EKind::Content);
    Codec<std::vector<Record>>::Read(records, JsonDocument(json).Root(), reading);
    // An ASSERT would need a function without a result, so an empty list is reported here and the
    // caller goes on. Without this check a loop over no rows would pass unnoticed.
    EXPECT_FALSE(records.empty());
    for (Record& record : records) record.Init();
    return records;
}
}  // namespace

class RecordsTest : public EngineTest {};

TEST_F(RecordsTest, ASongPacksTextsAreTakenExactlyOrFallBack) {
    SongData song = Row<SongData>(R"({"songId":"7", "category":"Classical", "scale":"Minor_F_Sharp", "priceType":"Coins",
                                      "isBackgroundTracks":"False", "introduction":"One\\nTwo", "mapLevelCount":6})");
    EXPECT_EQ(std::tuple(song.songId, song.WorldType(), song.ScaleType(), song.ScaleKey(), song.PriceType()),
              std::tuple(7, EWorldType::Classic, ScaleType::Minor, F1_Sharp, EPriceType::Coins));
    EXPECT_FALSE(song.IsBackgroundTracks());
    // The raw string hands JSON a doubled backslash, which decodes to a backslash and an n. The
    // record has to turn that pair into a real line break.
    EXPECT_EQ(song.introduction, "One\nTwo");
    EXPECT_EQ(song.GetDifficulty(), ESongDifficulty::Easy);
    song.AddDifficulty(ESongDifficulty::Hard);
    song.AddDifficulty(ESongDifficulty::Medium);
    EXPECT_EQ(song.GetDifficulty(), ESongDifficulty::Medium);

    // Each text is a near miss: "Classic" instead of "Classical", and lower case for "Coins" and
    // "False". Matching is exact, so all of them land on their fallbacks.
    const auto odd = Row<SongData>(R"({"category":"Classic", "scale":"H", "priceType":"coins", "isBackgroundTracks":"false",
                                       "introduction":"-"})");
    EXPECT_EQ(std::tuple(odd.WorldType(), odd.ScaleType(), odd.ScaleKey(), odd.PriceType()),
              std::tuple(EWorldType::MaxCount, ScaleType::MaxCount, Z, EPriceType::Diamonds));
    EXPECT_TRUE(odd.IsBackgroundTracks());
    EXPECT_EQ(odd.introduction, "");
    EXPECT_THAT((std::array{song.CompareTo(odd), song.CompareTo(song), odd.CompareTo(song)}), ElementsAre(-1, 0, 1));
}

TEST_F(RecordsTest, AMelodyEndsAtItsFirstGap) {
    // In the notes a doubled hyphen leaves Z inside the group, while the doubled space ends the
    // melody, so G4 is dropped. Of the lengths, 1/8 gives 0.5, 1/2 gives 0, and the trailing space
    // adds no third value.
    const auto melody = Row<MelodyData>(R"({"melodyId":" 12", "lastBarId":"", "notes":"C#4-E4 C4--E4  G4",
                                            "length":"1/8 1/2 ", "melodyType":"Percussion"})");
    EXPECT_THAT(melody.Notes(), ElementsAre(NoteGroup{{C4_Sharp, E4}}, NoteGroup{{C4, Z, E4}}));
    EXPECT_EQ(melody.Notes()[0].stamp, "C4_Sharp-E4");
    EXPECT_THAT(melody.LengthMultiplier(), ElementsAre(0.5f, 0));
    EXPECT_EQ(std::tuple(melody.MelodyId(), melody.LastBarId(), melody.MelodyType()),
              std::tuple(12, -1, EMelodyType::Percussion));

    EXPECT_EQ(Row<MelodyData>(R"({"melodyId":"x"})").CompareTo(melody), -1);
    EXPECT_TRUE(player.HasLogged("melodyId"));
}

TEST_F(RecordsTest, PuzzlesSortBySongDifficultyLevelAndPlace) {
    // Written in the expected order. Song 2 comes before song 10, which a comparison of texts
    // would reverse, and Tutorial and Expert both stand between Easy and Medium.
    const auto rising = Rows<PuzzleRhythmData>(R"([
        {"songId":"2", "difficulty":"Hard", "level":"1", "puzzle":"1", "notesCount":" ", "isPhrasePuzzle":"true"},
        {"songId":"10", "difficulty":"Easy", "level":"2", "puzzle":"1", "melodyId":"5", "isPhrasePuzzle":"True"},
        {"songId":"10", "difficulty":"Tutorial", "level":"2", "puzzle":"2"},
        {"songId":"10", "difficulty":"Expert", "level":"10", "puzzle":"1"},
        {"songId":"10", "difficulty":"Medium", "level":"1", "puzzle":"1"}])");
    // Compares each pair both ways and each row with itself; for a = 0 and b = 2 the expected
    // value is 0 - 1 = -1.
    for (size_t a = 0; a < rising.size(); ++a) {
        for (size_t b = 0; b < rising.size(); ++b) EXPECT_EQ(rising[a].CompareTo(rising[b]), (a > b) - (a < b));
    }
    EXPECT_EQ(std::tuple(rising[0].GetMelodyId(), rising[0].IsPhrasePuzzle()), std::tuple(0, false));
    EXPECT_EQ(std::tuple(rising[1].GetMelodyId(), rising[1].IsPhrasePuzzle()), std::tuple(5, true));
    EXPECT_FALSE(player.HasLogged("no whole number"));
}

TEST_F(RecordsTest, AGeneratedPuzzleKeepsItsTextsAndNumbersAlike) {
    PuzzleRhythmData river;
    river.level = river.puzzle = "1";
    river.notesCount = "8";
    // The text songId becomes "42" while the numeric id is -1, so the two differ on purpose for a
    // generated puzzle.
    river.InitMySong("42", 10'003);
    river.SetLevelNumber(12);
    river.ClearTutorials();
    EXPECT_EQ(std::tuple(river.GetSongID(), river.GetLevelNumber(), river.GetMelodyId(), river.GetMelodyLength()),
              std::tuple(-1, 12, 10'003, 8));
    EXPECT_THAT((std::array{river.songId, river.level, river.isMelody, river.tutorial_05}),
                ElementsAre("42", "12", "True", "MaxValue"));
}

TEST_F(RecordsTest, AMelodyOutOfItsInstrumentsRangeIsLiftedWhateverNotesFollow) {
    Scene::LoadNow("Core", Scene::ERole::Beside);
    Object::FindFirst<AddressableInstruments>()->Activate();
    ASSERT_TRUE(player.WaitUntil([] { return InstrumentManager::Instance()->Initialized(); }));
    // The number is the lift in octaves. C2 with C1-C8 gives 2 and C8 with C2 gives -1, so with
    // notes out of range on both sides the earlier one settles the direction.
    const std::pair<const char*, int> cases[] = {{"C4 G4", 0}, {"C2 D2", 1}, {"C2 C4 Z", 1}, {"C2 C1-C8", 2}, {"C8 C2", -1}};
    for (const auto& [notes, lift] : cases) {
        auto puzzle =
            Row<PuzzleMelodyData>(R"({"songId":"1", "level":"1", "puzzle":"1", "instrument":"Piano_Upright", "melodyId":"3"})");
        puzzle.Prepare(Row<MelodyData>(Join(R"({"melodyId":"3", "notes":")", notes, "\"}")));
        EXPECT_EQ(puzzle.GetPuzzleOctaveLift(), lift) << notes;
    }
}

TEST_F(RecordsTest, EveryRowOfTheShippedCatalogueIsUnderstood) {
    const std::vector<std::string> parts = Unicode::Split(Content::Read("songs/catalogue.txt").value(), ".....");
    // An ASSERT, because the parts are indexed up to 7 below.
    ASSERT_EQ(parts.size(), 8u);
    for (const SongData& song : Rows<SongData>(parts[0])) {
        EXPECT_TRUE(song.WorldType() != EWorldType::MaxCount && song.ScaleKey() != Z) << song.songName;
    }
    std::set<int> melodyIds;
    for (const MelodyData& melody : Rows<MelodyData>(parts[1])) {
        EXPECT_TRUE(melodyIds.insert(melody.MelodyId()).second);
        // Writing the parsed notes back must give the same text, which fails if a gap cut the
        // melody short.
        EXPECT_EQ(NoteManager::GetTextNoteGroups(melody.Notes()), melody.notes);
        EXPECT_EQ(NoteManager::GetTextNoteLength(melody.LengthMultiplier()), melody.length);
    }
    Rows<PuzzleScaleData>(parts[2]);
    for (const auto& river : Rows<PuzzleRhythmData>(parts[3])) {
        // A random dictation needs a length of its own; any other row must name a melody collected
        // above.
        EXPECT_TRUE(river.isRandomDictation == "True" ? river.GetMelodyLength() > 0 : melodyIds.contains(river.GetMelodyId()));
    }
    for (const auto& tune : Rows<PuzzleMelodyData>(parts[4])) EXPECT_TRUE(melodyIds.contains(tune.GetMelodyId()));
    Rows<PuzzleIntervalData>(parts[5]);
    Rows<PuzzleChordData>(parts[6]);
    Rows<PuzzleComposeData>(parts[7]);
    EXPECT_FALSE(player.HasLogged("no whole number"));
}
