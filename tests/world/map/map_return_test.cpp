/*
 * Checks the way from the end of a level back to a free map: the result card, the badge, diamonds
 * and gifts, the opening of drums and signposts, and the bird's walk. The tests bring the pupil to
 * the end of a level, let it finish and then tap through the steps one by one, or disturb them
 * with a kill, a retry, missing objects or a payment made elsewhere. Rewards are in the save
 * before the map shows them, so the checks compare the purse in the save with the counters on the
 * screen. However the way goes, the map must end up free and a reward must count once.
 */
#include <filesystem>

#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/economy/currency_reward.h"
#include "game/economy/hats/hat_pop_ups.h"
#include "game/economy/instruments/gift_instrument_pop_up.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/owed_rewards.h"
#include "game/puzzle/cards/level_complete_compact_pop_up.h"
#include "game/puzzle/cards/map_song_complete_pop_up.h"
#include "game/world/map/level_button.h"
#include "game/world/map/map_character_solo.h"
#include "game/world/map/map_return_manager.h"
#include "game/world/map/map_sign_post.h"
#include "tests/driver/map_test.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
// LastLevel has to be the number of levels in Pack, as the badge, the song's diamonds and the walk
// to the composer belong to a pack's last level.
constexpr int Pack = 2, LastLevel = 6;

class MapReturnTest : public MapTest {
protected:
    // Player level, experience, coins, diamonds: the order matters, since a test below picks out
    // single entries by index.
    static std::vector<int> Purse() {
        return {Save().PlayerLevel(), Save().PlayerExp(), Save().PlayerCoins(), Save().PlayerDiamonds()};
    }
    static int SongDiamonds() { return Tuner::Instance()->rewardSongCompleteGems; }
    static int Medal() {
        return SongDataManager::Instance()->GetSongMedalStars(Pack, Game().mapSongDifficulty, ESongMode::Default);
    }
    int SongsCompleted() const {
        return std::ranges::count_if(analytics.events,
                                     [](const std::string& event) { return event.starts_with("SongCompleted"); });
    }

    // Returns with the way back under way and the result not yet dismissed; the caller goes on
    // with TapOnward, SeeResults or a retry.
    void Win(int level) {
        StartEndOf(Pack, level);
        pupil.PlayLevel();
    }
};
}  // namespace

TEST_F(MapReturnTest, TheNextLevelAndTheConcertOpenOnlyAfterTheResult) {
    player.SetScreen(960, 540);
    Win(3);
    PictureStrip strip(player, "map_next_level");
    pupil.afterFrame = strip.Every(0.4f, 15);
    pupil.Wait(2);
    const LevelButton& next = *Drum(4).Get<LevelButton>();
    // While the result is up, the map still has to look as it did before the win.
    EXPECT_TRUE(next.padlock->IsActive() && !Map().signpostConcert->IsUnlocked() && LevelUnderBird() == 3);
    EXPECT_TRUE(LevelCompleteCompactPopUp::Instance()->parentLevelUpReward->IsActive());
    TapOnward();
    pupil.Wait(0.2f);
    // One tap on, the concert is open, but the bird has not moved and the home button is still
    // held back. The fourth drum and the walk come last.
    EXPECT_TRUE(Map().signpostConcert->IsUnlocked() && LevelUnderBird() == 3 && !player.CanTouch("Home Button"));
    SeeResults();
    EXPECT_TRUE(!next.padlock->IsActive() && LevelUnderBird() == 4 && player.Find("Play Sign").IsActive());
}

