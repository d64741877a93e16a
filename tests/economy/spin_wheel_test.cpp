/*
 * Plays the prize wheel through taps on the hub and on the wheel's page, and compares the save
 * with what the screen shows. An open wheel allows two spins, then closes and locks, so tests that
 * want another round let ten minutes pass with StayAway. The winning field is read off the
 * picture, apart from the reward data it is checked against.
 */
#include "game/economy/wheel/spin_wheel.h"

#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/text.h"
#include "game/core/sound/music_manager.h"
#include "game/economy/currency_reward.h"
#include "tests/driver/game_test.h"
#include "tests/driver/picture_strip.h"
#include "tests/driver/recording.h"
#include "tests/driver/screen_check.h"

namespace {
class SpinWheelTest : public GameTest {
protected:
    static SpinWheel& Wheel() { return *SpinWheel::Instance(); }

    // Returns whether the tap opened the wheel, so a false result is how the tests see the lock.
    bool TapOnHub() {
        player.Wait(0.3f);
        player.Tap("Spin Wheel");
        player.Wait(0.3f);
        return Wheel().IsOpen();
    }

    void WaitFor(SpinWheel::EState state) {
        ASSERT_TRUE(player.WaitUntil([state] { return Wheel().State() == state; }, 8));
    }

    // Takes the amount text nearest to the pointer; its owner's parent is the field. There must be
    // at least one text, as std::ranges::min has no answer for an empty range.
    const Object& FieldUnderPointer() const {
        const Vector2 pointer = player.Find("Axle/Pointer").Position().XY();
        const auto distance = [&](const Text* amount) { return (amount->Owner().Position().XY() - pointer).Length(); };
        return *std::ranges::min(player.Find("Prize Wheel").GetAllInChildren<Text>(), {}, distance)->Owner().Parent();
    }
};

TEST_F(SpinWheelTest, ItStopsOnTheFieldThatItPays) {
    player.GoToHub();
    Wheel().rotationDuration = 0.3f;
    for (size_t chosen = 0; chosen < Wheel().rewardData.size(); ++chosen) {
        // With one probability at 1 and the rest at 0, the draw can end on just the chosen field.
        for (SpinWheelRewardData& prize : Wheel().rewardData) prize.probability = 0;
        Wheel().rewardData[chosen].probability = 1;
        player.StayAway(TimeSpan::FromMinutes(10));
        if (!Wheel().IsOpen()) ASSERT_TRUE(TapOnHub());
        const int coins = Save().PlayerCoins(), diamonds = Save().PlayerDiamonds();
        // Either pair of taps must pay one prize: odd indices hit the button twice, even ones a
        // field and then the button.
        player.Tap(chosen % 2 ? "Spin Button" : "Prize Wheel/Field/Coin");
        player.Tap("Spin Button");
        EXPECT_FALSE(player.CanTouch("Wheel Page/Back Button"));
        WaitFor(SpinWheel::EState::Reward);

        const CurrencyReward& reward = *CurrencyReward::Instance();
        player.Wait(1);
        const auto& pieces = Wheel().rewardData[chosen].type == EPriceType::Coins ? reward.coins : reward.diamonds;
        EXPECT_TRUE(pieces.effectBottom->goal->IsInside(Wheel().Owner())) << "they fly into a counter behind the wheel";

        const Object& field = FieldUnderPointer();
        const int shown = std::stoi(field.Child("Amount")->Get<Text>()->GetText());
        EXPECT_EQ(shown, Wheel().rewardData[chosen].amount);
        // The active icon tells the currency, and the other balance must not move: 50 beside a
        // coin means 50 more coins and 0 more diamonds.
        EXPECT_EQ(Save().PlayerCoins() - coins, field.Child("Coin")->IsActive() ? shown : 0);
        EXPECT_EQ(Save().PlayerDiamonds() - diamonds, field.Child("Diamond")->IsActive() ? shown : 0);
        WaitFor(SpinWheel::EState::Ready);
        // Index 0 is the first spin of a round and leaves the wheel open; index 1 is the second
        // and closes it.
        EXPECT_EQ(Wheel().IsOpen(), chosen % 2 == 0);
        EXPECT_EQ(TextOf(Wheel().IsOpen() ? "Wheel Coins/Value" : "Coin Counter/Value"), Join(Save().PlayerCoins()));
    }
}

TEST_F(SpinWheelTest, ItsLockSurvivesARestartAndAClockSetBackAndLastsOneWait) {
    player.GoToHub();
    ASSERT_TRUE(TapOnHub());
    for (int spin = 0; spin < 2; ++spin) {
        WaitFor(SpinWheel::EState::Ready);
        player.Tap("Spin Button");
        WaitFor(SpinWheel::EState::Reward);
    }
    player.Wait(1);
    player.Picture("spin_wheel_reward");
    const int coins = Save().PlayerCoins();
    // Stops in the middle of the reward: an equal balance after the restart shows that the prize
    // was already stored and is not paid twice.
    player.StopEngine();
    player.GoToHub();
    EXPECT_EQ(Save().PlayerCoins(), coins);
    EXPECT_FALSE(TapOnHub());

    player.SetClock(Clock::UtcNow() - TimeSpan::FromDays(3));
    EXPECT_FALSE(TapOnHub());
    // A lock kept as a fixed end time would now last three days more, yet ten minutes must be
    // enough.
    player.StayAway(TimeSpan::FromMinutes(10));
    EXPECT_TRUE(TapOnHub());
}

TEST_F(SpinWheelTest, ASpinThatAnotherDeviceHasUsedPaysNothing) {
    player.GoToHub();
    ASSERT_TRUE(TapOnHub());
    Save().LockDownSpinWheel();  // as its news brings it
    player.Tap("Spin Button");
    EXPECT_FALSE(Wheel().IsOpen());

    player.StayAway(TimeSpan::FromMinutes(10));
    ASSERT_TRUE(TapOnHub());
    player.Tap("Spin Button");
    // The lock arrives while the wheel turns, so the spin must end in LockDown instead of Reward.
    Save().LockDownSpinWheel();
    WaitFor(SpinWheel::EState::LockDown);
}

TEST_F(SpinWheelTest, ItTicksWhileItTurns) {
    player.GoToHub();
    ASSERT_TRUE(TapOnHub());
    MusicManager::Instance()->MusicFadeOut();
    player.Wait(3);
    SoundRecorder recorder;
    player.Tap("Spin Button");
    player.Wait(0.4f);
    // Drops what was heard around the tap, so that the next take holds one second of turning.
    recorder.Take();
    player.Wait(1);
    const Recording ticks = recorder.Take();
    EXPECT_GT(ticks.Level(), -32);
    EXPECT_LT(ticks.Peak(), 0.8f);
    PictureStrip(player, "spin_wheel_turn").Film(9, 0.55f);
}

TEST_F(SpinWheelTest, ItsScreenIsSoundAndLeadsBack) {
    for (const auto [width, height] : ScreenShapes) {
        player.StopEngine();
        player.SetScreen(width, height);
        player.GoToHub();
        ASSERT_TRUE(TapOnHub());
        ExpectSoundScreen(player, "spin_wheel");
        player.Tap("Wheel Page/Back Button");
        player.Wait(0.3f);
        EXPECT_TRUE(player.CanTouch("Settings Button"));
        EXPECT_TRUE(TapOnHub());
    }
}
}  // namespace
