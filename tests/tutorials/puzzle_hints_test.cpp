/*
 * Checks the hints inside puzzles: which hands come in which order, that following them solves the
 * puzzle, and that they survive pauses, leaving, restarts and a child who does something else.
 * HintTest enters a puzzle with hints due, the Imitator follows the hand, and the pupil acts on
 * its own wherever a test needs a disturbance. The hint manager belongs to the running puzzle, so
 * conditions polled across scene changes look for its instance first. The table FirstPuzzles feeds
 * two of the parameterized fixtures, which makes it the place to add a kind of puzzle.
 */
#include "engine/device/screen.h"
#include "engine/interface/dimmer.h"
#include "engine/interface/text.h"
#include "engine/sound/audio.h"
#include "game/analytics/puzzle_analytics.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/screen/puzzle_speech_bubble.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/melody/button_one_by_one_mode.h"
#include "game/puzzle/types/river/water_physics.h"
#include "game/tutorials/puzzle/creature_tap_hints.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"
#include "tests/driver/hint_flags.h"
#include "tests/driver/imitator.h"
#include "tests/driver/level_exam.h"
#include "tests/driver/puzzle_test.h"
#include "tests/driver/recording.h"
#include "tests/driver/screen_check.h"

namespace {
using enum EPuzzleTutorialType;
using Kinds = std::vector<EPuzzleTutorialType>;

// One kind of puzzle and the hands it must bring. The name becomes part of test names, so it has
// to be unique and made of letters and digits.
struct FirstPuzzle {
    std::string name;
    ELevelType kind;
    bool isOnPillars;
    Kinds hands;  // that press, in their order
};

// On pillars, NotePillar takes the place of the hands that deal with loose blocks. Interval is the
// one row that doesn't begin with Dictation.
const FirstPuzzle FirstPuzzles[] = {
    {"Scale", ELevelType::Stairs, false, {Dictation, ScaleNoteTaps, SolveMelody}},
    {"ScaleOnPillars", ELevelType::Stairs, true, {Dictation, NotePillar}},
    {"Melody", ELevelType::Melody, false, {Dictation, SolveMelody}},
    {"MelodyOnPillars", ELevelType::Melody, true, {Dictation, NotePillar}},
    {"Beat", ELevelType::RiverBasic, false, {Dictation, NoteDragWater}},
    {"Rhythm", ELevelType::RiverMelody, false, {Dictation, NoteDragWater}},
    {"Interval", ELevelType::Interval, false, {Interval, IntervalDoubleTap, NoteDragSnap, SolveMelody}},
    {"Chord", ELevelType::Chord, false, {Dictation, SolveMelody, ChordSpring, ChordTripleTap, SoloTap}},
    {"Phrases", ELevelType::Compose, false, {Dictation, SolveMelody}},
};

// Needs a living manager, since the pointer is followed without a check. Whoever may run between
// scenes has to test Instance() before.
PuzzleTutorialManager& Hints() { return *PuzzleTutorialManager::Instance(); }
// Polled while scenes change, so no puzzle at all counts as not solved.
bool IsSolved() { return PuzzleBaseController::Instance() && Pupil::Puzzle().IsPuzzleSolved(); }
bool IsSpeaking() {
    // A bubble counts as speaking when its text is on; that the bubble exists is not enough.
    return std::ranges::any_of(Object::FindAll<PuzzleSpeechBubble>(),
                               [](const PuzzleSpeechBubble* bubble) { return bubble->textMessage->IsOn(); });
}

class HintTest : public PuzzleTest {
protected:
    // Keeps the chosen level in puzzle, so that a test can go back to the very same one after
    // leaving it or after a restart. The hints are made due before the level is entered.
    void Enter(ELevelType kind, bool isOnPillars = false) {
        player.GoToHub();
        pupil.LiftBeginnersLimits();
        SetHintsDue(true);
        puzzle = pupil.FindPuzzle(kind, isOnPillars);
        pupil.EnterLevel(puzzle);
    }

