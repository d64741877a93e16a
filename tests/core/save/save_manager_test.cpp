/*
 * Drives the save through the calls the game itself uses and then looks at what is left on the
 * disk. A typical test changes values through Save(), lets player.Frames() or player.Wait() carry
 * them to the file, and calls Restart() so that the checks see what was stored and not what was in
 * memory. Some tests put raw text under a key with SaveData() and call Initialize(), which shows
 * how odd stored values are read. Others move the clock, fill the disk or kill a forked copy of
 * the game.
 */
#include <sys/wait.h>

#include <csignal>

#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_store.h"
#include "game/outreach/in_app_messages_manager.h"
#include "game/progression/player_data_manager.h"
#include "tests/core/save/save_fixture.h"

using testing::Key;
using testing::Not;
using testing::UnorderedElementsAre;

// FlushData() is not called: the one Frames() between the changes and Restart() has to be enough
// for both of them.
TEST_F(SaveTest, AChangeIsOnTheDiskAtTheEndOfItsFrame) {
    Save().RemovePlayerCoins(200);
    Save().SetInstrumentPurchased("Guitar_Rock", true);
    player.Frames();
    Restart();
    EXPECT_EQ(Save().PlayerCoins(), StarterCoins() - 200);
    EXPECT_TRUE(Save().IsInstrumentPurchased("Guitar_Rock"));
}

TEST_F(SaveTest, ADraggedSliderWritesTheFileOnceASecond) {
    player.Frames();
    int writes = 0;
    for (int frame = 1; frame <= 150; ++frame) {
        const auto before = Files::Read("preferences");
        Save().SaveMusicVolume(frame / 200.f);
        player.Frames();
        // The volume differs in each frame, so a write in that frame shows as changed file
        // content. Comparing the content counts writes without a hook in the store.
        writes += Files::Read("preferences") != before;
    }
    EXPECT_EQ(writes, 2);
    // The last value, 150 / 200 = 0.75, can come after the second write. The extra second gives
    // this held-back value time to reach the file before the restart.
    player.Wait(1);
    Restart();
    EXPECT_FLOAT_EQ(Save().SettingsMusicVolume(), 0.75f);
}

