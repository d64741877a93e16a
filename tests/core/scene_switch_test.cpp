/*
 * Leads the player from screen to screen through the entries of GUIController and checks where
 * each switch ends, even when entries overlap or something throws on the way. The fixture starts
 * in the hub and notes in started which scenes begin to load, so a test can tell a request that
 * was replaced from one that ran and was then left. WaitForScreen() gives the screen on which the
 * player ends, and CanTouch() shows that no cover or blocker stays behind. The failure tests also
 * collect the logged faults with TakeFaults().
 */
#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/image.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_arrival.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/music_manager.h"
#include "game/flow/settings_pop_up.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/popups/blockers.h"
#include "tests/driver/game_test.h"

using namespace testing;
using enum ESceneType;

// Fails on demand in two ways: while it is created, if its owner is called "Stage", and in a
// routine that a test starts. The COMPONENT line below lets scene content name it, which is how
// the broken concert gets it.
struct ClumsyPart : Component {
    Routine Fail() {
        // Waiting a frame first puts the throw into the resumed routine and not into the call that
        // started it.
        co_await Frame();
        throw std::runtime_error("it fails");
    }

protected:
    void OnCreate() override {
        if (Owner().Name() == "Stage") throw std::runtime_error("no stage");
    }
};
COMPONENT(ClumsyPart, Component)

namespace {
class SceneSwitchTest : public GameTest {
protected:
    void SetUp() override {
        player.GoToHub();
        // Added after GoToHub(), so started does not contain the way to the hub. The handler also
        // checks at each start that the cover is fully closed, so the player does not see a scene
        // being exchanged.
        SceneLauncher::OnStartLoading().Add(this, [this](ESceneType scene) {
            started.push_back(scene);
            EXPECT_TRUE(SceneFader::Instance()->IsFadedOut() && SceneFader::Instance()->IsFinishedFading());
        });
    }

    static GUIController& Entries() { return *GUIController::Instance(); }

    std::vector<ESceneType> started;
};

Routine Fail() {
    throw std::runtime_error("no concert");
    // Not reached, but it makes the function a coroutine. Without it the throw would leave the
    // call itself instead of belonging to a routine.
    co_return;
}

// Maps and the other screens name their way back differently, so this must be asked while the
// screen to be left is the current one.
const char* WayOut() { return SceneLauncher::IsMap() ? "Home Button" : "Exit Button"; }
}  // namespace

TEST_F(SceneSwitchTest, EveryEntryLeadsToItsScreenAndAButtonThereLeadsBack) {
    // The order of the rows matters: BackToPrevious is expected to open the Sequencer because the
    // row before it went there. Each row begins in the hub, to which the row before has returned.
    const std::pair<void (*)(), ESceneType> entries[] = {
        {[] { Entries().WelcomeScreen(); }, WelcomeScreen},
        {[] { Entries().MapScreen(EWorldType::Natural); }, MapUniversal},
        {[] { Entries().MapScreen(EWorldType::Pop); }, MapPop},
        {[] { Entries().MapScreen(EWorldType::Classic); }, MapClassical},
        {[] { Entries().MapScreen(EWorldType::Rock); }, MapRock},
        {[] { Game().currentWorldType = EWorldType::Electronic, Entries().ReturnToMap(); }, MapElectronic},
        {[] { Entries().Performance(2); }, Concert},
        {[] { Entries().CustomSongPackPerformance(2); }, Concert},
        {[] { Entries().MySongPerformance("mine"); }, Concert},
        {[] { Entries().PracticeModePerformance(); }, Concert},
        {[] { Entries().Sequencer(); }, Sequencer},
        {[] { Entries().BackToPrevious(); }, Sequencer},
        {[] { Entries().YoutubePlayer(); }, YoutubePlayer},
        {[] { Entries().FadeToNextScene(EmptyScene); }, EmptyScene},
    };
    // The number of loaded scenes must be the same after each entry; a higher one would mean that
    // the screen left behind was not unloaded.
    const size_t sceneCount = Scene::All().size();
    for (const auto& [enter, scene] : entries) {
        SCOPED_TRACE(Enum::Name(scene));
        enter();
        ASSERT_EQ(player.WaitForScreen(), scene);
        EXPECT_EQ(Scene::All().size(), sceneCount);
        // The welcome screen needs its button twice. The first tap is here, and two frames later
        // the line below taps it again to leave.
        if (scene == WelcomeScreen) player.Tap("Next Button"), player.Frames(2);
        EXPECT_TRUE(player.Tap(scene == WelcomeScreen ? "Next Button" : WayOut()));
        ASSERT_EQ(player.WaitForScreen(), Hub);
    }
}

TEST_F(SceneSwitchTest, OfTwoEntriesInOneFrameTheSecondWins) {
    Entries().Sequencer();
    Entries().Concert();
    EXPECT_EQ(player.WaitForScreen(), Concert);
    // The first entry is dropped before it loads anything, so Concert is the only scene that
    // starts.
    EXPECT_THAT(started, ElementsAre(Concert));
}

