/*
 * Times map frames up to the built batch, without painting them. The setup sums instruments over
 * the levels of each pack, enters the map of the pack with the highest sum, and leaves a finger
 * pressed on it. The timed part then moves that finger and builds the batch, six frames to a call.
 */
#include "engine/drawing/batch.h"
#include "engine/drawing/drawing.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/world/map/map_save.h"
#include "tests/bench/bench.h"
#include "tests/driver/player.h"

namespace {
// The pack with the most musicians, with all its stars, seen from its last level.
void OpenFullestMap(Player& player) {
    player.GoToHub();
    SongDataManager& songs = *SongDataManager::Instance();
    const auto musicians = [&](const SongData& song) {
        size_t count = 0;
        for (int level = 1; level <= song.SongLevelCount(); ++level) {
            count += songs.GetOldCustomSongLevelInstruments(song.songId, level, level == song.SongLevelCount()).size();
        }
        return count;
    };
    const SongData& fullest = *std::ranges::max_element(songs.GetSongPacks(), {}, musicians);
    // The calls below name a level but no pack, so the pack is chosen before them.
    GameController::Instance()->currentSongPackID = fullest.songId;
    for (int level = 1; level <= fullest.SongLevelCount(); ++level) SaveManager::Instance()->SaveLevelStars(level, 3);
    MapSave::SetLatestLevel(fullest.SongLevelCount());
    GUIController::Instance()->MapScreen(fullest.WorldType());
    player.WaitForScreen();
}
}  // namespace

// On the widest screen, while a finger pulls the map to and fro.
BENCH(mapFrame, 0.03) {
    constexpr int FramesForACall = 6;  // they hold five physics steps
    constexpr Vector2 Sky{1200, 800};
    Player player;
    player.SetScreen(2400, 1080);
    OpenFullestMap(player);
    player.Press(Sky);
    Batch batch;
    float angle = 0;
    const auto drag = [&] {
        for (int frame = 0; frame < FramesForACall; ++frame) {
            // The angle lives outside the lambda, so the swing goes on from call to call. One
            // swing takes about 126 frames, and the finger moves at most some 10 pixels in a
            // frame.
            angle += 0.05f;
            player.Move(Sky + Vector2{std::sin(angle) * 200, 0});
            Drawing::Build(batch);
        }
    };
    return {SecondsPerCall(drag), FramesForACall / 60.0};
}
