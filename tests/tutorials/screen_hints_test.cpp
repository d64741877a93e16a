// The hands of the composer and of the study groups, on their screens.

#include "game/core/util/presence.h"
#include "game/groups/pop_ups/create_study_group_pop_up.h"
#include "game/groups/pop_ups/join_group_pop_up.h"
#include "game/tutorials/hint_hand.h"
#include "tests/backend/online_game_test.h"
#include "tests/driver/classroom.h"
#include "tests/driver/composer_hands.h"
#include "tests/driver/imitator.h"
#include "tests/driver/screen_check.h"

namespace {
// Each test runs once for every pair in ScreenShapes, the width first and the height second.
class ScreenHintTest : public OnlineGameTest, public testing::WithParamInterface<std::pair<int, int>> {
protected:
    void SetUp() override {
        // The shape has to be set before the base class sets up, or that set-up would run with
        // another screen.
        player.SetScreen(GetParam().first, GetParam().second);
        OnlineGameTest::SetUp();
    }

    // False comes only after the whole wait, so a check that no hand appears costs that time.
    bool DoesHandCome() {
        return player.WaitUntil([] { return !Imitator::SeenHands().empty(); }, 2);
    }

    // The imitator acts on the hands it sees until isThere holds, and a picture is taken as it
    // presses, with the screen's width in its name. The closing wait lets the screen settle before
    // the next step.
    void Follow(std::string_view picture, const std::function<bool()>& isThere) {
        child.onPress = [&] { player.Picture(Join("hint_", picture, "_", GetParam().first)); };
        child.ImitateUntil(isThere, 1);
        player.Wait(0.6f);
    }

    void KillAndStart() {
        player.StopEngine();
        player.StartGame();
    }

    Imitator child{player};
};

TEST_P(ScreenHintTest, TheComposersHandsComeUntilTheyAreFollowed) {
    ComposerHands hands{player};
    // Neither leaving for the hub, nor stopping the engine, nor a pause may use up a hint that was
    // not followed. The ASSERT in here leaves just the lambda, not the test.
    const auto leaveAndKill = [&] {
        EXPECT_TRUE(DoesHandCome());
        hands.Tap("Exit Button");
        ASSERT_EQ(player.WaitForScreen(), ESceneType::Hub);
        hands.Enter();
        EXPECT_TRUE(DoesHandCome());
        KillAndStart();
        hands.Enter();
        player.Pause();
        player.Resume();
    };
    hands.Enter();
    leaveAndKill();
    Follow("composer_help", [] { return !Save().IsTutorialSequencerInfo(); });
    Follow("composer_help_page", [&] { return !player.Find("Main Help").IsActive(); });

    // With the help followed, the next hint has to survive the same round.
    leaveAndKill();
    hands.Tap("Song Settings Button");
    player.Wait(1);
    EXPECT_FALSE(DoesHandCome()) << "over a pop-up";
    hands.Tap("Song Settings/Pop-up/Window/Close Button");
    Follow("composer_track", [] { return ComposerHands::Editor().IsOpen(); });
    hands.BackToList();
    EXPECT_FALSE(DoesHandCome());
}

TEST_P(ScreenHintTest, TheGroupsHandComesUntilItIsFollowed) {
    GroupFingers fingers{player};
    // The first shape plays the student and the others the teacher, so both roles are covered
    // without another parameter.
    const bool isTeacher = GetParam() != ScreenShapes[0];
    SignInAs("kim");
    Save().SetStudyGroupTeacher(isTeacher);
    Save().SetStudyGroupStudent(!isTeacher);
    Save().SavePlayerName("Kim");
    player.RestartGame();
    fingers.Enter();
    EXPECT_TRUE(DoesHandCome());
    fingers.Tap("Leave Button");
    EXPECT_FALSE(DoesHandCome()) << "in the hub";
    fingers.Enter();
    EXPECT_TRUE(DoesHandCome());
    KillAndStart();
    fingers.Enter();
    player.Pause();
    player.Resume();
    // Either pop-up counts, so one condition serves both roles.
    Follow("groups", IsAnyOpen<CreateStudyGroupPopUp, JoinGroupPopUp>);

    KillAndStart();
    fingers.Enter();
    EXPECT_FALSE(DoesHandCome());
}

INSTANTIATE_TEST_SUITE_P(Shapes, ScreenHintTest, testing::ValuesIn(ScreenShapes));
}  // namespace
