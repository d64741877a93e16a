/*
 * Plays practice runs, level stars and puzzle results against a backend that can be cut off, fail
 * or stall, and checks what is written to it and what comes back through ServerPlayerStatistics.
 * Most tests disturb the line, store something locally, restore the line and then read the
 * player's record with LoadOwn. Pushing and loading are spread over frames, so a question about
 * either has to settle first. The backend's call log is shared by a whole test, and TakeRunWrites
 * empties it with each question.
 */
#include "game/core/context/game_controller.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/progression/statistics/server_player_statistics.h"
#include "game/progression/statistics/user_analytics_custom_songs_manager.h"
#include "tests/driver/classroom.h"
#include "tests/driver/pupil.h"
#include "tests/progression/progress_test.h"

using testing::ElementsAre;

namespace {
ServerPlayerStatistics& Statistics() { return *ServerPlayerStatistics::Instance(); }

class StatisticsTest : public ProgressTest {
protected:
    static std::string UserId() { return *ServerManager::Instance()->GetUserId(); }
    static bool IsRunWrite(const BackendRequest& call) {
        return call.IsWrite() && call.path.find("practiceRuns") != call.path.npos;
    }

    // The half second first gives work that begins on a later frame time to raise its flag;
    // without it the statistics could look idle before they have started. A failed ASSERT leaves
    // just this helper, so the calling test goes on.
    void Settle() {
        player.Wait(0.5f);
        ASSERT_TRUE(player.WaitUntil([] { return !Statistics().IsOccupied() && !Statistics().IsBusy(); }, 120));
    }

    // How many runs each write since the last question held.
    std::vector<size_t> TakeRunWrites() {
        Settle();
        std::vector<size_t> sizes;
        // Swapping the log for an empty one makes the next question see newer writes only.
        for (const BackendRequest& call : std::exchange(backend.calls, {})) {
            // A write whose value has no members still counts as one run, so it cannot vanish from
            // the list as a 0.
            if (IsRunWrite(call)) sizes.push_back(std::max<size_t>(JsonDocument(call.value).Root().Size(), 1));
        }
        return sizes;
    }

    // Settles before loading so that pending pushes are in the record, and again so that the
    // answer has arrived. "nobody" is asked for along with the player, to show that an id without
    // a record does not spoil the load.
    const PlayerStatsData& LoadOwn() {
        Settle();
        Statistics().LoadPlayerData({UserId(), "nobody"});
        Settle();
        return *NotNone(Statistics().GetPlayerData(UserId()));
    }

    static void FinishRun(int number) {
        StoreRun(number);
        // The list has to be read again after StoreRun, because the push takes its last entry and
        // that must be the run just stored.
        PracticeModeManager::Instance()->LoadPracticeRunData();
        Statistics().PushPracticeData(PracticeModeManager::Instance()->GetPlayerPracticeRunData().back(), number);
    }
};
}  // namespace

TEST_F(StatisticsTest, RunsMadeOfflineGoUpLaterAndOnce) {
    player.GoToHub();
    backend.isReachable = false;
    for (int run = 0; run < 121; ++run) StoreRun(run);
    // Cuts one of the 121 stored runs off in the middle of its JSON, which leaves 120 that can be
    // sent.
    Save().SaveData("PracticeRunData_60", "{\"practi");
    player.RestartGame();
    EXPECT_THAT(TakeRunWrites(), ElementsAre());

    backend.isReachable = true;
    player.Wait(3);
    // The 120 readable runs go up in batches of at most 50, so 50 + 50 + 20.
    EXPECT_THAT(TakeRunWrites(), ElementsAre(50, 50, 20));
    FinishRun(121);
    EXPECT_THAT(TakeRunWrites(), ElementsAre(1));
    player.RestartGame();
    EXPECT_THAT(TakeRunWrites(), ElementsAre());
    const std::vector<PlayerPracticeRunData>& runs = LoadOwn().GetPracticeRunData();
    ASSERT_EQ(runs.size(), 121u);
    EXPECT_EQ(runs.back().practiceRunId, "run121");
    EXPECT_EQ(Statistics().GetPlayerData("nobody"), nullptr);
}

TEST_F(StatisticsTest, ARunThatFailedToGoUpIsNotBuriedByTheNext) {
    player.GoToHub();
    FinishRun(0);
    Settle();
    // Fails the writes of runs and lets all other traffic pass, so that run 1 is lost on its way
    // while the game stays online.
    backend.trouble = [](const BackendRequest& call) { return IsRunWrite(call) ? ELineTrouble::Fail : ELineTrouble::None; };
    FinishRun(1);
    Settle();
    backend.trouble = {};
    FinishRun(2);
    // Run 1 has to go up together with or after run 2: runs 0, 1 and 2 make 3.
    EXPECT_EQ(LoadOwn().GetPracticeRunData().size(), 3u);
}

