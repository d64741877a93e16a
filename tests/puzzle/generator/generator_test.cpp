/*
 * Writes small songs in shorthand, has the generator cut them into levels of puzzles, and compares
 * the outcome as text. Song turns the shorthand into tracks, Cut runs the generator over as many
 * frames as it needs, and Describe puts each resulting record into a line. The generator is a
 * singleton that keeps its last levels, and the records hold only ids of melodies kept elsewhere,
 * so they are described right after a run.
 */
#include "game/core/context/game_controller.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_song.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"
#include "tests/driver/instrument_test.h"

using testing::ElementsAre;

namespace {
using Levels = std::vector<std::vector<std::string>>;

// One track of a song. A step is a quarter of a beat and a bar has 16, so "16:G4" is the first
// note of bar 2.
struct Played {
    std::string instrument;
    // "0:C4 4:C4-E4:2": the step, its notes, and their length where that isn't a beat.
    std::string notes;
};

class GeneratorTest : public InstrumentTest {
protected:
    static MySongAnalyzeManager& Generator() { return *MySongAnalyzeManager::Instance(); }

    // Numbers the tracks from 1 in the order given. A track whose notes hold no column is still
    // added, but stays without notes.
    static SequencerSong Song(int bars, const std::vector<Played>& tracks) {
        SequencerSong song{{.songLengthBars = bars, .tempo = 120}};
        for (const Played& played : tracks) {
            auto& track = song.songTracksData.emplace_back(played.instrument, std::ssize(song.songTracksData) + 1, 1);
            std::istringstream columns(played.notes);
            for (std::string column; columns >> column;) {
                // A length that is left out keeps the 4 set here: "0:C4" reads two fields,
                // "4:C4-E4:2" all three. The width of 31 leaves room in the group for the closing
                // zero.
                int step = 0, length = 4;
                char group[32] = {};
                std::sscanf(column.c_str(), "%d:%31[^:]:%d", &step, group, &length);
                // The notes of a group share step and length. The row on the grid depends on the
                // instrument, so it is looked up for each note.
                for (const Note note : NoteManager::GetNoteGroup(group).notes) {
                    track.AddNote({step, Instruments().GetNoteGridY(played.instrument, note), length});
                }
            }
        }
        return song;
    }

    // The ending tells more than the notes: "+4" is the number of extra floating notes, and " ."
    // marks a rhythm that is a whole phrase. "behind" is a rhythm that only accompanies. Kinds
    // without a melody are told by level type and bar.
    static std::string Describe(const PuzzleData& record) {
        const auto melody = [](int id) {
            const MelodyData& found = *SongDataManager::Instance()->GetMelodyWithID(id);
            std::string text;
            for (size_t at = 0; at < found.Notes().size(); ++at) {
                // Lengths are stored in beats: 0.5 becomes 2 steps and is written ":2", while 1
                // becomes 4 and is left out, as in the shorthand.
                const int steps = RoundToInt(found.LengthMultiplier().at(at) * 4);
                text += Join(" ", NoteManager::GetTextNoteGroup(found.Notes()[at]), steps == 4 ? "" : Join(":", steps));
            }
            return text;
        };
        if (const auto* tune = dynamic_cast<const PuzzleMelodyData*>(&record)) {
            return Join("tune", melody(tune->GetMelodyId()), " +", tune->GetExtraFloatingNotes());
        }
        if (const auto* river = dynamic_cast<const PuzzleRhythmData*>(&record)) {
            return Join(river->isBackgroundTrackOnly ? "behind" : "river", melody(river->GetMelodyId()),
                        river->IsPhrasePuzzle() ? " ." : "");
        }
        if (const auto* phrases = dynamic_cast<const PuzzleComposeData*>(&record)) return Join("phrases ", phrases->solutionIds);
        return Join(Enum::Name(PuzzleDataUtils::GetLevelType(record)), " in bar ", record.mySongTrackBar);
    }

