#include "tests/core/save/save_fixture.h"
#include "tests/driver/game_test.h"

TEST_F(GameTest, AKilledGameComesBackAsItWas) {
    player.GoToHub();
    Save().RemovePlayerCoins(120);
    Save().SetAccessoryHatPurchased(EPlayerAccessoryHat::Crown, true);
    Save().RemovePlayerHearts(2);
    Save().ActivateHeartTimer();
    Save().SetPuzzleState(2, 3, 1, LevelState::completed);
    Save().SaveNoteFaceType(ENoteFaceType::NoteNumber);
    const DateTime heartDue = Clock::UtcNow() + TimeSpan::FromMinutes(10);
    player.Frames();
    player.StopEngine();

    player.StayAway(TimeSpan::FromMinutes(3));
    EXPECT_EQ(player.StartGame(), ESceneType::Hub);
    EXPECT_EQ(Save().PlayerCoins(), 380);
    EXPECT_TRUE(Save().IsAccessoryHatPurchased(EPlayerAccessoryHat::Crown));
    EXPECT_EQ(Save().PlayerHearts(), 3);
    EXPECT_NEAR(Save().GetHeartTimerTotalSeconds(), (heartDue - Clock::UtcNow()).TotalSeconds(), 1);
    EXPECT_EQ(Save().GetPuzzleState(2, 3, 1), LevelState::completed);
    EXPECT_EQ(Save().NoteFaceType(), ENoteFaceType::NoteNumber);
}
