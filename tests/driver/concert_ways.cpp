/*
 * Brings the game into a concert, of a song pack or of a song of one's own, and waits until the
 * band plays. Both ways set the concert mode first, then ask the GUI controller for the
 * performance. The other functions work on the screen that is already open.
 */
#include "tests/driver/concert_ways.h"

#include "game/concert/stage/performance_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"

namespace {
void BeReady(Player& player) {
    // From a running concert the next one is opened directly, without the hub.
    if (!SceneLauncher::Instance() || !SceneLauncher::IsConcert()) player.GoToHub();
    GameController::Instance()->performanceMode = EPerformanceMode::Concert;
}

void WaitForBand(Player& player) {
    // Refers to the concert that is still open, if any. The wait lasts until that one is gone, so
    // that its playing isn't taken for the new band's.
    const Ref<PerformanceManager> before = PerformanceManager::Instance();
    const auto plays = [&] {
        return !before && PerformanceManager::Instance() && PerformanceManager::Instance()->IsCurrentlyPlaying();
    };
    if (!player.WaitUntil(plays, 10)) throw std::runtime_error("the band doesn't begin");
}
}  // namespace

void OpenConcert(Player& player, int songPackId) {
    BeReady(player);
    GameController& game = *GameController::Instance();
    // Drops the own song that an earlier concert may have left chosen.
    game.currentMySondID.clear();
    game.mapSongDifficulty = SongDataManager::Instance()->GetSongPackDifficulty(songPackId);
    game.isNewCustomSongPack = SongDataManager::IsNewCustomSongPack(songPackId);
    if (game.isNewCustomSongPack) {
        GUIController::Instance()->CustomSongPackPerformance(songPackId);
    } else {
        GUIController::Instance()->Performance(songPackId);
    }
    WaitForBand(player);
}

void OpenConcert(Player& player, const SequencerSong& ownSong) {
    BeReady(player);
    UserSongManager& songs = *UserSongManager::Instance();
    // Stored first, since the id is then looked up by name.
    songs.UpdateMySong("Gig", ownSong);
    GUIController::Instance()->MySongPerformance(songs.GetMySongDataWithName("Gig")->uniqueId);
    WaitForBand(player);
}

void OpenKeyboard(Player& player) {
    player.Wait(0.4f);
    if (!player.Tap("Keyboard Button")) throw std::runtime_error("the keyboard's button can't be reached");
    player.Wait(0.7f);
}

ESceneType PassPackIntro(Player& player) {
    const auto concert = PerformanceManager::Instance();
    // Without a concert in intro mode nothing is tapped, and the current scene is the answer.
    if (!concert || concert->PerformanceMode() != EPerformanceMode::Intro) return SceneLauncher::CurrentSceneType();
    player.Tap("Intro Tap");
    player.Wait(0.5f);
    if (!player.Tap("To Map Button")) throw std::runtime_error("the intro offers no way on");
    return player.WaitForScreen();
}