TEST_F(SaveTest, AKillDuringASaveNeverSplitsAPurchaseNorLosesAFinishedFrame) {
    Save().SetUserSongDataNew(std::string(200'000, 's'));  // so that most of the time goes into writing
    Save().FlushData();
    // The delay before the kill grows from 0 to 11 * 1700 = 18700 microseconds, so that the rounds
    // hit different moments of a frame and of its write.
    for (int round = 0; round < 12; ++round) {
        int finished[2];
        ASSERT_EQ(pipe(finished), 0);
        const int starsBefore = Save().PlayerStars();
        const pid_t game = fork();
        // In the child fork() returned 0, so it stays in this loop until it is killed and never
        // reaches the checks below. The parent got the child's id and skips the loop.
        while (game == 0) {
            Save().RemovePlayerCoins(1);
            Save().AddPlayerStars(1);
            player.Frames();
            // The byte goes out after Frames() has returned, so the bytes in the pipe count the
            // frames whose save must survive the kill.
            std::ignore = write(finished[1], "x", 1);
        }
        // The parent must give up its own writing end. Otherwise the last read() would wait
        // forever if the pipe were empty after the child's death.
        close(finished[1]);
        char frames[4096];
        // This read waits for the first finished frame, so the delay below starts when the child
        // is already playing and not while it is still being set up.
        int frameCount = read(finished[0], frames, 1);
        usleep(round * 1700);
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        // The child is dead by now, but its bytes stay in the pipe. They are added to the one read
        // above.
        frameCount += read(finished[0], frames, sizeof frames);
        close(finished[0]);

        Restart();
        // More stars than counted frames are allowed, since the kill can fall between the save and
        // its byte. With 4 stars before and 3 bytes, 7 and 8 are both right, but 6 means that a
        // finished frame was lost.
        EXPECT_GE(Save().PlayerStars(), starsBefore + std::max(frameCount, 1));
        // Each pass turns one coin into one star, so the sum stays the same. A file with half a
        // purchase would be off by one.
        EXPECT_EQ(Save().PlayerCoins() + Save().PlayerStars(), StarterCoins());
    }
    EXPECT_FALSE(player.HasLogged("damaged"));
}

TEST_F(SaveTest, WhatAFullDiskRefusedIsWrittenWhenThereIsRoomAgain) {
    {
        const FullDisk full;
        Save().AddPlayerCoins(1);
        EXPECT_FALSE(Save().FlushData());
        player.Wait(6);
    }
    // Nothing is changed after the disk has room again, so the coin reaches the file only if the
    // save tries again by itself.
    player.Wait(6);
    Restart();
    EXPECT_EQ(Save().PlayerCoins(), StarterCoins() + 1);
}

TEST_F(SaveTest, AFullDiskIsNoticedWhereAThreadWrites) {
    Files::SkipsWaitsForDisk() = false;
    {
        const FullDisk full;
        Save().AddPlayerCoins(1);
        // No flush is requested here, so there is no return value that could report the failure.
        // IsStuck() is polled instead, and below it has to clear again without help.
        EXPECT_TRUE(player.WaitUntil(SaveStore::IsStuck, 3600));
    }
    EXPECT_TRUE(player.WaitUntil([] { return !SaveStore::IsStuck(); }, 3600));
    Restart();
    EXPECT_EQ(Save().PlayerCoins(), StarterCoins() + 1);
}

TEST_F(SaveTest, TheHeartTimerRunsOnWhileTheGameIsClosedAndStandsStillInALevel) {
    Save().RemovePlayerHearts(5);
    Save().ActivateHeartTimer();
    player.Frames();
    player.StayAway(TimeSpan::FromMinutes(4));
    Restart();
    Save().ActivateHeartTimer();
    // A heart takes 600 seconds. Four minutes away are 240 of them, which leaves 360; the half
    // hour spent inside the pause below must not shorten that.
    EXPECT_NEAR(Save().GetHeartTimerTotalSeconds(), 360, 1);

    Save().StartHeartTimeProgressPause();
    player.StayAway(TimeSpan::FromMinutes(30));
    Save().FinishHeartTimeProgressPause();
    player.Frames();
    Restart();
    EXPECT_NEAR(Save().GetHeartTimerTotalSeconds(), 360, 1);

    // The rows build on each other, starting with no hearts and 6 minutes to go. After 31 minutes
    // the first 6 give one heart and the other 25 hold two whole spans of ten, which makes 3. The
    // 8 minutes add one more, and the last 45 would give several, but hearts end at 5.
    for (const auto& [minutes, hearts] : {std::pair{6 + 25, 3}, {8, 4}, {10 + 35, 5}}) {
        player.StayAway(TimeSpan::FromMinutes(minutes));
        Save().SetHeartTimerFinished();
        EXPECT_EQ(Save().PlayerHearts(), hearts);
        if (hearts < 5) {
            EXPECT_EQ(Save().GetHeartTimerTotalSeconds(), 600);
        }
    }
}

TEST_F(SaveTest, StoredValuesAreBroughtIntoRange) {
    // SaveData() stores plain text and so gets round the setters, which lets values in that the
    // game would not write itself.
    for (const auto& [key, value] : {std::pair{"PlayerHearts", "9"},
                                     {"SpinWheelAvailableSpins", "7"},
                                     {"PlayerLogInDateCount", "0"},
                                     {"SettingsMusicVolume", "1.5"},
                                     {"LevelTime.0.1", "12,5"},
                                     {"PlayerAccessoryHat", "8"},
                                     {"LatestAccessedWorld", "-1"},
                                     {"PlayerCoins", "2147483600"},
                                     {"ScreenVisitedShop", "TRUE"}}) {
        Save().SaveData(key, value);
    }
    Save().Initialize();
    // 2147483600 + 100 would pass the largest int by 53, so the sum has to stop at 2147483647
    // instead of turning negative.
    Save().AddPlayerCoins(100);
    EXPECT_EQ(Save().PlayerHearts(), 5);
    EXPECT_EQ(Save().SpinWheelAvailableSpins(), 2);
    EXPECT_EQ(Save().GetPlayerLogInDateCount(), -10);
    EXPECT_EQ(Save().SettingsMusicVolume(), 1);
    EXPECT_EQ(Save().GetLevelTime(1), 12.5f);
    EXPECT_EQ(Save().PlayerHatType(), EPlayerAccessoryHat::Invalid);
    EXPECT_EQ(Save().GetLatestAccessedWorld(), EWorldType::Natural);
    EXPECT_EQ(Save().PlayerCoins(), 2147483647);
    EXPECT_TRUE(Save().IsScreenVisitedShop());

    for (const char* key :
         {"PlayerHearts", "PlayerCoins", "PlayerDiamonds", "SpinWheelAvailableSpins", "PlayerLevel", "PlayerExp"}) {
        // Initialize() is not called again after this, so the lower limits must hold without it.
        // The coins count as 0 and not as -7 when 30 are added, which gives 30 and not 23. Level
        // and spins stop at 1, the others at 0.
        Save().SaveData(key, "-7");
    }
    Save().AddPlayerCoins(30);
    EXPECT_THAT((std::array{Save().PlayerHearts(), Save().PlayerCoins(), Save().PlayerDiamonds(),
                            Save().SpinWheelAvailableSpins(), Save().PlayerLevel(), Save().PlayerExp()}),
                testing::ElementsAre(0, 30, 0, 1, 1, 0));
}

TEST_F(SaveTest, TheLevelFollowsTheExperience) {
    PlayerDataManager::Instance()->ReadTable(R"([
        {"lvl": "1", "xp": "0", "diamonds": "0", "coins": "0"}, {"lvl": "2", "xp": "100", "diamonds": "0", "coins": "0"},
        {"lvl": "3", "xp": "300", "diamonds": "0", "coins": "0"}, {"lvl": "4", "xp": "600", "diamonds": "0", "coins": "0"}])");
    // Level 7 is not in the table, so it shows whether the stored level was replaced. 99 falls
    // below the second row and gives 1, 100 just reaches it, and 599 is still level 3. With no
    // experience, or with the 600 of the last row, the stored level stays.
    for (const auto& [exp, level] : {std::pair{0, 7}, {99, 1}, {100, 2}, {599, 3}, {600, 7}}) {
        Save().SavePlayerLevel(7);
        Save().SavePlayerExp(exp);
        Save().ValidatePlayerLevel();
        EXPECT_EQ(Save().PlayerLevel(), level) << exp;
    }
}

TEST_F(SaveTest, TheSecondSpinLocksTheWheel) {
    Save().DecreaseSpinWheelAvailableSpins();
    EXPECT_TRUE(Save().IsSpinWheelOpen());
    Save().DecreaseSpinWheelAvailableSpins();
    EXPECT_EQ(Save().GetSpinWheelWaitTicks(), 10 * TimeSpan::TicksPerMinute);
    // The count is back at 2 as soon as the wheel locks, so the ten-minute wait is what closes it
    // and not an empty count.
    EXPECT_EQ(Save().SpinWheelAvailableSpins(), 2);
    EXPECT_FALSE(Save().IsSpinWheelOpen());
}

TEST_F(SaveTest, AClockThatWasSetBackLengthensNoWait) {
    Save().RemovePlayerHearts(5);
    Save().ActivateHeartTimer();
    Save().LockDownSpinWheel();
    player.Frames();
    for (const bool isRestarted : {true, false}) {
        Save().ResetSongVideoAdTimer();
        // The clock goes back 3000 minutes, once with a restart and once in the running game. A
        // wait measured against the old time would grow by 180000 seconds; the heart timer must
        // stay at one span of 600, and the other two waits must be over.
        player.SetClock(Clock::UtcNow() - TimeSpan::FromMinutes(3000));
        player.Frames();
        if (isRestarted) Restart();
        Save().ActivateHeartTimer();  // as the hearts' counter does in each frame
        EXPECT_NEAR(Save().GetHeartTimerTotalSeconds(), 600, 1);
        EXPECT_TRUE(Save().IsSpinWheelOpen() && Save().IsSongVideoAdAvailable());
    }
}

TEST_F(SaveTest, TheGuidedPlayThroughResumesWhereItCan) {
    for (const auto& [stored, resumed] : {std::pair{"BackToHub", "BackToHub"},
                                          {"GoToSongs", "SelectHubIsland"},
                                          {"HubButtonLibrary", "Finished"},
                                          {"Elsewhere", "SelectHubIsland"}}) {
        Save().SaveData("Tutorial_FTUE_State", stored);
        Save().Initialize();
        EXPECT_EQ(Enum::Name(Save().TutorialState_FTUE()), resumed);
        // The replaced state is also written back under its key, so the next start finds a state
        // that can be resumed.
        EXPECT_EQ(Save().FetchData("Tutorial_FTUE_State"), resumed);
    }
}

TEST_F(SaveTest, WhoSkipsTheTutorialGetsItsInstrumentsAndIsNotSentBack) {
    GameController::Instance()->SkipFirstTimeFlow();
    Save().FixOldTutorialMapFlow();
    EXPECT_FALSE(Save().IsTutorialFirstTime());
    EXPECT_TRUE(Save().IsInstrumentPurchased("Piano_Upright"));

    // The counterpart: with FirstSong saved, the same call leaves the tutorial marked as a first
    // time. The result above therefore comes from the skipping.
    Save().SaveTutorial_FTUE(EFirstTimeUserExperience::FirstSong);
    Save().FixOldTutorialMapFlow();
    EXPECT_TRUE(Save().IsTutorialFirstTime());
}

TEST_F(SaveTest, ShownMessagesAreListedOnceAndStartAgainWhenAllWereShown) {
    InAppMessagesManager::Instance()->messageListCount = 3;
    // The second 7 must not count. Two different ids are fewer than the 3 messages, so the first
    // reset keeps the list; counted twice, 7 would have emptied it there. Id 1 is the third, and
    // the next reset starts over.
    for (const int id : {7, 12, 7}) Save().AddInAppMessageConsumed(id);
    Save().ResetInAppMessagesConsumed(false);
    EXPECT_EQ(Save().GetInAppMessagesConsumed(), "7,12");
    Save().AddInAppMessageConsumed(1);
    Save().ResetInAppMessagesConsumed(false);
    EXPECT_EQ(Save().GetInAppMessagesConsumed(), "");
}

TEST_F(SaveTest, SecretsOutliveARestartButAreNeitherInTheSaveNorInTheRecord) {
    Save().SavePlayerPassword("hush-2");
    Save().SaveSignInAppleRawNonce("hush-3");
    Save().SaveSignInAppleIdToken("hush-4");
    Save().SaveSignInAppleAccessToken("hush-5");
    RestartOnline();
    // Joining all five values in a fixed order lets one comparison find a lost, changed or swapped
    // secret.
    EXPECT_EQ(Save().GetSignInUserPassword() + Save().GetPlayerPassword() + Save().GetSignInAppleRawNonce() +
                  Save().GetSignInAppleIdToken() + Save().GetSignInAppleAccessToken(),
              Join(Password, "hush-2hush-3hush-4hush-5"));
    EXPECT_THAT(*Files::Read("preferences"), Not(testing::ContainsRegex("hush|do-re-mi")));
    EXPECT_THAT(testing::PrintToString(Record()), Not(testing::ContainsRegex("hush|do-re-mi|pupils")));
}

TEST_F(SaveTest, TheDevelopersToolsUnlockAPackAndEmptyTheSave) {
    GameController::Instance()->currentSongPackID = 1;
    Save().SetPuzzleState(1, 1, 0, LevelState::perfect);
    GameController::Instance()->isNewCustomSongPack = true;
    // With a count of 2 the first level keeps its better state, the second goes from locked to
    // unlocked, and the third lies beyond the pack and stays locked.
    GameController::Instance()->currentMySongLevelCount = 2;
    Save().UnlockCurrentSongPack();
    EXPECT_EQ(Save().GetPuzzleState(1, 1, 0), LevelState::perfect);
    EXPECT_EQ(Save().GetPuzzleState(1, 2, 0), LevelState::unlocked);
    EXPECT_EQ(Save().GetPuzzleState(1, 3, 0), LevelState::locked);

    Save().ResetPlayerProgress();
    Restart();
    // The matcher compares the whole set of keys, so a key that the reset forgets fails the test
    // just as a missing one does.
    EXPECT_THAT(Preferences::All(),
                UnorderedElementsAre(Key("Tutorial_FTUE_State"), Key("PuzzleState.1.1:0"), Key("PlayerLogInDate")));
}
