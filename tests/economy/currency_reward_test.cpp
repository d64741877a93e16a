/*
 * Tests the reward overlay, which shows won coins or diamonds and counts the player's counter up
 * to the new balance. SetUp makes a bare counter named Balance and gives it to the shared
 * CurrencyReward, so that tests can read the count as plain text. They follow a reward through its
 * life: the count, a tap that skips it, and its end by itself, by a key or by force. The last one
 * wires a separate CurrencyRewardSingle by hand.
 */
#include "game/economy/currency_reward.h"

#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/economy/currency_panel.h"
#include "game/puzzle/screen/effect_screen_fireworks.h"
#include "game/puzzle/screen/effect_screen_glitter.h"
#include "game/ui/behaviours/single_scale.h"
#include "game/ui/popups/pop_up_faders.h"
#include "tests/driver/effect_watch.h"
#include "tests/driver/game_test.h"
#include "tests/driver/picture_strip.h"
#include "tests/driver/screen_check.h"

namespace {
class CurrencyRewardTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player.GoTo(ESceneType::MapPop);
        // Removing all but 100 coins gives a fixed start: of 130 coins, 30 are taken. The balances
        // expected below, such as 112 or 125, build on it.
        SaveManager::Instance()->RemovePlayerCoins(SaveManager::Instance()->PlayerCoins() - 100);
        Text &balance = Object::Create("Balance").AddComponent<Text>(), &prize = Object::Create("Prize").AddComponent<Text>();
        balance.Owner().AddComponent<CurrencyPanelCoins>().textCurrency = &balance;
        prize.Owner().AddComponent<CurrencyRewardItem>().textRewardValue = &prize;
        player.Frames();
        Reward().SetCurrencyPanels({&player.Find<CurrencyPanel>("Balance")}, {});
    }

    static CurrencyReward& Reward() { return *CurrencyReward::Instance(); }
    static bool IsWorldListening() { return GUIController::Instance()->IsEnabledInputController(); }
};
}  // namespace

TEST_F(CurrencyRewardTest, CountersCountUpAndTheRewardGoesByItself) {
    // The coins go into the save first, and the reward then counts the display up to them: 112 is
    // near the middle of the way from 100 to 125.
    SaveManager::Instance()->AddPlayerCoins(25);
    Reward().ShowRewardBoth(3, 25);
    player.Wait(1.5f);
    EXPECT_EQ(TextOf("Box/Coins/Plate/Amount"), "+25");
    EXPECT_EQ(TextOf("Balance"), "112");
    EXPECT_FALSE(IsWorldListening());
    ExpectSoundAtEveryShape(player, "currency_reward");
    // The two waits bracket the end: the reward is still there 1.8 seconds after the screen check
    // and gone 0.4 seconds later.
    player.Wait(1.8f);
    EXPECT_TRUE(Reward().IsActive());
    player.Wait(0.4f);
    EXPECT_FALSE(Reward().IsActive());
    EXPECT_EQ(TextOf("Balance"), "125");
    EXPECT_TRUE(IsWorldListening() && player.CanTouch("Home Button"));
}

TEST_F(CurrencyRewardTest, CoinsFlyIntoTheCounterThatIsSeen) {
    player.RestartGame();
    player.GoTo(ESceneType::MapPop);
    // No panel is handed over after the restart, so the coins have to take the map's own counter
    // as their goal.
    Reward().ShowRewardCoins(50);
    PictureStrip(player, "coins_fly").Film(8, 0.25f);
    const ParticleSystem& coins = *Reward().coins.effectTop;
    ASSERT_TRUE(coins.goal);
    EXPECT_EQ(coins.goal, player.Find("Coin Counter").Child("Picture"));
}

TEST_F(CurrencyRewardTest, ATapSkipsTheCount) {
    SaveManager::Instance()->AddPlayerCoins(50);
    Reward().ShowRewardCoins(50);
    // Early enough that the count is still under way. The tap must bring the full 150, and the
    // later look makes sure that the rest isn't added on top.
    player.Wait(0.35f);
    player.TapAt({100, 100});
    EXPECT_EQ(TextOf("Balance"), "150");
    player.Wait(3);
    EXPECT_EQ(TextOf("Balance"), "150");
}