    // Until that hand is down: it holds a block's place, a pillar or the snake's head.
    void GetIntoTheMiddleOf(EPuzzleTutorialType type) {
        // The manager may be missing while the level loads, hence the test before Hints() is used.
        child.ImitateUntil([&] { return PuzzleTutorialManager::Instance() && Hints().CurrentTutorialType() == type; });
        child.WaitForPress();
        // Ten frames into the press the same hint must still be running, so that the disturbance
        // that follows really hits it.
        player.Frames(10);
        EXPECT_EQ(Hints().CurrentTutorialType(), type);
    }

    // Besides reaching the map, this checks that a hint cut off halfway has left no lock on
    // touches. Its ASSERTs end only this helper, so a caller that must not go on wraps it in
    // ASSERT_NO_FATAL_FAILURE.
    void LeaveToTheMap() {
        ASSERT_TRUE(player.Tap("Pause Button"));
        player.Wait(0.6f);
        ASSERT_TRUE(player.Tap("Map Button"));
        ASSERT_TRUE(player.WaitUntil(SceneLauncher::IsMap));
        player.WaitForScreen();
        EXPECT_TRUE(player.CanTouch("Home Button"));
        EXPECT_TRUE(GUIController::Instance()->IsEnabledInputController());
    }

    // Stops the engine without quitting first. The hints are not made due again here, so those
    // that come afterwards come from what was saved. It needs the puzzle that Enter has chosen.
    void KillAndComeBack() {
        player.StopEngine();
        player.StartGame();
        pupil.LiftBeginnersLimits();
        pupil.EnterLevel(puzzle);
    }

    void ExpectNothingLeft() {
        // Hints may take a moment to end, so this waits before it looks at the dimmer and the
        // hands.
        EXPECT_TRUE(player.WaitUntil([] { return !Hints().IsActiveTutorials(); }, 5));
        EXPECT_FALSE(Hints().dimmer->IsOn());
        EXPECT_TRUE(Imitator::SeenHands().empty());
    }

