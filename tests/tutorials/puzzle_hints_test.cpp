#include "engine/device/screen.h"
#include "engine/interface/dimmer.h"
#include "game/analytics/puzzle_analytics.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/types/melody/button_one_by_one_mode.h"
#include "game/tutorials/puzzle/creature_tap_hints.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"
#include "tests/driver/hint_flags.h"
#include "tests/driver/imitator.h"
#include "tests/driver/puzzle_test.h"
#include "tests/driver/screen_check.h"

namespace {
using enum EPuzzleTutorialType;
using Kinds = std::vector<EPuzzleTutorialType>;

struct FirstPuzzle {
    std::string name;
    ELevelType kind;
    bool isOnPillars;
    Kinds hands;  // that press, in their order
};

const FirstPuzzle FirstPuzzles[] = {
    {"Scale", ELevelType::Stairs, false, {Dictation, ScaleNoteTaps, SolveMelody}},
    {"ScaleOnPillars", ELevelType::Stairs, true, {Dictation, NotePillar}},
    {"Melody", ELevelType::Melody, false, {Dictation, SolveMelody}},
    {"MelodyOnPillars", ELevelType::Melody, true, {Dictation, NotePillar}},
    {"Beat", ELevelType::RiverBasic, false, {Dictation, NoteDragWater, SoloTap}},
    {"Rhythm", ELevelType::RiverMelody, false, {Dictation, NoteDragWater, SoloTap}},
    {"Interval", ELevelType::Interval, false, {Interval, IntervalDoubleTap, NoteDragSnap, SolveMelody}},
    {"Chord", ELevelType::Chord, false, {Dictation, SolveMelody, ChordSpring, ChordTripleTap, SoloTap}},
    {"Phrases", ELevelType::Compose, false, {Dictation, SolveMelody}},
};

PuzzleTutorialManager& Hints() { return *PuzzleTutorialManager::Instance(); }
bool IsSolved() { return PuzzleBaseController::Instance() && Pupil::Puzzle().IsPuzzleSolved(); }

class HintTest : public PuzzleTest {
protected:
    void Enter(ELevelType kind, bool isOnPillars = false) {
        player.GoToHub();
        SetHintsDue(true);
        pupil.EnterLevel(pupil.FindPuzzle(kind, isOnPillars));
    }

    void ExpectNothingLeft() {
        EXPECT_TRUE(player.WaitUntil([] { return !Hints().IsActiveTutorials(); }, 5));
        EXPECT_FALSE(Hints().dimmer->IsOn());
        EXPECT_TRUE(Imitator::SeenHands().empty());
    }

