/*
 * Walks through the daily presents on a clock that the tests set themselves and compares what is
 * paid with the saved balances and the counters on screen. Local times are turned into UTC before
 * they reach the player, so the zone and its midnight decide when a present is due. Collect
 * carries five of the six tests: it asks the calendar, opens the pop-up where needed, takes the
 * card and reports the day of the cycle. Save, backend and calendar keep their state between the
 * steps of a test, so their order matters.
 */
#include "game/economy/currency_reward.h"
#include "game/progression/daily/daily_reward_collect_pop_up.h"
#include "game/progression/daily/daily_rewards_pop_up.h"
#include "game/progression/daily/log_in_date_manager.h"
#include "tests/driver/effect_watch.h"
#include "tests/driver/hub_greetings.h"
#include "tests/driver/screen_check.h"
#include "tests/progression/progress_test.h"

using testing::Contains;
using testing::HasSubstr;

namespace {
LogInDateManager& Calendar() { return *LogInDateManager::Instance(); }
DailyRewardsPopUp& PopUp() { return *DailyRewardsPopUp::Instance(); }
// Days count from 1 March and may leave the month: 0 is 28 February, 300 is 25 December 2027 and
// -4000 lies in March 2016. From is asked just for the 1st; the span does the rest.
DateTime March(int day, int hour, int minute = 0, int second = 0) {
    return *DateTime::From(2027, 3, 1, hour, minute, second) + TimeSpan::FromDays(day - 1);
}

class DailyRewardsTest : public ProgressTest {
protected:
    DailyRewardsTest() {
        player.SetZone("Europe/Helsinki");
        // SetClock takes UTC, so this is noon in Helsinki, well away from midnight.
        player.SetClock(March(1, 10));
    }

    void SetLocalTime(DateTime local) {
        // The zone in force at this moment decides the result, so SetZone has to come before the
        // call. The two frames let the game notice the new time.
        player.SetClock(Clock::ToUtc(local));
        player.Frames(2);
    }

    void AwaitCard() {
        const DailyRewardCollectPopUp& card = *DailyRewardCollectPopUp::Instance();
        ASSERT_TRUE(player.WaitUntil([&] { return card.IsOpen() && !card.IsFading(); }, 8));
    }

    void TakeCard() {
        AwaitCard();
        Tap("Collect Button", 0.8f);
        CurrencyReward::Instance()->OnClick();
        ASSERT_TRUE(player.WaitUntil([] { return !CurrencyReward::Instance()->IsActive(); }));
        player.Wait(0.4f);
    }

    void Leave() { Tap("Daily Rewards Canvas/Pop-up/Window/Close Button", 0.6f); }

    // By taps. Gives the day of the cycle, or 0 where nothing was due.
    int Collect() {
        // Both balances are read before the first tap, since the checks below compare the gain
        // with them.
        if (!Calendar().IsNextDayLogIn()) return 0;
        const int coins = Save().PlayerCoins(), gems = Save().PlayerDiamonds();
        if (!PopUp().IsOpen()) Tap("Calendar Button");
        TakeCard();
        Leave();
        const int day = Save().GetPlayerLogInDateCount();
        // The saved count starts at 1 and the array at 0. The currency that the row doesn't name
        // has to stay unchanged.
        const DailyRewardsData& reward = DailyRewardsManager::Instance()->DataArray().at(day - 1);
        const bool isGems = reward.GetRewardType() == EDailyRewardType::Gems;
        EXPECT_EQ(Save().PlayerCoins() - coins, isGems ? 0 : reward.GetRewardAmount());
        EXPECT_EQ(Save().PlayerDiamonds() - gems, isGems ? reward.GetRewardAmount() : 0);
        EXPECT_EQ(TextOf("Coin Counter/Value"), Join(Save().PlayerCoins()));
        EXPECT_EQ(TextOf("Diamond Counter/Value"), Join(Save().PlayerDiamonds()));
        return day;
    }

