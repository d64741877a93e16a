// Ways that lead from the hub through several screens and back.

#include <random>

#include "engine/device/screen.h"
#include "engine/interface/text.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/sound/music_manager.h"
#include "game/core/util/presence.h"
#include "game/library/packs/cache_custom_song_items.h"
#include "game/library/packs/song_pack_mode_pop_up.h"
#include "game/library/screen/library_screen.h"
#include "game/ui/popups/blockers.h"
#include "game/ui/popups/pop_up_controller.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_page.h"
#include "tests/driver/map_test.h"
#include "tests/driver/recording.h"

namespace {
class HubWaysTest : public MapTest {
protected:
    // Reads the title whether or not the bubble is active, so it cannot tell that no notice is
    // showing.
    std::string Notice() const { return player.Find<Text>("Notice/Bubble/Sheet/Title").GetText(); }

    // Records just while the game runs for the given time, so sound from before the call does not
    // count.
    double LoudnessOf(float seconds) {
        SoundRecorder recorder;
        player.Wait(seconds);
        return recorder.Take().Loudness();
    }
};
}  // namespace

TEST_F(HubWaysTest, TheNoticeLeadsThroughTheTutorialSongAndThenNamesTheNext) {
    player.GoToHub();
    player.Wait(1.5f);
    const std::string firstNotice = Notice();
    ASSERT_TRUE(player.Tap("First Song Button"));
    ASSERT_EQ(WaitForNextScreen(), ESceneType::MapUniversal);
    EnterFromMap(1);
    pupil.PlayLevel();
    ASSERT_EQ(player.WaitForScreen(), ESceneType::Hub);
    player.Wait(1.5f);
    EXPECT_NE(Notice(), firstNotice);
    EXPECT_FALSE(player.Find("First Song Button").IsActive());

    OpenIsland();
    ASSERT_TRUE(player.Tap(*Row(2).Child("Preview Button")));
    player.Wait(0.3f);
    // Accepts -20 to -10, a band that silence would miss by far.
    EXPECT_NEAR(LoudnessOf(3), -15, 5) << "a level leaves the instruments silent";

    Select(2);
    ASSERT_TRUE(player.Tap("Puzzles Button"));
    WaitForNextScreen();
    SeeResults();
    EXPECT_EQ(Save().PlayerLevel(), 2) << "the tutorial's experience";
}

TEST_F(HubWaysTest, NoHailOfFingersOnIslandListAndChoiceStrandsTheChild) {
    player.SetScreen(720, 540);
    player.GoToHub();
    player.Wait(1);
    // Collects seven places while their screens are open: the island, two buttons for each of two
    // songs, the list's back button and the mode pop-up's close button. The steps between them
    // open the screen that the next place belongs to.
    std::vector places{player.PixelOf("Universal Island")};
    OpenIsland();
    const auto entries = CacheCustomSongItems::Instance()->SongItems(EWorldType::Natural);
    // Reads entries 0 and 2 without a check, so the Natural list needs at least three songs.
    const std::array topSongs{entries[0]->SongId(), entries[2]->SongId()};
    for (const char* button : {"Select Button", "Preview Button"}) {
        for (const int song : topSongs) places.push_back(player.PixelOf(*Row(song).Child(button)));
    }
    places.push_back(player.PixelOf("Song Page/Back Button"));
    Select(topSongs[0]);
    places.push_back(player.PixelOf("Song Pack Mode Canvas/Pop-up/Window/Close Button"));

    // A fixed seed gives the same taps on each run, so a round named in the trace can be played
    // again.
    std::minstd_rand dice(1);
    for (int round = 0; round < 40; ++round) {
        SCOPED_TRACE(round);
        for (int tap = 0; tap < 6; ++tap) {
            player.Press(places[dice() % places.size()], 0);
            player.Frames(dice() % 4);
            player.Press(places[dice() % places.size()], 1);
            // Either finger may lift first; 1 - first is the other one, so both are up before the
            // next pair lands.
            const int first = dice() % 2;
            player.Lift(first);
            player.Frames(dice() % 12);
            player.Lift(1 - first);
            player.Frames(dice() % 20);
        }
        player.Wait(1.5f);
        if (!SceneLauncher::IsHub() || SceneLauncher::IsSceneLoading()) {  // a finger has found a way on
            player.WaitForScreen();
            player.GoToHub();
            player.Wait(1);
        }
        // Their buttons lie where the list's are.
        const bool isOnPage = std::ranges::any_of(Object::FindAll<HubPage>(), &HubPage::IsOpen) || IsAnyOpen<LibraryScreen>();
        // The mode pop-up is left out because it belongs to the way under test. Another card or
        // page ends in a restart, so that the checks below deal with hub, list and mode pop-up
        // alone.
        const bool isOnCard = std::ranges::any_of(Object::FindAll<PopUpController>(), [](PopUpController* popUp) {
            return popUp->IsShowing() && popUp != SongPackModePopUp::Instance();
        });
        if (isOnPage || isOnCard) {
            player.RestartGame();
            player.Wait(1);
        }
        const bool isMain = CanvasHubManager::Instance()->IsHubMainCanvasEnabled();
        // Exactly one of the three layers must be up. Input is enabled just when that is the hub,
        // and the music must be silent exactly while a song preview plays.
        ASSERT_EQ(isMain + List().IsShowing() + IsAnyShowing<SongPackModePopUp>(), 1);
        ASSERT_FALSE(BlockerMaskFront::Instance()->IsShowing());
        ASSERT_EQ(GUIController::Instance()->IsEnabledInputController(), isMain);
        ASSERT_NE(MusicManager::Instance()->IsMusicPlaying(), List().IsSongPreview());
        if (List().IsShowing()) ASSERT_TRUE(player.CanTouch("Song Page/Back Button"));
        if (List().IsSongPreview()) ASSERT_TRUE(List().IsOpen());
    }
}
