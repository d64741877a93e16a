// A child with a new device, from the launch picture to a song's badge. It has nothing but its fingers.
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/backend/account/underage_sign_in_pop_up.h"
#include "game/core/context/tuner.h"
#include "game/core/util/presence.h"
#include "game/economy/currency_reward.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/player_data_manager.h"
#include "game/progression/song_badge_controller.h"
#include "game/puzzle/cards/level_complete_compact_pop_up.h"
#include "game/puzzle/cards/map_song_complete_pop_up.h"
#include "game/world/map/map_character_solo.h"
#include "game/world/map/map_sign_post.h"
#include "tests/driver/level_exam.h"
#include "tests/driver/map_test.h"

namespace {
constexpr int Pack = 2, LastLevel = 6;

// Both tests end in the same tally, so a game that was killed six times has to come out exactly
// like one that was left alone.
class FirstPackTest : public MapTest {
protected:
    void PassWelcome() {
        // A failed ASSERT leaves this function and not the test that called it, so the caller
        // still goes on with its next step.
        ASSERT_EQ(player.StartGame(), ESceneType::WelcomeScreen);
        Tap("Next Button");
        Tap("Next Button");
        player.Type("Player Name/Field", "Robin");
        Tap("Age Button");
        Tap("Age Gate Canvas/Pop-up/Window/Done Button");
        Tap("Save Profile Button");
        pupil.Await("the hub", SceneLauncher::IsHub);
        player.WaitForScreen();
        player.Wait(1);
    }

    // The launch picture may ask for a parent, and none is near.
    void StartAgain() {
        player.LaunchGame();
        pupil.Await("the hub or a question", [] { return SceneLauncher::IsHub() || IsAnyOpen<UnderageSignInPopUp>(); });
        player.Wait(1);
        if (!SceneLauncher::IsHub()) Tap("Underage Sign In Canvas/Pop-up/Window/Close Button");
        ASSERT_EQ(player.WaitForScreen(), ESceneType::Hub);
        player.Wait(1);
    }

    void OpenPack() {
        Tap("Universal Island");
        ChooseItsPuzzles();
    }

    // Apart from OpenPack because after a restart the badge in the song's row is looked at between
    // opening the island and choosing the puzzles.
    void ChooseItsPuzzles() {
        Select(Pack);
        ASSERT_TRUE(player.Tap("Puzzles Button"));
        ASSERT_EQ(WaitForNextScreen(), ESceneType::MapUniversal);
        pupil.Await("a free map", IsMapFree, 1);
    }

    std::string Shown(std::string_view name) const { return player.Find<Text>(Join("Map HUD/", name)).GetText(); }

    // On top of what a new player has: 18 stars, two level-ups and the song.
    void ExpectAllThatThePackGives() {
        const Tuner& prices = *Tuner::Instance();
        int diamonds = prices.starterPackDiamonds + prices.rewardSongCompleteGems;
        // Two level-ups, to 2 and to 3, as a new player begins at level 1. Their diamonds come on
        // top of the starter pack and the reward for the song.
        for (const int level : {2, 3}) diamonds += PlayerDataManager::Instance()->GetLevelUpData(level)->diamonds;
        EXPECT_EQ(Shown("Diamond Counter/Value"), std::to_string(diamonds));
        // Three stars in each of six levels make 18 times the coins for a star. What level-ups
        // bring is left out on this side and the other.
        EXPECT_EQ(CoinsWithoutLevelUps(), prices.starterPackCoins + 3 * LastLevel * CoinsForAStar());
        EXPECT_EQ(Shown("Experience/Level/Value"), "3");
        EXPECT_EQ(Shown("Experience/Points"), "600 / 800");
        EXPECT_EQ(Shown("Coin Counter/Value"), std::to_string(Save().PlayerCoins()));
        EXPECT_EQ(SongDataManager::Instance()->GetSongMedalStars(Pack, Game().mapSongDifficulty, ESongMode::Default), 3);
        EXPECT_TRUE(Map().signpostConcert->parentSignOpen->IsActive() && Map().signpostComposer->parentSignOpen->IsActive());
        EXPECT_EQ(Save().GetPlayerName(), "Robin");
    }
};
}  // namespace

TEST_F(FirstPackTest, ANewPlayerGetsToTheBadgeAndFindsAllAgainAfterARestart) {
    PassWelcome();
    OpenPack();
    for (int level = 1; level <= LastLevel; ++level) {
        SCOPED_TRACE(level);
        SeeResults();
        ASSERT_EQ(LevelUnderBird(), level);
        // The concert's sign opens with the third level done, so it is seen open for the first
        // time when the bird stands at level 4.
        EXPECT_EQ(Map().signpostConcert->IsUnlocked(), level > 3);
        EnterFromMap(level);
        pupil.PlayLevel();
    }
    TapOnward();
    pupil.Await("the badge", IsAnyOpen<MapSongCompletePopUp>, 1);
    SeeResults();
    ExpectAllThatThePackGives();

    player.Quit();
    StartAgain();
    Tap("Universal Island");
    const SongBadgeController& badge = *Row(Pack).GetInChildren<SongBadgeController>();
    EXPECT_TRUE(badge.Owner().IsActiveInTree() && badge.imageStars.back()->GetSprite() == badge.starFull);
    ChooseItsPuzzles();
    // The same tally once more, now from the save: a reward paid again on the way back would show
    // here.
    ExpectAllThatThePackGives();
    // There is no seventh level to go to, so the bird stays at the sixth.
    EXPECT_EQ(LevelUnderBird(), LastLevel);
}

TEST_F(FirstPackTest, SoDoesOneWhoseGameIsKilledOnEachWayBackToTheMap) {
    // Thrown from the hook after a frame, it unwinds out of whatever the pupil is doing, with no
    // need for PlayLevel or SeeResults to know of it.
    struct Killed {};
    // One moment for each level, at index level - 1, and asked after each frame. They follow the
    // way back in different places: stars just saved, scene loading, bird walking, pop-up open,
    // map there, reward flying.
    const std::function<bool()> momentOfLevel[LastLevel] = {
        [] { return Save().GetLevelStars(1) > 0; },  // a level-up is owed
        [] { return Save().GetLevelStars(2) > 0 && SceneLauncher::IsSceneLoading(); },
        [] { return LinearPathMapLayoutController::Instance() && Map().PlayerCharacter().IsWalking(); },
        IsAnyOpen<LevelCompleteCompactPopUp>,  // a level-up is paid, and not yet shown
        [] { return LinearPathMapLayoutController::Instance() != nullptr; },
        IsAnyActive<CurrencyReward>};
    PassWelcome();
    for (int level = 1; level <= LastLevel; ++level) {
        SCOPED_TRACE(level);
        OpenPack();
        EnterFromMap(level);
        pupil.WaitUntilReady();
        // Set only when the level is ready. While the map is still up, the fifth moment, its
        // controller being there, would hold at once and end the round before the level was
        // played.
        pupil.afterFrame = [&] {
            if (momentOfLevel[level - 1]()) throw Killed();
        };
        // Playing and seeing the results are one expression, since a moment may fall into either.
        // The inner brackets keep their comma from splitting the macro's arguments.
        ASSERT_THROW((pupil.PlayLevel(), SeeResults()), Killed);
        // Taken off before the game starts again, or the same moment could come true on the way to
        // the hub and throw where nothing catches it.
        pupil.afterFrame = {};
        // Not Quit, as in the test above: what the player has earned must already be in the save
        // at this moment.
        player.StopEngine();
        StartAgain();
    }
    OpenPack();
    ExpectAllThatThePackGives();
}
