/*
 * Checks how experience turns into levels, rewards and filled bars, using a small table of its
 * own. Thresholds are 0, 100, 200 and 400 for levels 1 to 4, and the numbers expected in the tests
 * follow from them. The table is written before the map opens, since the game reads it on
 * starting. A gain in play raises the saved level by one at most, while owed experience and
 * validation can go through several.
 */
#include "engine/interface/text.h"
#include "game/core/scenes/gui_controller.h"
#include "game/progression/hud_player_exp_bar.h"
#include "game/progression/level_up_pop_up.h"
#include "game/progression/owed_rewards.h"
#include "game/progression/player_data_manager.h"
#include "game/progression/player_exp_bar_increase.h"
#include "game/ui/widgets/progress_bar.h"
#include "tests/driver/map_test.h"
#include "tests/driver/screen_check.h"

namespace {
// Out of order, and with a row that can't be read.
constexpr auto Table = R"([
    {"lvl": "3", "xp": "200", "diamonds": "2", "coins": "0"}, {"lvl": "1", "xp": "0", "diamonds": "0", "coins": "0"},
    {"lvl": "2", "xp": "100", "diamonds": "1", "coins": "1000"}, {"lvl": "4", "xp": "400", "diamonds": "0", "coins": "9"},
    {"lvl": "5", "xp": "many", "diamonds": "0", "coins": "0"}])";

PlayerDataManager& Levels() { return *PlayerDataManager::Instance(); }

class PlayerLevelTest : public MapTest {
protected:
    void SetUp() override {
        player.WriteContent("tables/player_levels.txt", Table);
        OpenMap(2);
    }
};
}  // namespace

TEST_F(PlayerLevelTest, AGainRaisesTheLevelByOneAtMostAndNotBeyondTheTable) {
    const struct {
        int level, exp, gain, levelAfter, expAfter, validated;
    } gains[] = {
        {1, 0, 99, 1, 99, 1}, {1, 0, 100, 2, 100, 2}, {1, 0, 250, 2, 250, 3}, {4, 400, 100, 4, 400, 4}, {3, 0, 10, 3, 10, 3}};
    for (const auto& row : gains) {
        SCOPED_TRACE(row.gain);
        Save().SavePlayerLevel(row.level), Save().SavePlayerExp(row.exp);
        EXPECT_EQ(Levels().IncreasePlayerExp(row.gain), row.levelAfter > row.level);
        EXPECT_EQ(std::pair(Save().PlayerLevel(), Save().PlayerExp()), std::pair(row.levelAfter, row.expAfter));
        Levels().ValidatePlayerLevel();
        EXPECT_EQ(Save().PlayerLevel(), row.validated);
    }
    // The last row leaves 10 points, so 100 - 10 = 90 are missing for level 2. For level 1 the
    // answer is 0, not -10.
    EXPECT_EQ(Levels().GetRequiredExpToReach(2), 90);
    EXPECT_EQ(Levels().GetRequiredExpToReach(1), 0);
}

TEST_F(PlayerLevelTest, OwedExperiencePaysEachLevelOnItsWay) {
    const int diamonds = Save().PlayerDiamonds();
    OwedRewards::NoteExp(250);
    player.RestartGame();
    player.RestartGame();
    EXPECT_THAT(analytics.events, testing::IsSupersetOf({"LevelUp 2", "LevelUp 3"}));
    EXPECT_TRUE(Save().PlayerLevel() == 3 && Save().PlayerExp() == 250);
    // Level 2 pays 1 diamond and level 3 pays 2. The second restart must not pay them again.
    EXPECT_EQ(Save().PlayerDiamonds(), diamonds + 3);
}

TEST_F(PlayerLevelTest, WithoutATableTheGameStartsAndEveryBarIsFull) {
    player.WriteContent("tables/player_levels.txt", "[{");
    player.RestartGame();
    OpenMap(2);
    EXPECT_FALSE(Levels().IncreasePlayerExp(500));
    // With no levels to measure against, the bar counts as full and the points read 0 of 0.
    EXPECT_EQ(HudPlayerExpBar::Instance()->progressBar->ProgressValue(), 1);
    EXPECT_EQ(player.Find<Text>("Map HUD/Experience/Points").GetText(), "0 / 0");
}

TEST_F(PlayerLevelTest, TheOverlayFillsThroughEachLevelOrEndsAtATap) {
    PlayerExpBarIncrease& overlay = *PlayerExpBarIncrease::Instance();
    overlay.IncreasePlayerExp(250);
    overlay.Show();
    player.Wait(1.5f);
    EXPECT_TRUE(overlay.textPlayerLevel->GetText() == "2" && !IsMapFree());
    ExpectSoundAtEveryShape(player, "exp_overlay");
    ASSERT_TRUE(player.WaitUntil([&] { return overlay.IsFinished(); }, 1.8f));
    // 250 lies a quarter of the way from 200 to 400. Quarters are exact as floats, so plain
    // equality works.
    EXPECT_TRUE(overlay.textPlayerLevel->GetText() == "3" && overlay.progressBar->ProgressValue() == 0.25f && IsMapFree());
    // The HUD shows the saved level, which one gain has raised just from 1 to 2, while the overlay
    // runs on to 3.
    EXPECT_EQ(HudPlayerExpBar::Instance()->textPlayerLevel->GetText(), "2");

    overlay.IncreasePlayerExp(100);
    overlay.Show();
    player.TapAt({960, 200});
    ASSERT_TRUE(player.WaitUntil([&] { return overlay.IsFinished(); }, 0.5f));
    // 250 + 100 = 350, and (350 - 200) / 200 is 0.75. The tap must end at the same place as the
    // full run.
    EXPECT_EQ(overlay.progressBar->ProgressValue(), 0.75f);
}

TEST_F(PlayerLevelTest, TheLevelUpCardShowsWhatItsLevelPays) {
    // The level rises with each screen shape, from 2 upwards. The table has readable rows up to 4,
    // which is enough for three shapes.
    for (int level = 2; const auto [width, height] : ScreenShapes) {
        player.SetScreen(width, height);
        player.RestartGame();
        OpenMap(2);
        Save().SavePlayerLevel(level);
        LevelUpPopUp& card = *LevelUpPopUp::Instance();
        card.ShowPopUp();
        player.Wait(0.6f);
        ExpectSoundScreen(player, "level_up");
        // Level 3 pays 0 coins, so its card leaves the coins out.
        EXPECT_EQ(card.Owner().DeepChild("Coins Won")->IsActive(), level != 3);
        EXPECT_EQ(card.RewardDiamondsValue(), Levels().GetLevelUpData(level++)->diamonds);
        player.Tap(*card.Owner().DeepChild("Onward Button"));
        EXPECT_TRUE(player.WaitUntil(IsMapFree, 1));
    }
}