TEST_F(CurrencyRewardTest, AWonChallengeStaysWithFireworksUntilAKey) {
    Reward().ShowRewardDiamonds(9, "9 / 9", CurrencyReward::EVisualStyle::YouWonBig);
    player.Wait(6);
    const CachePuzzleEffects& effects = *CachePuzzleEffects::Instance();
    EXPECT_GT(effects.ShownCount(EffectType::FireworksBig) + effects.ShownCount(EffectType::FireworksSmall), 0);
    ExpectSoundAtEveryShape(player, "currency_reward_challenge");
    player.PressKey(EKey::Space);
    player.Wait(0.5f);
    EXPECT_FALSE(Reward().IsActive() || EffectScreenFireworks::Instance()->IsActive());
}

TEST_F(CurrencyRewardTest, ItsFireworksBurnOverAPausedGameAndEndWhenItIsClosedByForce) {
    // Nothing resumes the game in this test, so the fireworks must both burn and die away while it
    // is paused.
    Time::Pause();
    Reward().ShowRewardCoins(9, "", CurrencyReward::EVisualStyle::YouWonBig);
    player.Wait(2);
    EffectWatch watch;
    watch.Look();
    EXPECT_THAT(watch.Seen(), testing::Contains("Dots"));
    Reward().ForceClose();
    player.Wait(2);
    const CachePuzzleEffects& effects = *CachePuzzleEffects::Instance();
    EXPECT_EQ(effects.ShownCount(EffectType::FireworksBig) + effects.ShownCount(EffectType::FireworksSmall), 0);
}

TEST_F(CurrencyRewardTest, AResultRoundsHalvesToEvenAndAHiddenCounterStands) {
    auto& prize = player.Find<CurrencyRewardItem>("Prize");
    prize.markerFirst = "+";
    prize.SetValueIncrease(5);
    prize.ActivateValueIncrease(1);
    // Half of the second has passed, so the value stands at 2.5, which goes to the even 2 and not
    // to 3.
    player.Frames(30);
    EXPECT_EQ(TextOf("Prize"), "+2");
    prize.Skip();
    EXPECT_EQ(TextOf("Prize"), "+5");

    auto& balance = player.Find<CurrencyPanel>("Balance");
    // A change that arrives while the counter is hidden is dropped, not put off: 0.2 seconds after
    // its return, twice the length of the count, it still reads 100.
    balance.Owner().SetActive(false);
    balance.SetIncrementalChange(10, 0.1f);
    balance.Owner().SetActive(true);
    player.Wait(0.2f);
    EXPECT_EQ(TextOf("Balance"), "100");
}

TEST_F(CurrencyRewardTest, AScreensOwnRewardCountsItsOwnCounterOverItsOwnFader) {
    Object& canvas = Object::Create("Own Canvas").AddComponent<Canvas>().Owner();
    auto* fader = Instantiate("kit/fader", {&canvas})->Get<PopUpFaderSingle>().Get();
    Object& box = *Instantiate("currency_reward", {&canvas})->Child("Box");
    auto& own = box.Parent()->AddComponent<CurrencyRewardSingle>();
    own.popUpFader = fader, own.effectScreenGlitter = EffectSongLevelResultsGlitter::Instance().Get();
    own.currencyPanelCoins = &player.Find<CurrencyPanel>("Balance");
    own.containerScaler = box.Get<SingleScale>(), own.clickCatcher = box.Parent()->Child("Click Catcher")->Get<Image>();
    own.leftPosition = own.centerPosition = own.rightPosition = box.Child("Center");
    for (const auto& [group, object] : {std::pair{&own.coins, box.Child("Coins")}, {&own.diamonds, box.Child("Diamonds")}}) {
        ParticleSystem* pieces = object->GetInChildren<ParticleSystem>();
        *group = {object, object->Child("Plate/Amount")->Get<Text>(), pieces, pieces};
    }
    player.Frames();

    SaveManager::Instance()->AddPlayerCoins(10);
    own.ShowRewardCoins(10);
    // Half of the 10 coins have been counted by now. The fader stays and the world gets no input
    // until the reward is over, at most 2.1 seconds later.
    player.Wait(2);
    EXPECT_EQ(TextOf("Balance"), "105");
    EXPECT_TRUE(fader->IsShowing() && !IsWorldListening());
    player.Wait(2.1f);
    EXPECT_TRUE(!fader->IsShowing() && IsWorldListening() && !own.IsActive());
}