// A song pack waits for the cover in a routine of its own, beside the plain entries.
TEST_F(SceneSwitchTest, OfASongPackAndAnotherEntryTheLaterWins) {
    Game().currentSongPackID = 1;
    Entries().SongPackSelected();
    Entries().Sequencer();
    EXPECT_EQ(player.WaitForScreen(), Sequencer);
    Entries().Concert();
    // Ten frames let the switch to the concert begin, but not yet its loading. The pack still
    // replaces it, so Concert is missing from started.
    player.Frames(10);
    Entries().SongPackSelected();
    EXPECT_EQ(player.WaitForScreen(), MapUniversal);
    EXPECT_THAT(started, ElementsAre(Sequencer, MapUniversal));
}

TEST_F(SceneSwitchTest, AnEntryAtAnyMomentOfASwitchEndsOnItsScreenAndOpenToTouches) {
    Game().currentSongPackID = 1;
    // The frame counts lie close together from 33 to 40, with some earlier and later moments
    // around them. Odd counts enter through the song pack and its own routine, even ones through a
    // plain entry, so both kinds meet an unfinished switch.
    for (const int frames : {1, 33, 34, 35, 36, 37, 38, 39, 40, 42, 50}) {
        SCOPED_TRACE(frames);
        // The blocker is left up on purpose: the switch has to clear it, or CanTouch() fails at
        // the end.
        BlockerMaskFront::Instance()->Show();
        Entries().FadeToNextScene(EmptyScene);
        player.Frames(frames);
        player.Pause(), player.Resume();
        frames % 2 ? Entries().SongPackSelected() : Entries().Sequencer();
        ASSERT_EQ(player.WaitForScreen(), frames % 2 ? MapUniversal : Sequencer);
        EXPECT_TRUE(player.CanTouch(WayOut()));
    }
}

TEST_F(SceneSwitchTest, AnEntryDuringASwitchWaitsForItsEnd) {
    Entries().MapScreen(EWorldType::Pop);
    // From here on the load has begun and can't be replaced any more. MapPop is therefore started
    // and finished first, unlike the dropped entry of the tests above, and is gone once the
    // Sequencer is there.
    ASSERT_TRUE(player.WaitUntil(SceneLauncher::IsSceneLoading));
    Entries().Sequencer();
    EXPECT_EQ(player.WaitForScreen(), Sequencer);
    EXPECT_THAT(started, ElementsAre(MapPop, Sequencer));
    EXPECT_FALSE(Scene::Named("MapPop"));
}

TEST_F(SceneSwitchTest, AScreenWithoutARowLeavesThePlayerInTheOldOneUncovered) {
    player.GoTo(MapPop);
    Entries().FadeToNextScene(SimonSays);
    EXPECT_EQ(player.WaitForScreen(), MapPop);
    EXPECT_TRUE(player.HasLogged("no scene for SimonSays"));
    // The one start belongs to GoTo(); the entry without a row must not begin a load.
    EXPECT_THAT(started, ElementsAre(MapPop));
    EXPECT_TRUE(player.CanTouch("Home Button"));
    // The music gets two seconds to come back, as the failed switch must not leave the map silent
    // either.
    player.Wait(2);
    EXPECT_TRUE(MusicManager::Instance()->IsMusicPlaying());
}

TEST_F(SceneSwitchTest, ASwitchThatFailsLeadsToTheHub) {
    // Each case begins from MapPop and not from the hub, so that arriving in the hub proves that
    // the failure led there.
    const auto enterConcert = [&](std::string_view fault) {
        SCOPED_TRACE(fault);
        player.GoTo(MapPop);
        Entries().Concert();
        EXPECT_EQ(player.WaitForScreen(), Hub);
        EXPECT_TRUE(player.CanTouch("Settings Button"));
        player.TakeFaults();  // the same is logged only once
    };
    {
        // The row stands in a block of its own so that it is gone before the cases with broken
        // content, which have to fail by themselves.
        const SceneArrivalRow failing({.scene = Concert, .prepare = Fail});
        enterConcert("its preparation throws");
    }
    // Three stages of failure: text that breaks off and can't be parsed, a valid scene with
    // nothing in it, and a scene whose part throws while it is created.
    for (const char* content :
         {R"({"children": [)", R"({"children": []})", R"({"children": [{"name": "Stage", "ClumsyPart": {}}]})"}) {
        player.WriteContent("scenes/concert.json", content);
        enterConcert(content);
    }
}

