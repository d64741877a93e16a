/*
 * Places tutorial hints over the hub from small pieces of JSON and checks when they show, what
 * hides them and who gets the taps meanwhile. Place writes a template and instantiates it under
 * the hub's HUD, after which the tests find the hints by name and poll their sprites. The last
 * test needs no template: it loads a hand, a note and a slot directly and watches where the hand
 * goes.
 */
#include "game/core/save/save_manager.h"
#include "game/core/util/presence.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/tutorials/hint_hand.h"
#include "game/tutorials/taps/tutorial_button_tap.h"
#include "game/tutorials/taps/tutorial_circle_fader.h"
#include "game/ui/popups/blockers.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "tests/driver/game_test.h"

namespace {
class TapHintTest : public GameTest {
protected:
    // Over the hub, whose dimmer they share.
    void Place(std::string_view hints) {
        player.GoToHub();
        // The hints become children of one object, "Test Hints", so a hint without a name of its
        // own is reached by a path such as "Test Hints/Tap Hint".
        player.WriteContent("templates/test_hints.json", Join(R"({ "name": "Test Hints", "children": [)", hints, "] }"));
        Instantiate("test_hints", {.parent = &player.Find("Hub HUD")});
    }

    TutorialButtonTap& Hint(std::string_view name) { return player.Find<TutorialButtonTap>(name); }
    bool Comes(std::string_view name) {
        return player.WaitUntil([&] { return Hint(name).IsSpriteEnabled(); }, 2);
    }
};

TEST_F(TapHintTest, HintsWaitForTheirTurnAndForPopUpsAndAFollowedOneStaysAway) {
    Place(
        R"({ "name": "First", "template": "tutorials/tap_hint", "TutorialButtonTap": { "enableSaveFlag": true, "flagName": "Test" } },
             { "name": "Second", "template": "tutorials/tap_hint", "TutorialButtonTap": { "priorityTutorials": ["First"] } },
             { "name": "Other Step", "template": "tutorials/tap_hint",
               "TutorialButtonTap": { "isFtueTutorial": true, "requiredFtueState": ["BackToHub"] } })");
    EXPECT_TRUE(Comes("First"));
    // Both waits run to their end here, since the second starts only when the first has found
    // nothing.
    EXPECT_FALSE(Comes("Second") || Comes("Other Step"));

    ConfirmationPopUp::Instance()->ShowPopUp("?");
    EXPECT_TRUE(player.WaitUntil([&] { return !Hint("First").IsSpriteEnabled(); }, 2));
    ConfirmationPopUp::Instance()->OnExit();
    EXPECT_TRUE(Comes("First"));

    Hint("First").OnClick();
    // Switching the owner off and on gives the hint a new chance to show. Its saved flag has to
    // keep it away, and that also frees "Second", which names "First" as its priority.
    for (const bool isActive : {false, true}) Hint("First").Owner().SetActive(isActive);
    EXPECT_TRUE(Comes("Second"));
    EXPECT_FALSE(Comes("First"));
}

TEST_F(TapHintTest, AForcedHintsDimmerTakesTapsByItsRuleAndNeverOutlivesIt) {
    Place(R"({ "template": "tutorials/tap_hint", "TutorialButtonTap": { "isForcedTutorial": true } })");
    TutorialButtonTap& hint = Hint("Test Hints/Tap Hint");
    ASSERT_TRUE(Comes("Test Hints/Tap Hint"));
    EXPECT_FALSE(player.CanTouch("Settings Button"));
    // By default a tap beside a forced hint is swallowed and the dimmer stays.
    player.TapAt(player.PixelOf("Settings Button"));
    EXPECT_TRUE(IsAnyActive<TutorialCircleFader>());

    // With this flag the same tap dismisses the hint, and the wait leaves time for the dimmer to
    // fade.
    hint.isForcedWithEmptyClick = true;
    player.TapAt(player.PixelOf("Settings Button"));
    player.Wait(0.6f);
    EXPECT_TRUE(!hint.IsActive() && player.CanTouch("Settings Button"));

    hint.ManualActivate();
    EXPECT_TRUE(hint.IsSpriteEnabled() && !player.CanTouch("Settings Button"));
    // The owner is switched off directly, without a tap, and the button must be free at once, with
    // no frame in between.
    hint.Owner().SetActive(false);
    EXPECT_TRUE(player.CanTouch("Settings Button"));
}

TEST_F(TapHintTest, AHubButtonsHintWaitsForItsStepAndGivesTheTapsBack) {
    Place(R"({ "name": "Library", "template": "tutorials/hand",
               "TutorialHubButtonTap": { "isFtueTutorial": true, "requiredFtueState": ["HubButtonLibrary"] } })");
    EXPECT_FALSE(Comes("Test Hints/Library"));
    SaveManager::Instance()->SetTutorialState_FTUE(EFirstTimeUserExperience::HubButtonLibrary);
    // The blocker holds back taps between the step's start and the hand's arrival, and must be
    // gone once the hand shows.
    EXPECT_TRUE(player.WaitUntil(IsAnyShowing<BlockerMaskFront>, 1));
    EXPECT_TRUE(Comes("Test Hints/Library"));
    EXPECT_FALSE(IsAnyShowing<BlockerMaskFront>());
}

TEST_F(TapHintTest, ThePointingHandDragsUntilItsNoteIsTakenAndAgainOnceThatIsDropped) {
    player.GoToHub();
    player.LoadObjects(
        R"([{ "name": "Note", "position": [1, 0] }, { "name": "Snap", "position": [5, 0] }, { "name": "Pointing Hand Idle Position" },
        { "name": "Pointing Hand", "TutorialPointingHandController": { "pivotPointOffset": [0, 0] },
          "children": [{ "name": "Held", "RigidBody": {}, "Grabbable": { "on": false }, "TutorialNoteController": {} }] }])");
    const Object& hand = player.Find("Pointing Hand");
    // The slot is at x = 5, so passing 4.8 counts as arriving.
    const auto reachesSlot = [&] { return player.WaitUntil([&] { return hand.Position().x > 4.8f; }, 6); };
    Grabbable& note = player.Find<Grabbable>("Held");
    EXPECT_TRUE(reachesSlot());
    note.grabbedBy = &player.Find("Snap");
    // A drag already under way may still finish in this time; without the wait it would be taken
    // for a new one.
    player.Wait(2);
    EXPECT_FALSE(reachesSlot());
    note.grabbedBy = nullptr;
    EXPECT_TRUE(reachesSlot());
}
}  // namespace
