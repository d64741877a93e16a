#include "engine/data/content.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "tests/driver/puzzle_test.h"
#include "tests/driver/song_exam.h"

namespace {
using SongPuzzlesTest = PuzzleTest;

// ./levels plays all shipped songs, and many more random ones.
TEST_F(SongPuzzlesTest, ThePupilSolvesEveryLevelOfARandomBand) {
    for (int level = 1; level <= 4; ++level) {
        player.StartEngine();
        player.GoToHub();
        ASSERT_EQ(OpenAsPuzzles(player, RandomSong(ESongShape::Band, 2)), 4);
        ExamineSongLevel(pupil, level);
    }
}

// A pack's row shows that number before its song is cut.
TEST_F(SongPuzzlesTest, EveryShippedSongHasLevelsAndEachPackAsManyAsItSays) {
    player.GoToHub();
    const JsonDocument packs = Content::ReadJson("backend/songPacks.json");
    for (const auto& [name, song] : ShippedSongs()) {
        const int levels = MySongAnalyzeManager::Instance()->CountMapLevels(song).value_or(0);
        EXPECT_GT(levels, 0) << name;
        EXPECT_EQ(levels, packs.Root()[name]["mapLevels"].AsInteger().value_or(levels)) << name;
    }
}
}  // namespace