    Imitator child{player};
    LevelChoice puzzle;
};

class FirstPuzzleTest : public HintTest, public testing::WithParamInterface<FirstPuzzle> {
protected:
    // Hides the inherited Enter, so the tests of this fixture call it without arguments and get
    // the puzzle of their parameter.
    void Enter() { HintTest::Enter(GetParam().kind, GetParam().isOnPillars); }
};

using ShapeAndPuzzle = std::tuple<std::pair<int, int>, FirstPuzzle>;
class ImitationTest : public HintTest, public testing::WithParamInterface<ShapeAndPuzzle> {};

TEST_P(ImitationTest, TheHandAloneLeadsThroughTheFirstPuzzleWithoutAMistake) {
    const auto [width, height] = std::get<0>(GetParam());
    const FirstPuzzle& first = std::get<1>(GetParam());
    player.SetScreen(width, height);
    Enter(first.kind, first.isOnPillars);
    Kinds seen;
    // Lists the kinds of hint in the order of their presses. Several presses in a row of one kind
    // count once: Dictation, SolveMelody, SolveMelody gives two entries. A kind that comes back
    // after another one is listed again and would fail the comparison.
    child.onPress = [&, isPainted = width == 720] {
        const EPuzzleTutorialType type = Hints().CurrentTutorialType();
        if (!seen.empty() && seen.back() == type) return;
        seen.push_back(type);
        if (isPainted) player.Picture(Join("hint_", first.name, "_", Enum::Name(type)));
    };
    child.ImitateUntil(IsSolved);
    EXPECT_EQ(seen, first.hands);
    EXPECT_EQ(GameController::Instance()->currentMistakes, 0);
    const PuzzleAnalytics::TutorialSteps& followed = PuzzleAnalytics::Instance()->tutorialSteps;
    // A solo tap has to be recorded for each row of the table, the double tap just for Interval
    // and the pull at the spring just for Chord.
    EXPECT_TRUE(followed.isSoloTap);
    EXPECT_EQ(followed.isIntervalDoubleTap, first.kind == ELevelType::Interval);
    EXPECT_EQ(followed.isChordSpringPull, first.kind == ELevelType::Chord);

    // The callback asks Hints(), which needs the puzzle's manager, so it is taken off before the
    // hand leads out of the puzzle.
    child.onPress = nullptr;
    // The reference turns empty when the controller is destroyed, which shows that the solved
    // puzzle has been left.
    const Ref<PuzzleBaseController> solved = &Pupil::Puzzle();
    child.ImitateUntil([&] { return !solved; }, 8);  // the missions, at a level's end
}

// Test names join the puzzle with the width, as in Scale720, so two shapes of the same width would
// clash.
INSTANTIATE_TEST_SUITE_P(Kinds, ImitationTest, testing::Combine(testing::ValuesIn(ScreenShapes), testing::ValuesIn(FirstPuzzles)),
                         [](const auto& info) { return Join(std::get<1>(info.param).name, std::get<0>(info.param).first); });

TEST_P(FirstPuzzleTest, APupilWhoIgnoresTheHandIsNotHinderedAndNeverSeesItAgain) {
    Enter();
    // The pupil solves the puzzle without looking at the hand. Afterwards no hint may be running,
    // and the list of those still to come must be empty.
    pupil.SolvePuzzle();
    EXPECT_FALSE(Hints().IsActiveTutorials());
    EXPECT_FALSE(Hints().dimmer->IsOn());
    EXPECT_TRUE(Hints().GetPuzzleTutorials().empty());
    pupil.LeavePuzzle();
}

INSTANTIATE_TEST_SUITE_P(Kinds, FirstPuzzleTest, testing::ValuesIn(FirstPuzzles),
                         [](const auto& info) { return info.param.name; });

// ---- One child, puzzle after puzzle

class FirstLevelTest : public HintTest, public testing::WithParamInterface<LevelChoice> {};

TEST_P(FirstLevelTest, TheHandAloneLeadsThroughEveryPuzzleOfIt) {
    player.GoToHub();
    SetHintsDue(true);
    pupil.EnterLevel(GetParam());
    const int hearts = SaveManager::Instance()->PlayerHearts();
    // The saved text "false" marks the end of the level. Unchanged hearts then show that following
    // the hand has cost the child none.
    child.ImitateUntil([] { return SaveManager::Instance()->FetchData("TutorialLevelEnd") == "false"; }, 100);
    EXPECT_EQ(SaveManager::Instance()->PlayerHearts(), hearts);
}

// The tutorial song has every kind; the first level of the first pack a scale and then a melody.
INSTANTIATE_TEST_SUITE_P(Songs, FirstLevelTest, testing::Values(LevelChoice{.pack = 1}, LevelChoice{.isOnPillars = false}),
                         [](const auto& info) { return Join("Pack", info.param.pack); });

// With these seeds blocks come to lie in each other's way, under a button or over the snake's head.
using SeedAndLevel = std::pair<int, LevelChoice>;
class CrowdedLevelTest : public HintTest, public testing::WithParamInterface<SeedAndLevel> {};

TEST_P(CrowdedLevelTest, TheHandLeadsThroughIt) {
    // The seed has to be set before the engine starts, or the blocks would not lie as the case
    // needs them.
    player.settings.seed = GetParam().first;
    player.SetScreen(1200, 540);
    player.StartEngine();
    FollowHand(pupil, GetParam().second);
}

INSTANTIATE_TEST_SUITE_P(Seeds, CrowdedLevelTest,
                         testing::Values(SeedAndLevel{14, {11, 1}}, SeedAndLevel{33, {11, 5, ESongMode::Extreme}},
                                         SeedAndLevel{37, {9, 3}}, SeedAndLevel{47, {11, 5, ESongMode::Extreme}},
                                         SeedAndLevel{68, {7, 5}}),
                         [](const auto& info) { return std::to_string(info.param.first); });

// A scrolling melody shows no hint but doesn't use it up either: after it is solved, the first
// puzzle tutorial is still marked as due.
TEST_F(HintTest, AMelodyThatScrollsLeavesTheHandToTheNextOne) {
    player.GoToHub();
    SetHintsDue(true);
    pupil.StartLevel({.pack = 9, .firstPuzzle = 2, .isOnPillars = false});
    ASSERT_TRUE(Pupil::Puzzle().IsScrollingPuzzle());
    ExpectNothingLeft();
    pupil.SolvePuzzle();
    EXPECT_TRUE(SaveManager::Instance()->IsFirstPuzzleTutorial());
}

// Undoes an answer in two ways. In the river, a block is taken out of the water again and the hand
// has to deal with it before the bird flies, or a mistake would be counted. In the chord, the
// blocks are taken out during the solo tap and the hand has to stay away.
TEST_F(HintTest, TheHandSendsNoBirdOverAnAnswerThatWasUndone) {
    Enter(ELevelType::RiverBasic);
    child.ImitateUntil([] { return PuzzleAnalytics::Instance()->tutorialSteps.isNoteDrag; });
    pupil.Wait(1);
    NoteObject& block = *WaterPhysics::Instance()->SubmergedObjects().front()->Get<NoteObject>();
    pupil.Grab(block);
    // Drops the block to the left of the bird and above it: with the bird at 5, 1 it lands at 3,
    // 3.
    pupil.Carry(block, BirdieController::Instance()->MyPosition().XY() + Vector2{-2, 2});
    pupil.LetGo();
    child.ImitateUntil(IsSolved);
    EXPECT_EQ(GameController::Instance()->currentMistakes, 0);

    Enter(ELevelType::Chord);
    GetIntoTheMiddleOf(SoloTap);
    for (NoteObject* each : Pupil::LooseBlocks()) {
        if (each->SnappedTo()) pupil.TakeOut(*each);
    }
    pupil.Wait(1);
    EXPECT_FALSE(player.WaitUntil([] { return !Imitator::SeenHands().empty(); }, 4));
}

TEST_F(HintTest, TheHandGoesOnThoughTheLastBlockSinksIntoPlaceBehindTheBird) {
    Enter(ELevelType::RiverBasic);
    child.ImitateUntil([] { return PuzzleAnalytics::Instance()->tutorialSteps.isNoteDrag; });
    pupil.Wait(1);
    // Takes the loose block that lies farthest to the right, the last one the bird comes to.
    NoteObject& last = *std::ranges::max(Pupil::LooseBlocks(), {}, [](NoteObject* block) { return block->Owner().Position().x; });
    pupil.Grab(last);
    pupil.Carry(last, last.Owner().Position().XY() + Vector2{0, 3});
    pupil.LetGo();
    pupil.SendBird();
    // The bird is sent while the lifted block is still on its way down, so this answer must be
    // judged wrong. The hand then has to lead on from there to the solution.
    ASSERT_FALSE(pupil.WaitForVerdict());
    child.ImitateUntil(IsSolved);
}

TEST_F(HintTest, TheHandTurnsBackFromTheBirdWhenTheRiverThrowsABlockOut) {
    Enter(ELevelType::RiverBasic);
    child.ImitateUntil([] { return PuzzleAnalytics::Instance()->tutorialSteps.isNoteDrag; });
    ASSERT_TRUE(player.WaitUntil([] { return !Imitator::SeenHands().empty(); }));
    // Moves the block directly, without a grab, as the river would. The wait before makes sure
    // that the hand has already turned to its next hint.
    WaterPhysics::Instance()->SubmergedObjects().front()->SetPositionXY(BirdieController::Instance()->MyPosition().XY() +
                                                                        Vector2{-2, 2});
    child.ImitateUntil(IsSolved);
    EXPECT_EQ(GameController::Instance()->currentMistakes, 0);
}

// ---- Interruptions

TEST_P(FirstPuzzleTest, APauseInEachHintHidesTheHandAndTakesNothingFromIt) {
    Enter();
    for (const EPuzzleTutorialType type : GetParam().hands) {
        SCOPED_TRACE(Enum::Name(type));
        GetIntoTheMiddleOf(type);
        ASSERT_TRUE(player.Tap("Pause Button"));
        player.Wait(1);
        ASSERT_TRUE(IsAnyOpen<PuzzlePauseMenuController>());
        EXPECT_TRUE(Imitator::SeenHands().empty());
        // The same button closes the menu that it has opened.
        ASSERT_TRUE(player.Tap("Pause Button"));

        player.Wait(0.6f);
        const bool isForced = Hints().IsForcing();
        // Dictation and Interval are the hints that force: while they run, a bubble speaks and
        // neither of the two buttons below can be touched. With the others, at least one of them
        // can.
        EXPECT_EQ(isForced, type == Dictation || type == Interval);
        EXPECT_TRUE(IsSpeaking() || !isForced);
        EXPECT_EQ(player.CanTouch("Zoom In Button") || player.CanTouch("Keyboard Button"), !isForced);
        player.Pause();
        player.Resume();
        player.Wait(0.6f);
        // Coming back from the background may have opened the pause menu. It has to be closed
        // before the next hint can come, and it must not be there at all during a forced hint.
        if (!IsAnyOpen<PuzzlePauseMenuController>()) continue;
        EXPECT_FALSE(isForced) << "the dimmer has stopped the game already";
        ASSERT_TRUE(player.Tap("Pause Button"));
    }
    child.ImitateUntil(IsSolved);
}

TEST_P(FirstPuzzleTest, LeavingInEachHintLocksNothingAndAllComeAgain) {
    Enter();
    for (const EPuzzleTutorialType type : GetParam().hands) {
        SCOPED_TRACE(Enum::Name(type));
        GetIntoTheMiddleOf(type);
        ASSERT_NO_FATAL_FAILURE(LeaveToTheMap());
        // Goes back into the same level, where the hand has to lead through the earlier hints
        // again to reach the next kind in the list.
        pupil.EnterLevel(puzzle);
    }
    child.ImitateUntil(IsSolved);
    EXPECT_EQ(GameController::Instance()->currentMistakes, 0);
}

TEST_P(FirstPuzzleTest, AKillInEachHintLosesNoneOfThem) {
    Enter();
    for (const EPuzzleTutorialType type : GetParam().hands) {
        SCOPED_TRACE(Enum::Name(type));
        GetIntoTheMiddleOf(type);
        // For the last kind in the row, the hints before it have to come up once more after each
        // of the earlier stops.
        KillAndComeBack();
    }
    child.ImitateUntil(IsSolved);
}

TEST_F(HintTest, TheHandMakesWayForAFingerClearsAWrongBlockAndFetchesALostView) {
    Enter(ELevelType::Stairs);
    child.ImitateUntil([] { return Hints().CurrentTutorialType() == SolveMelody; });
    child.WaitForPress();
    SnapController& slot = *Pupil::Puzzle().SongSnapControllers().at(0);
    const std::vector<NoteObject*> blocks = Pupil::LooseBlocks();
    NoteObject& wrong =
        **std::ranges::find_if(blocks, [&](NoteObject* block) { return block->noteGroup.notes != slot.CorrectNotes(); });
    pupil.Grab(wrong);
    // While the finger holds a block, the hand has to go within a moment and stay away for as long
    // as the block is held.
    EXPECT_TRUE(player.WaitUntil([] { return Imitator::SeenHands().empty(); }, 1));
    EXPECT_FALSE(player.WaitUntil([] { return !Imitator::SeenHands().empty(); }, 3));
    pupil.LetGo();
    pupil.PutInto(wrong, slot);

    // Zooms in and then swipes along the edge, so that the blocks may lie out of view. No bird has
    // flown with the wrong block in place, so the count of mistakes must still be 0.
    for (int taps = 0; taps < 6; ++taps) player.Tap("Zoom In Button"), player.Wait(0.4f);
    player.Swipe(Screen::Size() * Vector2{0.2f, 0.1f}, Screen::Size() * Vector2{0.8f, 0.1f});
    child.ImitateUntil(IsSolved);
    EXPECT_EQ(GameController::Instance()->currentMistakes, 0);
}

TEST_F(HintTest, ThePillarsBubbleComesAgainAfterAWrongAnswer) {
    Enter(ELevelType::Stairs, true);
    GetIntoTheMiddleOf(NotePillar);
    EXPECT_TRUE(IsSpeaking());
    const Vector2 grip = player.PixelOf(Imitator::SeenHands().at(0)->Owner());
    // Drags the pillar by a fifth of the screen's height, 108 pixels on a screen of 540, in 30
    // steps.
    player.Swipe(grip, grip - Vector2{0, Screen::Size().y / 5}, 30);
    player.Wait(1);
    EXPECT_FALSE(IsSpeaking());
    // Following the hint has silenced the bubble. The wrong answer has to bring back the hand
    // first and, after a longer wait, the bubble too.
    pupil.SendBird();
    ASSERT_FALSE(pupil.WaitForVerdict());
    child.WaitForPress();
    player.Wait(5);
    EXPECT_TRUE(IsSpeaking());
    child.ImitateUntil(IsSolved);
}

TEST_F(HintTest, ADragIsHeardFromPressToRelease) {
    Enter(ELevelType::Stairs);
    GetIntoTheMiddleOf(SolveMelody);
    const auto isPressed = [] { return std::ranges::any_of(Imitator::SeenHands(), &HintHand::IsPressed); };
    // Lets the hand that is already pressing go, so that the recording covers a whole drag from
    // its start.
    ASSERT_TRUE(player.WaitUntil([] { return Imitator::SeenHands().empty(); }));
    SoundRecorder recorder;
    PictureStrip strip(player, "hint_drag", 400);
    ASSERT_TRUE(player.WaitUntil([] { return !Imitator::SeenHands().empty(); }));
    // This result is thrown away. The next one then holds just the time between the hand's coming
    // and its press, which has to be silent.
    recorder.Take();
    ASSERT_TRUE(player.WaitUntil(isPressed));
    const Recording before = recorder.Take();
    for (int frame = 0; isPressed(); ++frame) {
        // One picture for every twelve frames of the drag, starting with frame 0.
        if (frame % 12 == 0) strip.Add();
        player.Frames();
    }
    const Recording drag = recorder.Take();
    player.Wait(0.3f);
    const Recording release = recorder.Take();
    EXPECT_EQ(before.Peak(), 0);
    for (const Recording& sound : {drag, release}) {
        // Allows a loudness from -31 to -21.
        EXPECT_NEAR(sound.Loudness(), -26, 5);  // below the tune, which is at -20
        EXPECT_LT(sound.Peak(), 0.7f);
    }
}

TEST_F(HintTest, TheBlocksThatTheHandTapsSound) {
    // The first entry spells out its type, and the braced ones after it are converted to that. The
    // last value is the number of notes that have to sound together.
    for (const auto& [kind, type, notes] : {std::tuple(ELevelType::Stairs, ScaleNoteTaps, 1u),
                                            {ELevelType::Interval, IntervalDoubleTap, 2u},
                                            {ELevelType::Chord, ChordTripleTap, 1u}}) {
        SCOPED_TRACE(Enum::Name(type));
        Enter(kind);
        GetIntoTheMiddleOf(type);
        // Takes all that was heard and looks at the latest entry. It must be less than 0.4 old, so
        // that it belongs to the press that is running now.
        const HeardTune heard = Pupil::HeardSince(0);
        ASSERT_FALSE(heard.empty());
        EXPECT_EQ(heard.back().notes.size(), notes);
        EXPECT_GT(heard.back().time, Audio::Time() - 0.4);
    }
}

TEST_F(HintTest, TheOneByOneHintTakesOverUntilItIsFollowedAndHandsBack) {
    // Switches the one by one mode on in the middle of the melody hint. Its hand has to replace
    // the other one, so exactly one is seen, and it has to force.
    const auto switchOn = [&] {
        GetIntoTheMiddleOf(SolveMelody);
        ASSERT_TRUE(player.Tap(ButtonOneByOneMode::Instance()->Owner()));
        player.Wait(0.2f);
        child.WaitForPress();
        ASSERT_THAT(Imitator::SeenHands(), testing::SizeIs(1));
        EXPECT_TRUE(Imitator::SeenHands().front()->Get<OneByOneTutorialController>() && Hints().IsForcing());
    };
    Enter(ELevelType::Melody);
    switchOn();
    // Leaving and a restart both come before the hint is followed, so each time it has to appear
    // again. The last check shows its flag cleared once it has been followed.
    LeaveToTheMap();
    pupil.EnterLevel(puzzle);
    switchOn();
    KillAndComeBack();
    switchOn();
    // The first tap opens the pause menu and the second closes it; the hint has to go on from
    // there.
    for (int taps = 0; taps < 2; ++taps) {
        ASSERT_TRUE(player.Tap("Pause Button"));
        player.Wait(0.6f);
    }
    child.ImitateUntil(IsSolved);
    EXPECT_FALSE(SaveManager::Instance()->IsFirstPuzzleTutorialOneByOne());
}

TEST_F(HintTest, TheHintsThatNoShippedGroupHasLeadThroughTheirPuzzleToo) {
    Enter(ELevelType::Interval);
    // Replaces the group of hints for the running puzzle, after Enter, because the manager is
    // there only once the level is.
    Hints().tutorialGroupInterval = {Dictation, FirstTime};  // no musician: that one passes at once
    child.ImitateUntil(IsSolved, 2);
    ExpectNothingLeft();
}

TEST_F(HintTest, AnInventoryHintGoesOnUntilItsOwnKindIsStopped) {
    Enter(ELevelType::Interval);
    // With its own group empty, the puzzle brings no hint that could be mistaken for the one made
    // here.
    Hints().tutorialGroupInterval = {};
    pupil.Await("the puzzle", [] { return PuzzleBaseController::Instance() && Pupil::Puzzle().IsPuzzleStarted(); });
    player.WriteContent(
        "templates/test_hint.json",
        R"({ "template": "tutorials/world_hand", "InventoryDragTutorialController": { "tutorialType": "NoteDragInventory" } })");
    // The hint is a child of the puzzle's object and gets a block and a slot of that puzzle, which
    // is why the puzzle must have started. Init comes before the manager boots its tutorials.
    const auto hint = Instantiate("test_hint", {.parent = &Pupil::Puzzle().Owner()})->Get<PuzzleTutorialController>();
    hint->Init({.block = Pupil::Puzzle().NoteObjects().at(0), .slot = &Pupil::Puzzle().SongSnapControllers().at(0)->Owner()});
    Hints().BootUpPuzzleTutorials();
    child.WaitForPress();
    // Stopping another kind must leave this hint running, so the hand has to press once more.
    // Stopping its own kind then ends it and clears the screen.
    Hints().StopTutorial(SoloTap);
    child.WaitForPress();
    Hints().StopTutorial(NoteDragInventory);
    ExpectNothingLeft();
}
}  // namespace