TEST_F(StatisticsTest, LevelsAndBestResultsReachTheBackendAlsoFromOffline) {
    player.GoTo(ESceneType::MapUniversal);
    const int mapSongId = SongDataManager::GetSongPackIdByDifficulty(GameController::Instance()->currentSongPackID);
    backend.isReachable = false;
    player.Wait(1);
    for (int level = 1; level <= 2; ++level) Save().SaveLevelStars(level, 2);
    // The best result is the second "Completed" with 1 mistake. Leaving with 0 mistakes must not
    // beat it, nor may the later completion with 3 replace it.
    const std::pair<const char*, const char*> results[] = {
        {"0", "ExitLevel"}, {"2", "Completed"}, {"1", "Completed"}, {"0", "ExitLevel"}, {"3", "Completed"}};
    for (const auto& [mistakes, result] : results) {
        UserAnalyticsCustomSongsManager::Instance()->SetCustomSongPuzzleData(
            {.mapSongId = Join(mapSongId), .mistakes = mistakes, .result = result});
    }
    backend.isReachable = true;
    player.RestartGame();

    const auto& songs = LoadOwn().CustomSongPuzzleAnalyticsData();
    // Counts the two levels, not their four stars.
    EXPECT_EQ(Statistics().GetPlayerCustomSongCompletedMapLevelTotal(UserId(), mapSongId), 2);
    // All five results are for the same puzzle, so they shrink to one song with one entry.
    ASSERT_THAT(songs, ElementsAre(testing::SizeIs(1)));
    EXPECT_EQ(songs[0][0].Result(), EPuzzleResult::Completed);
    EXPECT_EQ(songs[0][0].Mistakes(), 1);
}

TEST_F(StatisticsTest, RubbishInARecordCostsOnlyItself) {
    player.GoToHub();
    backend.Write("playerStats/" + UserId(), {{"customSongStars/12", 3},
                                              {"customSongStars/13", "2"},
                                              {"customSongStars/abc", 1},
                                              {"customSongStars/123456", 1},
                                              {"customSongStars/14", "gold"},
                                              {"practiceRuns/0", "{"},
                                              {"practiceRuns/1", R"({"theme":"Chord"})"},
                                              {"customSongPuzzles_2", "?"}});
    // Of the two runs the broken "{" is dropped, and the one with nothing but a theme is kept.
    EXPECT_EQ(LoadOwn().GetPracticeRunData().size(), 1u);
    // A number written as text still counts, so "2" gives 2. "gold" gives 0, and so does the id
    // 123456, although its value is a plain 1.
    for (const auto& [id, medal] : {std::pair(12, 3), {13, 2}, {14, 0}, {123456, 0}}) {
        EXPECT_EQ(Statistics().GetPlayerCustomSongStars(UserId(), id), medal) << id;
    }
}

TEST_F(StatisticsTest, WhatWasPlayedWhileTheLineWasGoneGoesUpWhenItIsBack) {
    player.GoTo(ESceneType::MapUniversal);
    // Lets the traffic of the start finish, so that the line goes down while nothing is under way.
    // There is no restart later on: the return of the line alone has to set off the push.
    Settle();
    backend.isReachable = false;
    player.Wait(3);
    FinishRun(0);
    Save().SaveLevelStars(1, 2);
    backend.isReachable = true;
    player.Wait(3);
    EXPECT_EQ(LoadOwn().GetPracticeRunData().size(), 1u);
    EXPECT_THAT(Statistics().GetPlayerCustomSongCompletedMapLevels(UserId()), ElementsAre(testing::Pair(2, 1)));
}

TEST_F(StatisticsTest, ASilentLineHoldsNoPuzzleUpAndCostsNoResult) {
    Pupil pupil(player);
    pupil.StartLevel({});
    // Stalls just the calls on playerStats, so the puzzle itself keeps its connection.
    backend.trouble = [](const BackendRequest& call) {
        return call.path.find("playerStats") != call.path.npos ? ELineTrouble::Stall : ELineTrouble::None;
    };
    pupil.WaitUntilReady();
    pupil.PlaceAnswer();
    pupil.SendBird();
    ASSERT_TRUE(pupil.WaitForVerdict());
    const float solved = Time::Real();
    pupil.LeavePuzzle();
    // Leaving has to be done within 8 seconds of the verdict, however long the statistics' call
    // hangs.
    EXPECT_LT(Time::Real() - solved, 8);

    player.Wait(17);
    backend.trouble = {};
    // The result was kept while the calls stalled, and the restart has to bring it into the record
    // exactly once.
    player.RestartGame();
    EXPECT_THAT(LoadOwn().CustomSongPuzzleAnalyticsData(), ElementsAre(testing::SizeIs(1)));
}

TEST_F(StatisticsTest, ATeacherFindsAStudentOfTheOtherRegion) {
    player.GoToHub();
    SignInAs("anna");
    Classroom(backend, UserId(), "Class 3b", "K7M2QX").AddStudent("aino", "Aino");
    backend.Write("playerStats", {{"aino", {}}});
    // The medal is written to the European database alone, while the default one gets an empty
    // value for aino, so a 3 can come from nowhere else.
    backend.Write("playerStats/aino", {{"customSongStars/2", 3}}, EDatabase::Europe);
    Statistics().LoadPlayerData({"aino"});
    Settle();
    EXPECT_TRUE(Statistics().IsLastLoadWhole());
    EXPECT_EQ(Statistics().GetPlayerCustomSongStars("aino", 2), 3);
}