    Imitator child{player};
};

class FirstPuzzleTest : public HintTest, public testing::WithParamInterface<FirstPuzzle> {
protected:
    void Enter() { HintTest::Enter(GetParam().kind, GetParam().isOnPillars); }
};

using ShapeAndPuzzle = std::tuple<std::pair<int, int>, FirstPuzzle>;
class ImitationTest : public HintTest, public testing::WithParamInterface<ShapeAndPuzzle> {};

TEST_P(ImitationTest, TheHandAloneLeadsThroughTheFirstPuzzleWithoutAMistake) {
    const auto [width, height] = std::get<0>(GetParam());
    const FirstPuzzle& puzzle = std::get<1>(GetParam());
    player.SetScreen(width, height);
    Enter(puzzle.kind, puzzle.isOnPillars);
    Kinds seen;
    child.onPress = [&, isPainted = width == 720] {
        const EPuzzleTutorialType type = Hints().CurrentTutorialType();
        if (!seen.empty() && seen.back() == type) return;
        seen.push_back(type);
        if (isPainted) player.Picture(Join("hint_", puzzle.name, "_", Enum::Name(type)));
    };
    child.ImitateUntil(IsSolved);
    EXPECT_EQ(seen, puzzle.hands);
    EXPECT_EQ(GameController::Instance()->currentMistakes, 0);

    child.onPress = nullptr;
    const Ref<PuzzleBaseController> solved = &Pupil::Puzzle();
    child.ImitateUntil([&] { return !solved; }, 8);  // the missions, at a level's end
}

INSTANTIATE_TEST_SUITE_P(Kinds, ImitationTest, testing::Combine(testing::ValuesIn(ScreenShapes), testing::ValuesIn(FirstPuzzles)),
                         [](const auto& info) { return Join(std::get<1>(info.param).name, std::get<0>(info.param).first); });

TEST_P(FirstPuzzleTest, APupilWhoIgnoresTheHandIsNotHinderedAndNeverSeesItAgain) {
    Enter();
    pupil.SolvePuzzle();
    EXPECT_FALSE(Hints().IsActiveTutorials());
    EXPECT_FALSE(Hints().dimmer->IsOn());
    EXPECT_TRUE(Hints().GetPuzzleTutorials().empty());
    pupil.LeavePuzzle();
}

INSTANTIATE_TEST_SUITE_P(Kinds, FirstPuzzleTest, testing::ValuesIn(FirstPuzzles),
                         [](const auto& info) { return info.param.name; });

// ---- Interruptions

// Stops at the first press of each hand in turn.
TEST_P(FirstPuzzleTest, APauseInEachHintHidesTheHandAndTakesNothingFromIt) {
    Enter();
    for (const EPuzzleTutorialType type : GetParam().hands) {
        child.ImitateUntil([&] { return Hints().CurrentTutorialType() == type && !Imitator::SeenHands().empty(); });
        ASSERT_TRUE(player.Tap("Pause Button"));
        player.Wait(1);
        ASSERT_TRUE(IsAnyOpen<PuzzlePauseMenuController>()) << Enum::Name(type);
        EXPECT_TRUE(Imitator::SeenHands().empty());
        ASSERT_TRUE(player.Tap("Pause Button"));
    }
    child.ImitateUntil(IsSolved);
}

TEST_F(HintTest, LeavingOrAKillUnderTheDimmerLocksNothingAndTheHintComesAgain) {
    Enter(ELevelType::Interval);
    child.WaitForPress();
    EXPECT_FALSE(player.CanTouch("Zoom In Button"));
    player.Pause(), player.Resume();
    EXPECT_FALSE(IsAnyOpen<PuzzlePauseMenuController>());
    ASSERT_TRUE(player.Tap("Pause Button"));
    player.Wait(0.6f);
    ASSERT_TRUE(player.Tap("Map Button"));
    ASSERT_TRUE(player.WaitUntil(SceneLauncher::IsMap));
    player.WaitForScreen();
    EXPECT_TRUE(player.CanTouch("Home Button"));

    for (const bool isKilled : {true, false}) {
        pupil.EnterLevel(pupil.FindPuzzle(ELevelType::Interval));
        child.WaitForPress();
        EXPECT_TRUE(Hints().IsForcing());
        if (!isKilled) break;
        player.StopEngine();
        player.StartGame();
    }
    child.ImitateUntil(IsSolved);
    EXPECT_TRUE(PuzzleAnalytics::Instance()->tutorialSteps.isIntervalDoubleTap &&
                PuzzleAnalytics::Instance()->tutorialSteps.isSoloTap);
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
    EXPECT_TRUE(player.WaitUntil([] { return Imitator::SeenHands().empty(); }, 1));
    EXPECT_FALSE(player.WaitUntil([] { return !Imitator::SeenHands().empty(); }, 3));
    pupil.LetGo();
    pupil.PutInto(wrong, slot);

    for (int taps = 0; taps < 6; ++taps) player.Tap("Zoom In Button"), player.Wait(0.4f);
    player.Swipe(Screen::Size() * Vector2{0.2f, 0.1f}, Screen::Size() * Vector2{0.8f, 0.1f});
    child.ImitateUntil(IsSolved);
    EXPECT_EQ(GameController::Instance()->currentMistakes, 0);
}

TEST_F(HintTest, AtTheFirstLevelsEndTheHandLeadsPastMissionsAndResult) {
    Enter(ELevelType::Interval);
    child.ImitateUntil([] { return SaveManager::Instance()->FetchData("TutorialLevelEnd") == "false"; });
    EXPECT_TRUE(SceneLauncher::IsMap());
}

TEST_F(HintTest, TheOneByOneHintTakesOverOnceAndHandsBack) {
    Enter(ELevelType::Melody);
    child.ImitateUntil([] { return Hints().CurrentTutorialType() == SolveMelody && !Imitator::SeenHands().empty(); });
    ASSERT_TRUE(player.Tap(ButtonOneByOneMode::Instance()->Owner()));
    player.Wait(0.2f);
    child.WaitForPress();
    ASSERT_THAT(Imitator::SeenHands(), testing::SizeIs(1));
    EXPECT_TRUE(Imitator::SeenHands().front()->Get<OneByOneTutorialController>() && Hints().IsForcing());
    child.ImitateUntil(IsSolved);
    EXPECT_FALSE(SaveManager::Instance()->IsFirstPuzzleTutorialOneByOne());
}

TEST_F(HintTest, TheHintsThatNoShippedGroupHasLeadThroughTheirPuzzleToo) {
    Enter(ELevelType::Interval);
    Hints().tutorialGroupInterval = {Dictation, FirstTime};  // no musician: that one passes at once
    child.ImitateUntil(IsSolved, 2);
    ExpectNothingLeft();
}

TEST_F(HintTest, AnInventoryHintGoesOnUntilItsOwnKindIsStopped) {
    Enter(ELevelType::Interval);
    Hints().tutorialGroupInterval = {};
    pupil.Await("the puzzle", [] { return PuzzleBaseController::Instance() && Pupil::Puzzle().IsPuzzleStarted(); });
    player.WriteContent(
        "templates/test_hint.json",
        R"({ "template": "tutorials/world_hand", "InventoryDragTutorialController": { "tutorialType": "NoteDragInventory" } })");
    const auto hint = Instantiate("test_hint", {.parent = &Pupil::Puzzle().Owner()})->Get<PuzzleTutorialController>();
    hint->Init({.block = Pupil::Puzzle().NoteObjects().at(0), .slot = &Pupil::Puzzle().SongSnapControllers().at(0)->Owner()});
    Hints().BootUpPuzzleTutorials();
    child.WaitForPress();
    Hints().StopTutorial(SoloTap);
    child.WaitForPress();
    Hints().StopTutorial(NoteDragInventory);
    ExpectNothingLeft();
}
}  // namespace