    DailyPresents presents;
};

class DailyRewardsShapesTest : public DailyRewardsTest, public testing::WithParamInterface<std::pair<int, int>> {};
INSTANTIATE_TEST_SUITE_P(All, DailyRewardsShapesTest, testing::ValuesIn(ScreenShapes));
}  // namespace

TEST_P(DailyRewardsShapesTest, TheHubGreetsWithTheCalendarWhichCantBeLeftBeforeItHasPaid) {
    player.SetScreen(GetParam().first, GetParam().second);
    player.GoTo(ESceneType::MapPop);
    // Five days are taken, the last at 23:00 on 28 February, so on 1 March the sixth is due. The
    // calendar reads this again before the hub opens.
    Save().SavePlayerLogInDateCount(5);
    Save().SavePlayerLogInDateTicks(March(0, 23).ticks);
    Calendar().Initialize();
    player.GoToHub();
    ASSERT_TRUE(PopUp().IsOpen());
    player.Wait(0.3f);
    player.Picture("daily_rewards_due");
    // An attempt to leave while the present is due; the card must come all the same.
    PopUp().OnExit();
    const EffectWatch watch;
    AwaitCard();
    EXPECT_THAT(watch.Heard(), Contains("sounds/soundLevelCompletePopUp"));
    player.Wait(0.2f);
    ExpectSoundScreen(player, "daily_reward_card");
    TakeCard();
    EXPECT_THAT(analytics.events, Contains(HasSubstr("DailyReward_Diamonds_3")));
    SetLocalTime(March(1, 23, 0, 54));
    // From 23:00:54 to midnight are 59 minutes and 6 seconds; the label is read two frames later
    // and is expected one second lower.
    EXPECT_EQ(TextOf("Countdown/Time"), "00:59:05");
    ExpectSoundScreen(player, "daily_rewards");
    Leave();
    EXPECT_FALSE(PopUp().IsShowing());
    SetLocalTime(March(2, 8));
    player.Wait(0.7f);
    ExpectSoundScreen(player, "hub_with_present");
}

TEST_F(DailyRewardsTest, InFiveWeeksEachDayPaysOnceAndNoneIsLost) {
    player.GoToHub();
    std::string days;
    for (int day = 1; day <= 35; ++day) {           // summer time begins on the 28th
        if (day == 10 || day == 19 || day == 20) {  // missed
            days += '-';
            continue;
        }
        if (day % 9 == 0) player.GoTo(ESceneType::MapPop);  // this midnight passes on another screen
        if (day != 1) SetLocalTime(March(day, 0, 0, 1));
        if (day == 5 || day == 29) player.RestartGame();
        player.GoToHub();
        days += Join(Collect());

        if (day == 3) player.RestartGame();
        // Sets the clock back by two days after the present of the 14th, which must not make
        // another one due.
        if (day == 14) SetLocalTime(March(12, 12));
        // 00:00:01 on the 23rd in Helsinki is still the afternoon of the 22nd in Los Angeles. The
        // change back on the 24th moves the clock from just after midnight to 09:00 of the same
        // day.
        if (day == 23) player.SetZone("America/Los_Angeles");
        if (day == 24) player.SetZone("Europe/Helsinki");
        player.Frames(2);
        EXPECT_EQ(Collect(), 0) << "again on day " << day;
        SetLocalTime(March(day, 23, 59, 50));
        EXPECT_EQ(Collect(), 0) << "late on day " << day;
    }
    // After day 7 the cycle starts again at 1, and so it does after a gap: the 9th gives 2, the
    // 10th is missed, the 11th gives 1.
    EXPECT_EQ(days, "123456712-12345671--123456712345671");
}

TEST_F(DailyRewardsTest, MidnightOverAnOpenCardCostsNeitherDay) {
    player.GoToHub();
    AwaitCard();
    SetLocalTime(March(2, 0, 0, 1));
    TakeCard();
    EXPECT_EQ(Save().GetPlayerLogInDateCount(), 1);
    EXPECT_EQ(Collect(), 2);
}