TEST_F(MapReturnTest, TheLastLevelShowsResultBadgeDiamondsGiftsAndTheWalkInThatOrder) {
    player.SetScreen(960, 540);
    StartEndOf(Pack, LastLevel);
    GiftInstrumentPopUp& instrument = *GiftInstrumentPopUp::Instance();
    const GiftHatPopUp& hat = *GiftHatPopUp::Instance();
    // A deadline in the year 2999 keeps the crown on offer, so finishing song 2 earns the hat.
    AccessoryManager::Instance()->ReadTable(R"([{"ID": "Crown", "Song_ID": "2", "Song_Challenge_Deadline_Year": "2999",
        "Song_Challenge_Deadline_Month": "1", "Song_Challenge_Deadline_Day": "1"}])");
    pupil.SolvePuzzle();
    // Given before the way back begins, so the instrument has to wait for its turn behind the
    // result, the badge and the diamonds.
    instrument.GiveFreeInstrument("Drum_Djembe", true);
    pupil.PlayLevel();
    PictureStrip strip(player, "map_song_end");
    pupil.afterFrame = strip.Every(0.8f, 12);
    const int diamonds = Save().PlayerDiamonds();
    TapOnward();
    ASSERT_TRUE(pupil.WaitUntil(IsAnyOpen<MapSongCompletePopUp>, 1));
    pupil.Wait(1);
    ReconnectionRow::Do(&Reconnection::load);  // news from another device tell nothing early
    // The save holds the song's diamonds already, but the counter must leave them out until they
    // have been shown. With 60 in the save and a reward of 10 it would read 50, even after the
    // reload above.
    EXPECT_EQ(TextOf("Map HUD/Diamond Counter/Value"), Join(diamonds - SongDiamonds()));
    TapOnward();
    ASSERT_TRUE(pupil.WaitUntil(IsAnyActive<CurrencyReward>, 1));
    ASSERT_TRUE(pupil.WaitUntil([&] { return instrument.IsOpen(); }, 5));
    // The hat is still to come, so the fade back to the map is not allowed yet. It is allowed once
    // the hat, the last gift, is open.
    EXPECT_TRUE(!hat.IsOpen() && !MapReturnManager::Instance()->IsFadeInAllowed());
    pupil.Wait(0.6f);
    ASSERT_TRUE(player.Tap("Take Button"));
    ASSERT_TRUE(pupil.WaitUntil([&] { return hat.IsOpen() && !hat.IsFading(); }, 5));
    EXPECT_TRUE(MapReturnManager::Instance()->IsFadeInAllowed() && !IsMapFree() && LevelUnderBird() == LastLevel);
    pupil.Wait(0.3f);
    player.Tap("Gift Hat Canvas/Pop-up/Window/Thanks Button");
    EXPECT_EQ(TextOf("Map HUD/Diamond Counter/Value"), Join(diamonds));
    SeeResults();
    const MapSignPost& composer = *Map().signpostComposer;
    EXPECT_TRUE(composer.parentSignOpen->IsActive());
    EXPECT_NEAR(Map().PlayerCharacter().Owner().Position().x, composer.Owner().Position().x + composer.characterOffset.x, 1e-3);

    // A gift on a replay brings the badge again, but neither diamonds nor the event.
    pupil.afterFrame = [] { EXPECT_FALSE(IsAnyActive<CurrencyReward>()); };
    EnterFromMap(LastLevel);
    // Taking the hat away makes it due again, which gives the replay a gift to hand over.
    Save().SetAccessoryHatPurchased(EPlayerAccessoryHat::Crown, false);
    pupil.PlayLevel();
    TapOnward();
    ASSERT_TRUE(pupil.WaitUntil(IsAnyOpen<MapSongCompletePopUp>, 1));
    TapOnward();
    EXPECT_TRUE(pupil.WaitUntil([&] { return hat.IsOpen(); }, 1));
    // The experience stays at 100 after two wins of the same level, and the completion is reported
    // once.
    EXPECT_TRUE(Save().PlayerDiamonds() == diamonds && Save().PlayerExp() == 100 && SongsCompleted() == 1);
}

TEST_F(MapReturnTest, StepsThatFailLeaveTheMapFree) {
    player.GoToHub();
    player.GoTo(ESceneType::MapPop);
    MapReturnManager& manager = *MapReturnManager::Instance();
    // Breaks two steps, the badge's pop-up and the home button. The rest of the way must still run
    // and give the input back, and each broken step leaves one fault, hence the two expected
    // below.
    MapSongCompletePopUp::Instance()->Owner().Destroy();
    manager.mapHomeButton = nullptr;
    Game().showSongCompletePopUp = true;
    manager.Activate();
    player.Wait(1);
    EXPECT_TRUE(GUIController::Instance()->IsEnabledInputController() && player.CanTouch("Home Button"));
    EXPECT_THAT(player.TakeFaults(), testing::SizeIs(2));
}