TEST_F(SceneSwitchTest, WhatAFaultHasLeftLockedLeadsToTheHubInTheEnd) {
    // Gives back the sheet so that a case can add a Button to it. That button has no handler, so
    // it takes the taps and does nothing.
    const auto coverAll = [] {
        Object& sheet = Object::Create("Sheet");
        sheet.AddComponent<Canvas>().order = 999;
        sheet.AddComponent<Image>();
        return &sheet;
    };
    const std::pair<const char*, std::function<void()>> locks[] = {
        {"a blocker", [] { BlockerMaskFront::Instance()->Show(); }},
        {"a sheet", coverAll},
        {"a sheet that answers no tap", [&] { coverAll()->AddComponent<Button>(); }},
    };
    for (const auto& [lock, raise] : locks) {
        SCOPED_TRACE(lock);
        player.GoTo(Sequencer);
        Event<> tap;
        // The lock is raised before the throw, as in a handler that fails before it can unlock
        // again.
        tap.Add(this, [&, &lock = lock, &raise = raise] { raise(), throw std::runtime_error(lock); });
        tap.Raise();
        // Three taps with a second after each change nothing yet: the player is still in the
        // Sequencer. The way to the hub opens within the four seconds after that.
        for (int taps = 0; taps < 3; ++taps) player.TapAt({300, 300}), player.Wait(1);
        EXPECT_TRUE(SceneLauncher::IsSequencer());
        player.Wait(4);
        EXPECT_EQ(player.WaitForScreen(), Hub);
        EXPECT_TRUE(player.CanTouch("Settings Button"));
        // Exactly the fault thrown above; the rescue itself must not add another.
        EXPECT_THAT(player.TakeFaults(), SizeIs(1));
    }
}

TEST_F(SceneSwitchTest, AFaultThatLeavesNothingButTheWorldLeadsToTheHub) {
    player.GoTo(MapPop);
    Event<> tap;
    tap.Add(this, [] {
        for (const Canvas* canvas : Object::FindAll<Canvas>()) {
            // Only canvases of the main scene are switched off. Those in other scenes stay, so
            // what is missing is the page itself, and no cover blocks the touches.
            if (canvas->Owner().OwnScene() == Scene::Main()) canvas->Owner().SetActive(false);
        }
        throw std::runtime_error("half a page");
    });
    tap.Raise();
    player.Wait(8);
    EXPECT_EQ(player.WaitForScreen(), Hub);
    EXPECT_THAT(player.TakeFaults(), SizeIs(1));
}

TEST_F(SceneSwitchTest, APopUpInWhichARoutineFailsCloses) {
    player.Tap("Settings Button"), player.Wait(2);
    auto& popUp = *SettingsPopUp::Instance();
    ASSERT_TRUE(popUp.IsOpen());
    // The part sits on the pop-up's own object, which ties its failing routine to this pop-up. The
    // pop-up then has to close and give the input back.
    popUp.Owner().AddComponent<ClumsyPart>().Fail();
    player.Wait(2);
    EXPECT_FALSE(popUp.IsShowing());
    EXPECT_TRUE(Entries().IsEnabledInputController());
    EXPECT_TRUE(player.CanTouch("Settings Button"));
    EXPECT_THAT(player.TakeFaults(), SizeIs(1));
}

TEST_F(SceneSwitchTest, TheCoverTakesItsTimeAndAllTouchesAlsoInAPausedGame) {
    player.GoTo(Sequencer);
    // With the game's time stopped, the cover has to run on real time. After 0.5 seconds it
    // already takes the touches while the old screen is still there, and after 0.65 the hub is
    // loaded.
    Time::Pause();
    Entries().Hub();
    player.Wait(0.5f);
    EXPECT_FALSE(player.CanTouch("Exit Button"));
    EXPECT_TRUE(SceneLauncher::IsSequencer());
    player.Wait(0.15f);
    EXPECT_TRUE(SceneLauncher::IsHub());
    player.WaitForScreen();
    EXPECT_FALSE(Time::IsPaused());
}

TEST_F(SceneSwitchTest, ASongPackOpensWithItsConcertUntilThatWasSeenAndThenWithItsMap) {
    Game().currentSongPackID = 2;
    Entries().SongPackSelected(ESongDifficulty::Medium);
    EXPECT_EQ(player.WaitForScreen(), Concert);
    EXPECT_EQ(Game().performanceMode, EPerformanceMode::Intro);

    // Saving false for this pack, difficulty and mode is what marks the intro as seen, so the same
    // call then opens the map.
    SaveManager::Instance()->SaveSongPackPerformanceIntro(2, ESongDifficulty::Medium, ESongMode::Default, false);
    Entries().SongPackSelected(ESongDifficulty::Medium);
    EXPECT_TRUE(IsMapScene(player.WaitForScreen()));
    EXPECT_EQ(Game().mapSongDifficulty, ESongDifficulty::Medium);
    EXPECT_EQ(SaveManager::Instance()->GetLatestAccessedWorld(), Game().currentWorldType);
}

TEST_F(SceneSwitchTest, EveryIdHasASharedCanvasThatIsHiddenUntilItIsShown) {
    CommonAssetsManager& canvases = *CommonAssetsManager::Instance();
    for (const ECommonAsset id : Enum::Values<ECommonAsset>()) {
        EXPECT_FALSE(canvases.IsCanvasEnabled(id)) << Enum::Name(id);
        canvases.EnableCanvas(id, true);
        // Invalid has no canvas, so enabling it must do nothing and it stays disabled. Each canvas
        // is hidden again before the next id is tried.
        EXPECT_EQ(canvases.IsCanvasEnabled(id), id != ECommonAsset::Invalid) << Enum::Name(id);
        canvases.EnableCanvas(id, false);
    }
    for (const CommonAsset* asset : Object::FindAll<CommonAsset>()) EXPECT_TRUE(asset->isAlwaysActive) << asset->Owner().Name();
}
