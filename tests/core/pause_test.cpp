/*
 * Sends the game to the background, brings it back or ends it at chosen moments, then checks what
 * was saved. The tests read the results from the managers after a resume or a restart, so they see
 * what a player would find on returning. They cover an unsaved song in the composer, the heart
 * timer during a level, and a start-up that is cut short.
 */
#include "game/composer/sequencer_screen_main.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/flow/pause_state_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "tests/driver/game_test.h"

using namespace testing;

namespace {
class PauseTest : public GameTest {
protected:
    void LeaveAndComeBack() {
        player.Pause();
        player.Resume();
    }
};
}  // namespace

TEST_F(PauseTest, TheComposerKeepsItsSongInTheBackgroundUnlessTheGameItselfOpenedASheet) {
    player.GoTo(ESceneType::Sequencer);
    SequencerScreenMain::Instance()->SetSongChanged();
    // Holds for one pause only: the first saves no song, the second saves the changed one.
    PauseStateManager::Instance()->isSkipNextPause = true;
    player.Pause();
    EXPECT_TRUE(UserSongManager::Instance()->UserSongs().empty());
    player.Resume();
    player.Pause();
    EXPECT_EQ(UserSongManager::Instance()->UserSongs().size(), 1u);
    player.Resume();
    EXPECT_FALSE(PauseStateManager::IsPaused());
}

TEST_F(PauseTest, QuittingInALevelLetsTheHeartTimerRunOnFromWhereItStood) {
    player.GoToHub();
    SaveManager::Instance()->RemovePlayerHearts(1);
    SaveManager::Instance()->ActivateHeartTimer();
    const int secondsLeft = SaveManager::Instance()->GetHeartTimerTotalSeconds();
    player.GoTo(ESceneType::Puzzle);
    player.Wait(60);
    GameController::Instance()->StartLoadingLevel();  // again, as a practice run can be
    player.Wait(60);

    player.RestartGame();
    // Two minutes passed in the level, far more than the 15 seconds allowed here. Losing even the
    // minute before or after the second start would fail.
    EXPECT_NEAR(SaveManager::Instance()->GetHeartTimerTotalSeconds(), secondsLeft, 15);  // less the start-up
    EXPECT_THAT(analytics.events, Contains(StartsWith("LastPlayedLevel")));
}

TEST_F(PauseTest, QuittingAtAnyMomentOfTheStartUpDoesNoHarm) {
    for (const float seconds : {0.5f, 1.05f, 1.2f, 2.5f}) {
        player.LaunchGame();
        player.Wait(seconds);
        player.Quit();
    }
    // The four broken starts share one data folder with this one, which must still reach its
    // normal first screen.
    EXPECT_EQ(player.StartGame(), ESceneType::WelcomeScreen);
}
