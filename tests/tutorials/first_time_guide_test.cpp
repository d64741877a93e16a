/*
 * Checks how the saved step of the first-time guide moves on, and what hangs on that step. One
 * test calls the guide's hooks directly at each step and compares both the step that follows and
 * the analytics events. The other taps its way through skipping the first song, then builds a page
 * of locked buttons that react to the step the skip has saved. Both read the step back from the
 * save, which the tests, the guide and the page's objects share.
 */
#include <gmock/gmock.h>

#include "game/core/context/tuner.h"
#include "game/tutorials/ftue_objects.h"
#include "game/tutorials/ftue_tutorial_manager.h"
#include "tests/driver/game_test.h"
#include "tests/driver/screen_check.h"

using EStep = EFirstTimeUserExperience;

namespace {
class FirstTimeGuideTest : public GameTest {
protected:
    static EStep Step() { return Save().TutorialState_FTUE(); }
};
}  // namespace

TEST_F(FirstTimeGuideTest, EachHookMovesOnOnlyFromItsOwnStep) {
    using Guide = FTUE_Tutorial_Manager;
    player.GoToHub();
    const struct {
        void (*hook)(Guide&);
        EStep from, to;
    } hooks[] = {
        {[](Guide& guide) { guide.GoToGameScene(ESceneType::Hub); }, EStep::BackToHub, EStep::SelectHubIsland},
        {[](Guide& guide) { guide.SelectHubIsland(); }, EStep::SelectHubIsland, EStep::SelectFirstSong},
        {[](Guide& guide) { guide.SelectFirstSong(); }, EStep::SelectFirstSong, EStep::Finished},
        {[](Guide& guide) { guide.CompleteHubButtonSequencer(); }, EStep::HubButtonSequencer, EStep::Finished},
        {[](Guide& guide) { guide.GoToGameScene(ESceneType::Library); }, EStep::GoToLibrary, EStep::Finished},
    };
    // The whole list is compared at the end, so events from the way to the hub have to go first.
    analytics.events.clear();
    for (const auto& [hook, from, to] : hooks) {
        // Tries the hook at each value from 0 up to Finished. SelectHubIsland, for example, may
        // turn its own step into SelectFirstSong and has to leave the others as they were.
        for (int index = 0; index <= static_cast<int>(EStep::Finished); ++index) {
            const auto step = static_cast<EStep>(index);
            Save().SaveTutorial_FTUE(step);
            hook(*Guide::Instance());
            EXPECT_EQ(Step(), step == from ? to : step) << Enum::Name(from) << " at " << Enum::Name(step);
        }
    }
    // ElementsAre allows these two events and no more, in this order. So a hook called at a wrong
    // step reports nothing, nor do the three that end in Finished.
    EXPECT_THAT(analytics.events,
                testing::ElementsAre(testing::HasSubstr("Back_to_Hub"), testing::HasSubstr("Select_Hub_Island")));
}

TEST_F(FirstTimeGuideTest, WhoSkipsTheFirstSongEndsTheGuideWhenTheLibrarysButtonUnlocks) {
    player.SetScreen(720, 540);
    player.GoTo(ESceneType::EmptyScene);
    Tuner::Instance()->enableTutorialMapSkip = true;
    Save().SaveTutorial_FTUE(EStep::FirstSong);
    // The page has to be called "Page", since the lookups and the paths inside the buttons start
    // with that name.
    const auto place = [&](std::string_view children) {
        player.LoadObjects(Join(R"([{"name": "Page", "Canvas": {"order": 50}, "children": [)", children, "]}]"));
        player.Frames(2);
    };
    place(R"({"template": "tutorials/skip_map"}, {"name": "Later", "HiddenObject_FTUE": {"ftueStates": ["FirstSong"]}})");
    EXPECT_FALSE(player.Find("Page/Later").IsActive());
    InfoBubbleTutorialSkipButton::Instance()->Show();
    EXPECT_TRUE(player.Find("Skip Bubble").IsActive());
    // Asks, declines and asks again. After that the bubble has to be gone and its saved flag off,
    // with the question open for the Yes below.
    for (const auto* button : {"Skip Button", "Skip No Button", "Skip Button"}) EXPECT_TRUE(player.Tap(button)) << button;
    EXPECT_FALSE(player.Find("Skip Bubble").IsActive() || Save().IsInfoBubbleTutorialSkipButton());
    ExpectSoundAtEveryShape(player, "skip_map");
    player.Tap("Skip Yes Button");
    ASSERT_EQ(player.WaitForScreen(), ESceneType::Hub);
    EXPECT_EQ(Step(), EStep::UnlockLibrary);

    // The step's name serves as object name, requirement and part of each path: "BuySong" gives
    // "/Page/BuySong/Top/Face". The image and its lock are the same object here.
    const auto button = [](std::string_view step) {
        return Join(R"({"name": ")", step, R"(", "template": "kit/round_button", "LockedButton_FTUE": {"requirement": ")", step,
                    R"(", "imageParentObject": "/Page/)", step, R"(/Top/Face", "imageLock": "/Page/)", step,
                    R"(/Top/Face", "buttonLogic": "/Page/)", step, R"("}})");
    };
    // The new page has the same name, so the old one goes first or the paths could lead to it.
    player.Find("Page").Destroy();
    // Three cases on one page: BackToHub is open at once, UnlockLibrary opens within the second
    // that is waited and ends the guide, and BuySong stays locked even when the step is Finished.
    place(Join(button("BackToHub"), ",", button("UnlockLibrary"), ",", button("BuySong")));
    EXPECT_FALSE(player.Find<LockedButton>("BackToHub").IsLocked());
    EXPECT_TRUE(player.Find<LockedButton>("UnlockLibrary").IsLocked());
    player.Wait(1);
    EXPECT_FALSE(player.Find<LockedButton>("UnlockLibrary").IsLocked());
    EXPECT_TRUE(player.Find<LockedButton>("BuySong").IsLocked());
    EXPECT_EQ(Step(), EStep::Finished);
}
