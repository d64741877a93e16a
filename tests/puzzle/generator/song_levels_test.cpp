/*
 * Turns songs into puzzle levels with OpenAsPuzzles and has the pupil examine the result, or
 * checks only the layout or the number of levels. The player has to be in the hub before a song is
 * opened. OpenAsPuzzles returns the level count, which three of the tests assert before they pick
 * a level by its number.
 */
#include "engine/data/content.h"
#include "engine/sound/sound_log.h"
#include "game/core/context/game_controller.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "tests/driver/puzzle_test.h"
#include "tests/driver/song_exam.h"

namespace {
using SongPuzzlesTest = PuzzleTest;

// ./levels plays all shipped songs, and many more random ones.
TEST_F(SongPuzzlesTest, ThePupilSolvesEveryLevelOfARandomBand) {
    // The count asserted below is 4, so the loop covers the whole song, with a fresh engine for
    // each level.
    for (int level = 1; level <= 4; ++level) {
        player.StartEngine();
        player.GoToHub();
        ASSERT_EQ(OpenAsPuzzles(player, RandomSong(ESongShape::Band, 2)), 4);
        ExamineSongLevel(pupil, level);
    }
}

TEST_F(SongPuzzlesTest, AllEarlierTracksAccompanyAlsoBehindAnEmptyOne) {
    player.GoToHub();
    NamedSong named{"Gaps", {{.songLengthBars = 1, .tempo = 120}}};
    std::vector<SequencerTrackData>& tracks = named.song.songTracksData;
    // The piano stays without notes. The two tracks behind it still make three levels, and the
    // exam of the second must let the bass be heard.
    tracks.emplace_back("Piano_Upright", 1, 1);
    tracks.emplace_back("Bass_Pop", 3, 1).AddNote({0, 7, 4});
    tracks.emplace_back("Misc_Marimba", 4, 1).AddNote({0, 7, 4});
    ASSERT_EQ(OpenAsPuzzles(player, named), 3);
    ExamineSongLevel(pupil, 2);
    EXPECT_THAT(SoundLog::Notes(), testing::Contains(testing::Field(&HandOver::instrument, "Bass_Pop")));
}

TEST_F(SongPuzzlesTest, APhraseOfAllDrumsAtOnceIsFoundByEar) {
    player.GoToHub();
    NamedSong named{"Crash", {{.songLengthBars = 1, .tempo = 160}}};
    SequencerTrackData& drums = named.song.songTracksData.emplace_back("Drum_Pop", 1, 1);
    for (int row = 0; row < 7; ++row) drums.AddNote({0, row, 4});
    ASSERT_EQ(OpenAsPuzzles(player, named), 2);
    ExamineSongLevel(pupil, 2);
}

TEST_F(SongPuzzlesTest, TheStepsOfALongDrumSongFitBetweenTheButtonsAndTheHearts) {
    player.SetScreen(960, 720);
    player.GoToHub();
    NamedSong named{"Solo", {{.songLengthBars = 14, .tempo = 120}}};
    SequencerTrackData& drums = named.song.songTracksData.emplace_back("Drum_Pop", 1, 1);
    for (int bar = 0; bar < 14; ++bar) {
        // The second stroke moves one step further in each bar, so no two bars are alike: bar 0
        // strikes at steps 0 and 1, bar 13 at 208 and 222, still inside its 16 steps.
        for (const int row : {0, 4, 5}) drums.AddNote({bar * 16, row, 1}), drums.AddNote({bar * 16 + bar + 1, row, 1});
    }
    OpenAsPuzzles(player, named);
    GameController::Instance()->SetCurrentLevelParameters(PuzzleData::GeneratedSongId, 1);
    GameController::Instance()->StartLoadingLevel();
    pupil.WaitUntilReady();
    const auto placeOf = [&](std::string_view name) { return player.PixelOf(player.Find(name)).x; };
    EXPECT_GT(placeOf("PuzzleMarker_1"), placeOf("One By One Button") + 60);
    EXPECT_LT(placeOf("PuzzleMarker_21"), placeOf("Hearts/Row/1") - 30);
}

// A pack's row shows that number before its song is cut.
TEST_F(SongPuzzlesTest, EveryShippedSongHasLevelsAndEachPackAsManyAsItSays) {
    player.GoToHub();
    const JsonDocument packs = Content::ReadJson("backend/songPacks.json");
    for (const auto& [name, song] : ShippedSongs()) {
        // A song that can't be counted becomes 0 here and fails the next check.
        const int levels = MySongAnalyzeManager::Instance()->CountMapLevels(song).value_or(0);
        EXPECT_GT(levels, 0) << name;
        // A pack without a mapLevels number is compared with the count itself and passes.
        EXPECT_EQ(levels, packs.Root()[name]["mapLevels"].AsInteger().value_or(levels)) << name;
    }
}
}  // namespace