TEST_F(MapReturnTest, AKillAtAnyStepOfTheWayBackLosesNothingAndPaysNothingTwice) {
    // Thrown by the frame hook to break out of whichever call the pupil is in, much as a kill
    // would end the game on that frame.
    struct Killed {};
    // The first moment never comes, so that run gets through and fills whole, against which the
    // later ones are measured; it has to stay first. The conditions also run during the puzzle, so
    // those that need the map first ask whether its controller exists.
    const std::pair<int, std::function<bool()>> moments[] = {
        {LastLevel, [] { return false; }},
        {LastLevel, [] { return Save().GetLevelStars(LastLevel) > 0; }},
        {LastLevel, SceneLauncher::IsSceneLoading},
        {LastLevel, [] { return LinearPathMapLayoutController::Instance() && Map().PaidSongDiamonds() > 0; }},
        {LastLevel, IsAnyOpen<LevelCompleteCompactPopUp>},
        {LastLevel, IsAnyOpen<MapSongCompletePopUp>},
        {LastLevel, IsAnyActive<CurrencyReward>},
        {LastLevel, [] { return LinearPathMapLayoutController::Instance() && Map().PlayerCharacter().IsWalking(); }},
        {3, [] { return Save().GetLevelStars(3) > 0; }},
        {3, IsAnyOpen<LevelCompleteCompactPopUp>},
        {3, [] { return LinearPathMapLayoutController::Instance() && Map().PlayerCharacter().IsWalking(); }}};
    std::vector<int> whole;
    for (int index = 0; const auto& [level, isNow] : moments) {
        SCOPED_TRACE(index);
        player.StopEngine();
        // The engine is stopped first, then its data is wiped, so that each run starts as a new
        // player and no reward is carried over.
        std::filesystem::remove_all(player.settings.dataFolder);
        std::filesystem::create_directories(player.settings.dataFolder);
        StartEndOf(Pack, level);
        pupil.WaitUntilReady();
        bool wasKilled = false;
        try {
            pupil.afterFrame = [&isNow = isNow] {
                if (isNow()) throw Killed();
            };
            pupil.SolvePuzzle();
            pupil.LeavePuzzle();
            SeeResults();
            whole = Purse();
        } catch (Killed) {
            wasKilled = true;
        }
        // Run 0 must get through and each later one must be killed. Without this, a moment that no
        // longer occurs would pass unnoticed.
        ASSERT_EQ(wasKilled, index++ > 0);
        // Cleared before the restart, or the hook could throw again where nothing catches it.
        pupil.afterFrame = {};
        player.StopEngine();
        player.StartGame();
        OpenMap(Pack);
        if (level == LastLevel) {
            EXPECT_EQ(Purse(), whole);
            EXPECT_TRUE(Medal() == 3 && Map().signpostComposer->IsUnlocked());
        } else {
            // Level 3 pays the same as the last level except for the song's diamonds, so these are
            // taken off the purse of the complete run.
            EXPECT_THAT(Purse(), ElementsAre(whole[0], whole[1], whole[2], whole[3] - SongDiamonds()));
            EXPECT_TRUE(!Drum(4).Get<LevelButton>()->padlock->IsActive() && Map().signpostConcert->IsUnlocked());
            EXPECT_EQ(LevelUnderBird(), 4) << "the hand would lead into the level that was won";
        }
        EXPECT_TRUE(IsMapFree());
    }
}

TEST_F(MapReturnTest, WhatAnotherDeviceHasPaidWhileTheBirdWaitsIsNotPaidAgain) {
    StartEndOf(Pack, LastLevel);
    pupil.SolvePuzzle();
    OwedRewards::PayAll();  // as that device does when it starts
    // Taken after the payment, so whatever the way back adds on top would show as a difference.
    const std::vector<int> purse = Purse();
    pupil.LeavePuzzle();
    SeeResults();
    EXPECT_EQ(Purse(), purse);
}

