/*
 * Follows the daily challenge from the published schedule to the weekly reward. The fixture writes
 * a schedule to a test backend, sets zone and clock, and goes to the hub, where the sign offers
 * the day's run. Play marks a day as done without solving puzzles, and ComeToHub leaves and
 * re-enters the hub, which is when a finished week is paid. The tests steer both through
 * midnights, time zones, summer time, other devices and broken data, and read the results from the
 * save, the sign and the backend.
 */
#include "engine/drawing/animation/animator.h"
#include "engine/interface/text.h"
#include "game/core/context/tuner.h"
#include "game/economy/currency_reward.h"
#include "game/practice/challenge/daily_challenge_manager.h"
#include "game/practice/challenge/daily_challenge_pop_up.h"
#include "game/progression/daily/daily_rewards_manager.h"
#include "game/progression/daily/log_in_date_manager.h"
#include "game/progression/missions/player_mission_manager.h"
#include "game/puzzle/cards/level_complete_compact_pop_up.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "tests/driver/screen_check.h"
#include "tests/driver/test_backend.h"
#include "tests/practice/practice_test.h"

using testing::Contains, testing::ElementsAre, testing::StartsWith;

namespace {
DateTime March(int day, int hour = 12, int minute = 0, int second = 0) {
    // Days are added to the 1st, so a day past 31 runs on into April: March(32) is 1 April.
    return *DateTime::From(2030, 3, 1, hour, minute, second) + TimeSpan::FromDays(day - 1);
}

// Weeks of short scales from Monday, 4 March 2030. Finland's clocks go forward on the 31st.
std::string Schedule(int weekCount = 7) {
    std::string weeks, themes, presets;
    for (int id = 1; id <= weekCount; ++id) {
        const std::string head = Join(id > 1 ? "," : "", "{\"ID\":", id);
        // Week 1 starts on March(4), week 2 on March(11), and week 5 on March(32), which is 1
        // April. Week 3 alone pays in diamonds, 3 of them; the others pay 100 coins.
        weeks += Join(head, R"(,"Start_Date":")", March(7 * id - 3).Format("yyyy-M-d"), R"(","Day_Count":7,"Reward_Coins":)",
                      id == 3 ? R"(3,"Price_Type":"Diamonds"})" : "100}");
        themes += head, presets += head;
        for (int day = 1; day <= 7; ++day)
            themes += Join(",\"Theme_", day, "\":\"Stairs\""), presets += Join(",\"Preset_", day, "\":1");
        themes += "}", presets += "}";
    }
    // Four lists in one text, parted by three dots: weeks, themes, presets by day, and the table
    // of presets, which has the single entry 1 that each day points to.
    return Join(
        "[", weeks, "]...[", themes, "]...[", presets, "]...",
        R"([{"ID":"1","Instrument":"Misc_Marimba","Difficulty":"Easy","Scale_Type":"Minor","Key":"G#","Number_of_Steps":"4"}])");
}

class DailyChallengeTest : public PracticeTest {
protected:
    static DailyChallengeManager& Challenges() { return *DailyChallengeManager::Instance(); }
    static DailyChallengePopUp& PopUp() { return *DailyChallengePopUp::Instance(); }

    void Publish(const std::string& text) {
        StoreChanges cells;
        // The text is cut into 201 cells of 130 characters, which holds up to 26130. Cells past
        // its end are written empty, so that nothing of a longer text published before remains.
        // The size check also keeps substr from throwing.
        for (size_t cell = 0; cell <= 200; ++cell) {
            cells.insert({Join(cell), cell * 130 < text.size() ? text.substr(cell * 130, 130) : ""});
        }
        backend.Write("dailyChallenge/splitData", cells);
    }
    void Start(DateTime local, const std::string& text = Schedule()) {
        Publish(text);
        player.SetZone("Europe/Helsinki");
        // Helsinki is two hours ahead of UTC in winter, so the local time must lie before the
        // 31st. SetLocalTime asks the clock instead and works on both sides of the change.
        player.SetClock(local - TimeSpan::FromHours(2));
        player.GoToHub();
    }
    void SetLocalTime(DateTime local) {
        player.SetClock(Clock::ToUtc(local));
        player.Frames();
    }
    void OpenSign() {
        player.Tap("Daily Sign");
        // An ASSERT leaves only this helper; the test that called it goes on.
        ASSERT_TRUE(player.WaitUntil([] { return PopUp().IsOpen() && !PopUp().IsFading(); }, 3));
    }
    void CloseSign() {
        player.PressKey(EKey::Escape);
        ASSERT_TRUE(player.WaitUntil([] { return !PopUp().IsShowing(); }, 3));
    }
    bool OffersPlay() { return player.Find("Challenge Button").IsActive(); }
    std::string Prize() { return player.Find<Text>("Week/Prize/Message").GetText(); }

    // As the end of its run does. False where the sign offers none.
    bool Play(DateTime local) {
        SetLocalTime(local);
        OpenSign();
        // Read before the day is marked as done, since that takes the offer away.
        const bool isOffered = OffersPlay();
        if (isOffered) Challenges().SetCurrentDailyChallengeCompleted();
        CloseSign();
        return isOffered;
    }
    // Gives the coins and diamonds that it brings.
    std::pair<int, int> ComeToHub() {
        // Noted before leaving, so that the difference is what this one arrival paid.
        const int coins = Save().PlayerCoins(), diamonds = Save().PlayerDiamonds();
        player.GoTo(ESceneType::EmptyScene);
        player.GoToHub();
        const std::pair paid(Save().PlayerCoins() - coins, Save().PlayerDiamonds() - diamonds);
        // The reward must show exactly when something was paid. The amounts are already in the
        // save here, before a tap has closed it.
        EXPECT_EQ(CurrencyReward::Instance()->IsActive(), paid != Nothing);
        // Taps it away so that it doesn't cover what the test touches next; 20 taps bound the loop
        // if it never closes.
        for (int taps = 0; taps < 20 && CurrencyReward::Instance()->IsActive(); ++taps) {
            player.TapAt({300, 300});
            player.Wait(0.5f);
        }
        player.Wait(0.5f);
        return paid;
    }

    static constexpr std::pair Nothing{0, 0};
    TestBackend backend;
};

TEST_F(DailyChallengeTest, TheSignLeadsIntoTodaysRunOnceADay) {
    Start(March(6));
    OpenSign();
    // On Wednesday the 6th five days remain, 6 to 10, and two were missed: 5 of 7 days of 100
    // coins make 71.
    EXPECT_EQ(Prize(), "5 days left to win 71");
    const Animator& musician = *player.Find("Today's Musician").GetInChildren<Animator>();
    EXPECT_TRUE(player.WaitUntil([&] { return musician.State() == AnimationId("wave"); }, 1));
    player.Tap("Challenge Button");
    WaitForPuzzles();
    const SequencerSong& song = *Practice().PracticeSong();
    EXPECT_EQ(song.songMainData.scaleKey, Note::G1_Sharp);
    EXPECT_EQ(song.songMainData.tempo, 125);
    EXPECT_EQ(song.songTracksData.at(0).instrumentName, "Misc_Marimba");
    pupil.PlayUntilResult();
    EXPECT_FALSE(LevelCompleteCompactPopUp::Instance()->parentButtonRetry->IsActive());
    pupil.LeaveResult("Onward Button");
    EXPECT_FALSE(Screen().IsOpen() || PopUp().IsShowing() || Challenges().isDailyChallenge);
    // The challenge sets an instrument for its run, which must not stay behind as the pupil's own
    // choice.
    EXPECT_EQ(Save().GetPracticeInstrument(), "");
    EXPECT_THAT(analytics.events, Contains(StartsWith("DailyChallengeStarted")).Times(1));
    EXPECT_THAT(analytics.events, Contains(StartsWith("DailyChallengeCompleted")).Times(1));

    OpenSign();
    // One day is played and four remain, so the prize within reach is still 5 of 7, or 71.
    EXPECT_EQ(Prize(), "4 days left to win 71");
    // The key must not start a run that has already been played today.
    player.PressKey(EKey::Return);
    EXPECT_FALSE(OffersPlay() || Practice().IsStartingRun());
    ExpectSoundAtEveryShape(player, "daily_challenge_done");

    // One second before midnight; the wait of 1.2 seconds carries the open sign into the 7th.
    SetLocalTime(March(6, 23, 59, 59));
    player.Wait(1.2f);
    EXPECT_TRUE(OffersPlay()) << "midnight came while it was open";
    // Kept so that the next lines can mark the 7th as played behind the sign's back and then take
    // it back.
    const std::string played = Save().FetchData("CompletedChallengeDaysTimestamp");
    Challenges().SetCurrentDailyChallengeCompleted();
    player.Tap("Challenge Button");
    EXPECT_FALSE(OffersPlay() || Practice().IsStartingRun()) << "another device has played it";

    Save().SaveData("CompletedChallengeDaysTimestamp", played);
    // With the old days restored, the offer is valid again and the same sign starts the run.
    player.PressKey(EKey::Return);
    EXPECT_TRUE(Practice().IsStartingRun());
}

TEST_F(DailyChallengeTest, TheDayCountsThoughTheGameIsClosedBeforeTheBirdFliesOff) {
    Start(March(6));
    OpenSign();
    player.Tap("Challenge Button");
    WaitForPuzzles();
    pupil.WaitUntilReady();
    player.Wait(0.4f);
    EXPECT_FALSE(player.CanTouch("Keyboard Button")) << "a challenge is solved by ear alone";
    pupil.SolvePuzzle();
    // Quits straight after the solution, before any result is shown; the day must already be
    // stored.
    player.Quit();
    player.GoToHub();
    EXPECT_TRUE(Challenges().IsCurrentDailyChallengeCompleted());
    EXPECT_THAT(Runs(), ElementsAre(testing::Property(&PlayerPracticeRunData::IsCompleted, true)));
}

TEST_F(DailyChallengeTest, ThePopUpFitsEveryScreen) {
    for (const auto [width, height] : ScreenShapes) {
        player.StopEngine();
        player.SetScreen(width, height);
        Start(March(7));
        // The 4th and the 6th are played, the 5th is missed and the 7th is today, so the sign has
        // several kinds of day to show.
        Save().SaveData("CompletedChallengeDaysTimestamp", Join(March(4).ticks, "-", March(6).ticks));
        OpenSign();
        ExpectSoundScreen(player, "daily_challenge");
    }
}

TEST_F(DailyChallengeTest, TheWeeksRewardFollowsTheDaysPresent) {
    Start(March(10));
    ASSERT_TRUE(Play(March(10)));
    Tuner::Instance()->enableDailyReward = true;
    LogInDateManager::Instance()->Initialize();
    // The coins after the daily present alone. Above this sum, the week's reward has been paid as
    // well.
    const int withPresent = Save().PlayerCoins() + DailyRewardsManager::Instance()->DataArray().at(0).GetRewardAmount();
    player.GoTo(ESceneType::EmptyScene);
    player.GoToHub();
    for (const char* button : {"Collect Button", "Daily Rewards Canvas/Pop-up/Window/Close Button"}) {
        // Time enough for the week's reward to come too early, which the next check would notice
        // while the present or its window is still open.
        player.Wait(6);
        EXPECT_LE(Save().PlayerCoins(), withPresent);
        ASSERT_TRUE(player.Tap(button));
    }
    player.Wait(1);
    // Only now, with both closed, may the week's single day be paid.
    EXPECT_GT(Save().PlayerCoins(), withPresent);
    ExpectSoundAtEveryShape(player, "weekly_reward");
}

TEST_F(DailyChallengeTest, FiveWeeksPayEachOnce) {
    Start(March(3));
    OpenSign();
    EXPECT_FALSE(OffersPlay()) << "the first week begins tomorrow";
    CloseSign();

    // Every day, around the midnights: paid on Sunday.
    for (int day = 4; day <= 10; ++day) {
        // Even days are played ten seconds before midnight and odd days at midnight sharp, so the
        // 4th and the 5th lie ten seconds apart and still count as two.
        EXPECT_TRUE(Play(day % 2 == 0 ? March(day, 23, 59, 50) : March(day, 0)));
        // Noon of the same date, before or after the first play, must offer nothing.
        EXPECT_FALSE(Play(March(day)));
        // The seventh day completes the week, so it is paid on the 10th itself, without waiting
        // for Monday.
        EXPECT_EQ(ComeToHub(), std::pair(day == 10 ? 100 : 0, 0));
    }
    EXPECT_EQ(ComeToHub(), Nothing);
    EXPECT_FALSE(Play(March(9))) << "the clock was set back into a week that is paid";
    EXPECT_TRUE(player.Find("Challenge Card/Waiting").IsActive());

    // Three days, one of them twice over a flight to the west.
    EXPECT_TRUE(Play(March(11)) && Play(March(13)) && Play(March(14, 1)));
    player.SetZone("America/New_York");
    player.Frames();
    // The 13th comes round again and is already played, and so is the 14th, although the zone has
    // changed.
    EXPECT_FALSE(Play(Clock::LocalNow()) || Play(March(14)));
    // Marks the 14th a second time; it must not add a day to the sum paid later.
    Challenges().SetCurrentDailyChallengeCompleted();
    player.SetZone("Europe/Helsinki");
    SetLocalTime(March(17, 23, 59));
    // The week has a minute left in which Sunday could be played, so nothing is due yet.
    EXPECT_EQ(ComeToHub(), Nothing);

    // One day of the next, before the last was fetched; then the clock goes back.
    EXPECT_TRUE(Play(March(18, 0)));
    // Back in week 2, which is running again, while week 3 with its one day lies in the future.
    SetLocalTime(March(16));
    EXPECT_EQ(ComeToHub(), Nothing) << "a week that lies ahead is not settled";

    // Summer time: Sunday has 23 hours. Two weeks are still owed.
    EXPECT_TRUE(Play(March(30)) && Play(March(31, 23, 30)));
    // Weeks 2, 3 and 4 are owed, and each arrival pays one, the oldest first: 3 of 7 days make 43
    // of 100 coins.
    EXPECT_EQ(ComeToHub(), std::pair(43, 0));
    // One day of week 3 is 3/7 of a diamond, which rounds to 0, yet one diamond is expected.
    EXPECT_EQ(ComeToHub(), std::pair(0, 1));
    // Two of seven days, the 30th and the 31st: 28.6 coins, paid as 29. The 31st closes week 4, so
    // it is due at once.
    EXPECT_EQ(ComeToHub(), std::pair(29, 0));
    // From 23:30 to shortly after midnight in summer time. A clock that still added two hours
    // would read 23:05 on the 31st.
    player.StayAway(TimeSpan::FromMinutes(35));
    player.Frames();
    EXPECT_TRUE(Play(Clock::LocalNow()));
    EXPECT_EQ(Challenges().CurrentWeeklyChallengeId(), 5);

    const int coins = Save().PlayerCoins();
    // Eight days later week 5 is over and pays its one day with 14 coins. The sum is measured from
    // before the loop, so the second start shows that it isn't paid again.
    for (int start = 0; start < 2; ++start) {
        player.Quit();
        player.StayAway(TimeSpan::FromDays(8));
        player.GoToHub();
        EXPECT_EQ(Save().PlayerCoins() - coins, 14);
    }
    EXPECT_EQ(Save().FetchData("CompletedWeeklyChallengeId"), "1-2-3-4-5");
    // Days are dropped once their week is settled.
    EXPECT_EQ(Save().FetchData("CompletedChallengeDaysTimestamp"), "");
}

TEST_F(DailyChallengeTest, ARewardThatGreetsAMissionsReturnLeavesPracticeInSight) {
    Start(March(10));
    Play(March(10));
    player.GoTo(ESceneType::EmptyScene);
    // Makes the coming arrival look like the return from a mission, so that it meets the reward of
    // 14 coins for one day.
    PlayerMissionManager::Instance()->isPlayerMissionRun = true;
    EXPECT_EQ(ComeToHub(), std::pair(14, 0));
    player.Tap("Practice Building");
    EXPECT_TRUE(player.Find("Practice Page").IsActiveInTree());
}

TEST_F(DailyChallengeTest, WhatTwoDevicesPlayedAndWerePaidIsUnited) {
    Start(March(12));
    const std::string record = "users/" + backend.CreateAccount("robin@example.org", Password);
    SignInAs("robin");
    player.GoToHub();
    // A day of week 2, then one of week 1, which leaves week 1 with something owed on this device.
    EXPECT_TRUE(Play(March(12)) && Play(March(5)));
    // Gives the save time to reach the backend before the record is changed there.
    player.Wait(2);
    player.Quit();
    // What the other device brings: it played the 11th and has already been paid for week 1.
    backend.Write(record, {{"CompletedChallengeDaysTimestamp", Join(March(11).ticks)}, {"CompletedWeeklyChallengeId", "1"}});
    Start(March(13));
    // The 5th was played here, but its week is paid, so it earns nothing more.
    EXPECT_FALSE(CurrencyReward::Instance()->IsActive());
    OpenSign();
    // The 11th from one device, the 12th from the other and the five days from the 13th to the
    // 17th make a full week.
    EXPECT_EQ(Prize(), "5 days left to win 100");
}

TEST_F(DailyChallengeTest, TheDaysOfAnOlderVersionCount) {
    Start(March(7));
    Save().SaveData("WeeklyChallengeId", "1");
    // Only status 1 counts as played: the second text has another status and the third can't be
    // read, so the first and the fourth day remain, the 4th and the 7th.
    const char* days[]{R"({"challengeId":1,"status":1})", R"({"challengeId":1,"status":2})", "{",
                       R"({"challengeId":1,"status":1})"};
    for (int day = 0; day < 4; ++day) Save().SaveData(Join("DailyChallengeStatus_", day), days[day]);
    player.RestartGame();
    // The converted stamps carry noon, the hour that March gives by default.
    EXPECT_EQ(Save().FetchData("CompletedChallengeDaysTimestamp"), Join(March(4).ticks, "-", March(7).ticks));
    // The old entries must be gone, so that they aren't converted again.
    EXPECT_EQ(Save().FetchData("WeeklyChallengeId") + Save().FetchData("DailyChallengeStatus_0"), "");
}

TEST_F(DailyChallengeTest, ABrokenTextOffersNothingAndLeavesTheGameWhole) {
    const std::string whole = Schedule(2);
    const auto with = [&](std::string_view from, std::string_view to) {
        // Replaces the first match, which lies in week 1. A pattern that doesn't occur makes
        // replace throw, so these must follow the wording of Schedule.
        return std::string(whole).replace(whole.find(from), from.size(), to);
    };
    // No list, a text cut off near its end, a month 13, a list in place of today's theme, and a
    // preset 0 that the table lacks.
    const std::string texts[]{"no list at all", whole.substr(0, whole.size() - 9), with("2030-3-4", "2030-13-4"),
                              with("\"Theme_2\":\"Stairs\"", "\"Theme_2\":[]"), with("\"Preset_1\":1", "\"Preset_1\":0")};
    for (const std::string& text : texts) {
        player.StopEngine();
        Start(March(5), text);
        // Stored days are broken too: a letter, an empty part, a number too large for 64 bits, and
        // a tick count from long before the week.
        Save().SaveData("CompletedChallengeDaysTimestamp", "x--99999999999999999999-7");
        OpenSign();
        EXPECT_FALSE(OffersPlay()) << text;
        // True for the first text alone, so the pictures are taken once.
        if (&text == texts) ExpectSoundAtEveryShape(player, "daily_challenge_none");
        CloseSign();
        EXPECT_FALSE(CanvasHubManager::IsGameUiActive());
    }
}

TEST_F(DailyChallengeTest, EveryShippedDayHasARunThatPracticeOffers) {
    player.GoToHub();
    // Nothing was published here, so the schedule is the one that the game brings along. The start
    // is fixed once, and the loop walks 84 days from it.
    const DateTime today = Clock::LocalNow();
    for (int day = 0; day < 7 * 12; ++day) {
        SetLocalTime(today + TimeSpan::FromDays(day));
        Challenges().OnRefresh();
        const auto run = Challenges().CurrentChallenge();
        ASSERT_TRUE(run) << day;
        Practice().ApplyPreset(*run);
        EXPECT_EQ(Practice().CurrentInstrument(), run->instrument);
        EXPECT_EQ(Practice().CurrentScaleType(), run->scaleType);
        EXPECT_EQ(Practice().CurrentTimeSignature(), run->timeSignature);
        // A pattern must be missing for exactly these two themes and present for the others.
        EXPECT_EQ(!Practice().CurrentPattern(), run->theme == ELevelType::Stairs || run->theme == ELevelType::RiverMelody);
    }
}
}  // namespace