    // The song is passed by address and read over several frames, so it must live until the wait
    // ends. A null song is allowed and counts as a failed run, after which the levels read here
    // are those of the run before.
    Levels Cut(const SequencerSong* song) {
        Generator().AnalyzeSong(song, "song");
        EXPECT_TRUE(player.WaitUntil([] { return !Generator().IsAnalyzing(); }));
        Levels levels(Generator().MapLevelCount());
        for (size_t level = 0; level < levels.size(); ++level) {
            // The generator counts levels from 1, the list from 0.
            for (const PuzzleData* record : Generator().GetSongLevelPuzzles(level + 1))
                levels[level].push_back(Describe(*record));
        }
        return levels;
    }
};

TEST_F(GeneratorTest, CutsSongsIntoTheirLevels) {
    const std::string piano = "Piano_Upright";
    // Rests fill a bar in pieces of at most a beat: a two-step C4 at step 5 gives Z Z:1 before it
    // and Z Z Z:1 after, 16 steps in all. Notes are cut at the next note or the bar line and then
    // to a block's length, so D4 from 8 to 11 becomes D4:2 Z:1. In the phrases an id that repeats
    // is a melody played again, and each silent bar leaves a -1. Ids begin at 10000 in each run.
    const struct {
        const char* what;
        int bars;
        std::vector<Played> tracks;
        Levels levels;
    } cases[] = {
        {"no note", 4, {{piano, ""}}, {}},
        {"rests around a note", 1, {{piano, "5:C4:2"}}, {{"tune Z Z:1 C4:2 Z Z Z:1 +4"}, {"phrases 10000"}}},
        {"lengths that no block has, and one over the bar line",
         1,
         {{piano, "0:C4:8 8:D4:4 11:E4:3 14:F4:12"}},
         {{"tune C4 Z D4:2 Z:1 E4:2 Z:1 F4:2 +4"}, {"phrases 10000"}}},
        {"two bars make a puzzle, and silent ones none",
         6,
         {{piano, "0:C4 4:D4 8:E4 12:F4 16:G4 20:F4 24:E4 28:D4 80:C4"}},
         {{"tune C4 D4 E4 F4 G4 F4 E4 D4 +2", "tune Z Z Z Z C4 Z Z Z +4"}, {"phrases 10000 -1 -1 10001"}}},
        {"two bars of more than twelve notes make two",
         2,
         {{piano, "0:C4:2 2:D4:2 4:E4:2 6:F4:2 8:G4:2 10:F4:2 12:E4:2 14:D4:2 16:E4 20:F4 24:E4 26:D4 28:C4"}},
         {{"tune C4:2 D4:2 E4:2 F4:2 G4:2 F4:2 E4:2 D4:2 +0", "tune E4 F4 E4:2 D4:2 C4 +3"}, {"phrases 10000 10001"}}},
        {"a full bar that repeats is one puzzle",
         2,
         {{piano, "0:C4 4:D4 8:E4 16:C4 20:D4 24:E4"}},
         {{"tune C4 D4 E4 Z +4"}, {"phrases 10000 10000"}}},
        {"each interval and chord once, before its melody",
         2,
         {{piano, "0:C4-E4 4:D4-F4 8:C4-E4-G4 16:E4-C4 20:B4-C4-E4-G4"}},
         {{"Interval in bar 1", "Chord in bar 1", "Interval in bar 1", "tune C4-E4 D4-F4 C4-E4-G4 Z C4-E4 C4-E4-G4 Z Z +4"},
          {"phrases 10000"}}},
        {"drums that never meet are one line",
         1,
         {{"Drum_Pop", "0:C1 4:E1 6:A1:2"}},
         {{"river C1 E1:2 A1:2 Z Z ."}, {"phrases 10000"}}},
        {"drums that meet are parted, and a known line only accompanies",
         3,
         {{"Drum_Pop", "0:E1-G1 8:C1 16:G1-A1 32:E1-G1 40:C1"}},
         {{"river G1 Z Z Z", "river Z Z C1 Z .", "behind G1 Z Z Z", "river A1 Z Z Z ."}, {"phrases 10002 10004 10002"}}},
        {"the same strokes in another rhythm are another line",
         3,
         {{"Drum_Pop", "0:C1 4:C1:2 6:C1:2 8:C1 12:C1 16:C1:2 18:C1:2 20:C1 24:C1 28:C1 32:C1 36:C1:2 38:C1:2 40:C1 44:C1"}},
         {{"river C1 C1:2 C1:2 C1 C1 .", "river C1:2 C1:2 C1 C1 C1 ."}, {"phrases 10000 10001 10000"}}},
        {"each track begins a level, and the band is built up from the drums",
         1,
         {{piano, "0:C4"}, {piano, ""}, {"Drum_Djembe", "0:C1-D1"}, {"Bass_Pop", "0:C2"}, {piano, "0:D4"}},
         {{"tune C4 Z Z Z +4"},
          {"river D1 Z Z Z ."},
          {"tune C2 Z Z Z +4"},
          {"tune D4 Z Z Z +4"},
          {"phrases 10002", "phrases 10003", "phrases 10004", "phrases 10000"}}},
    };
    GameController::Instance()->currentSongPackID = -1;  // a practice run was played before
    for (const auto& [what, bars, tracks, levels] : cases) {
        const SequencerSong song = Song(bars, tracks);
        EXPECT_EQ(Cut(&song), levels) << what;
        EXPECT_FALSE(Generator().IsErrorOccured()) << what;
    }
}

// The 5 is the size aimed at, not a strict limit: 6 puzzles become 3 and 3 rather than 5 and 1,
// and 16 become 5, 5 and 6.
TEST(SongLevelsTest, SpreadsPuzzlesEvenlyAndLeavesNoneAlone) {
    const std::pair<int, std::vector<int>> cases[] = {{1, {1}},    {5, {5}},        {6, {3, 3}},     {7, {4, 3}},
                                                      {9, {4, 5}}, {11, {4, 4, 3}}, {13, {4, 4, 5}}, {16, {5, 5, 6}}};
    for (const auto& [puzzles, sizes] : cases) EXPECT_EQ(SongLevels::DivideMelodyPuzzlesToLevels(puzzles, 5), sizes);
}

TEST_F(GeneratorTest, AFailedRunEndsAndLeavesTheLastLevels) {
    const SequencerSong song = Song(1, {{"Piano_Upright", "0:C4-E4"}});
    const Levels levels = Cut(&song);
    // The failed run must still come to an end, and Cut then reads back the levels of the first
    // song.
    EXPECT_EQ(Cut(nullptr), levels);
    EXPECT_TRUE(Generator().IsErrorOccured());
    EXPECT_THAT(Generator().GetPlayerMissionThemes(1), ElementsAre(ELevelType::Interval));
    // A good run has to clear the error that the failed one left.
    Cut(&song);
    EXPECT_FALSE(Generator().IsErrorOccured());
}

TEST_F(GeneratorTest, CountingAnotherSongsLevelsLeavesTheOneInPlayAlone) {
    const SequencerSong inPlay = Song(1, {{"Piano_Upright", "0:C4"}});
    SequencerSong other = Song(1, {{"Piano_Upright", "0:E4"}, {"Bass_Pop", "0:C2"}});
    // A scale unlike that of the song in play, so that the last check would notice if counting had
    // switched the current key to D.
    other.songMainData.SetScale(ScaleType::Minor, Note::D1);
    Cut(&inPlay);
    // One level for each of the two tracks and one for the phrases that join them.
    EXPECT_EQ(Generator().CountMapLevels(other), 3);
    EXPECT_EQ(Describe(*Generator().GetSongLevelPuzzles(1).at(0)), "tune C4 Z Z Z +4");
    EXPECT_EQ(NoteManager::Instance()->GetCurrentScaleKey(), Note::C1);
}
}  // namespace