TEST_F(MapReturnTest, ARetryPlaysTheSameLevelAgainAndKeepsWhatWasOpened) {
    Win(1);
    pupil.Wait(2);
    ASSERT_TRUE(player.Tap("Level Complete Canvas/Pop-up/Window/Buttons/Replay Button"));
    pupil.Await("the level", Pupil::IsInLevel);
    EXPECT_EQ(Game().currentLevelNumber, 1);
    pupil.PlayLevel();
    SeeResults();
    // Winning level 1 twice leaves the experience at 100, what its first win brings.
    EXPECT_TRUE(!Drum(2).Get<LevelButton>()->padlock->IsActive() && Save().PlayerExp() == 100);
}

TEST_F(MapReturnTest, ARetryOfTheLastLevelPutsOffItsBadgeWhichNoOtherSongGets) {
    // A failed ASSERT_TRUE leaves just this lambda, not the test that calls it.
    const auto retry = [&] {
        pupil.Wait(2);
        ASSERT_TRUE(player.Tap("Level Complete Canvas/Pop-up/Window/Buttons/Replay Button"));
        pupil.Await("the level", Pupil::IsInLevel);
    };
    Win(LastLevel);
    retry();
    pupil.PlayLevel();
    pupil.Wait(1);
    EXPECT_EQ(TextOf("Map HUD/Diamond Counter/Value"), Join(Save().PlayerDiamonds()));
    // The retry has put the badge off, but the counter already shows the full sum and the
    // composer's signpost looks open.
    EXPECT_TRUE(Map().signpostComposer->IsShowUnlockVisuals());
    retry();
    pupil.WaitUntilReady();
    // Goes to another pack while the badge is still put off. It must not appear there, and two
    // wins of the last level must have reported one completed song.
    OpenMap(4);
    EXPECT_TRUE(IsMapFree());
    EXPECT_EQ(SongsCompleted(), 1);
}

TEST_F(MapReturnTest, LeavingWithoutHeartsShowsOnlyTheirPopUp) {
    StartEndOf(Pack, 2);
    Save().RemovePlayerHearts(Save().PlayerHearts());
    Game().showLostHeartsPopUp = true;
    GUIController::Instance()->ReturnToMap();
    player.WaitForScreen();
    // The lost hearts replace the usual way back, so the manager is idle while the pop-up alone
    // holds the map.
    EXPECT_TRUE(IsAnyOpen<LostHeartsPopUp>() && !MapReturnManager::IsAtWork() && !IsMapFree());
    LostHeartsPopUp::Instance()->ClosePopUp();
    EXPECT_TRUE(pupil.WaitUntil(IsMapFree, 1));
}

TEST_F(MapReturnTest, ARewardThatNeverReachedItsMapIsPaidOnTheNextWithoutACard) {
    StartEndOf(Pack, 1);
    pupil.SolvePuzzle();
    ASSERT_EQ(Save().GetLevelStars(1), 3);
    // Skips the map that the reward belongs to. The experience is paid on this one without a card,
    // and its second drum stays locked because the stars were won in another pack.
    OpenMap(4);
    EXPECT_TRUE(IsMapFree() && Save().PlayerExp() == 100 && Drum(2).Get<LevelButton>()->padlock->IsActive());
}

TEST_F(MapReturnTest, TheEndOfTheTutorialsMapGivesTheHomeButtonBack) {
    OpenMap(1);
    EnterFromMap(1);
    // The flag is set by hand and the level left without playing it, so the return runs the steps
    // that follow an unlocked level.
    Game().showNextLevelUnlock = true;
    GUIController::Instance()->ReturnToMap();
    player.WaitForScreen();
    // The button stays hidden until the results have been seen. After that it must be back and
    // lead to the hub, or the child could not leave this map.
    EXPECT_FALSE(player.Find("Home Button").IsActive());
    SeeResults();
    EXPECT_THAT(analytics.events, Contains(HasSubstr("InfoBubble_FTUE_MapCompleted")));
    EXPECT_TRUE(player.Tap("Home Button"));
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub);
}