TEST_F(DailyRewardsTest, APresentTakenUnderAClockFarAheadDoesNotBlockTheNext) {
    player.GoToHub();
    Collect();
    SetLocalTime(March(300, 10));
    // The long gap starts the cycle anew, hence 1. Back in March, 2 March continues with 2
    // although the last present bears a date in December.
    EXPECT_EQ(Collect(), 1);
    SetLocalTime(March(1, 20));
    EXPECT_EQ(Collect(), 0);
    SetLocalTime(March(-4000, 0));  // the battery was empty
    EXPECT_EQ(Collect(), 0);
    SetLocalTime(March(2, 8));
    EXPECT_EQ(Collect(), 2);
}

TEST_F(DailyRewardsTest, ADayThatAnotherDeviceHasCollectedPaysNothingHere) {
    player.GoToHub();
    Collect();
    SignInAs("anna");
    Collect();
    backend.isReachable = false;
    SetLocalTime(March(2, 9));
    ASSERT_EQ(Collect(), 2);
    player.Quit();
    // Stands for another device that took day 3 while this one was closed with day 2 saved
    // offline. The later record has to win at the next start.
    backend.Write("users/" + backend.UserIdOf("anna@example.org"),
                  {{"PlayerLogInDate", Join(March(3, 8).ticks)}, {"PlayerLogInDateCount", "3"}});
    backend.isReachable = true;
    player.StayAway(TimeSpan::FromDays(1));
    player.RestartGame();
    EXPECT_EQ(Collect(), 0);
    EXPECT_EQ(Calendar().DayCount(), 3);

    SetLocalTime(March(4, 8));
    Tap("Calendar Button");
    AwaitCard();
    const int coins = Save().PlayerCoins(), gems = Save().PlayerDiamonds();
    // The tablet's record for the 4th arrives while the card is already open here. The balances
    // were noted before, and the tap on the card must change neither.
    backend.Write("users/" + backend.UserIdOf("anna@example.org"),
                  {{"Writer", "tablet/"}, {"PlayerLogInDate", Join(March(4, 7).ticks)}, {"PlayerLogInDateCount", "4"}});
    Save().AddPlayerStars(1);
    ASSERT_TRUE(player.WaitUntil([] { return !Calendar().IsNextDayLogIn(); }));
    Tap("Collect Button", 0.8f);
    Leave();
    EXPECT_EQ(Save().PlayerCoins(), coins);
    EXPECT_EQ(Save().PlayerDiamonds(), gems);
}

TEST_F(DailyRewardsTest, TheBackendsTableHoldsAndABrokenOneIsNotTaken) {
    // Six rows of 7 with an unknown type and icon, then a row with nothing but an amount. An
    // amount of 0 is accepted, while the loop below expects text, a negative number, an empty list
    // and a cut-off one to be refused.
    const auto week = [](std::string_view lastAmount) {
        std::string rows = "[";
        for (int day = 1; day < 7; ++day) rows += R"({"ICON_ID":"99","REWARD_TYPE":"Socks","REWARD_AMOUNT":"7"},)";
        return Join(rows, R"({"REWARD_AMOUNT":")", lastAmount, "\"}]");
    };
    const std::string noHats = "[]................";
    backend.Write("combinedData/splitData/1", {{"0", noHats + week("0")}, {"1", std::nullopt}});
    player.GoToHub();
    for (const std::string& text : {Join("[{"), Join("[]"), week("many"), week("-5")})
        EXPECT_FALSE(DailyRewardsManager::Instance()->ReadTable(text)) << text;
    const int coins = Save().PlayerCoins();
    Collect();
    // The first row still pays its 7, as coins despite the unknown type, so the refused tables
    // have not replaced the backend's.
    EXPECT_EQ(Save().PlayerCoins(), coins + 7);
}
