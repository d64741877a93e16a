/*
 * Checks which colours the sky takes for a world and a level, and how many stars it gets. Both
 * tests load a few objects from JSON instead of a whole scene, and set the world, the level or the
 * screen before the sky reads them.
 */
#include "game/core/context/game_controller.h"
#include "game/world/sky/gradient_sky.h"
#include "game/world/sky/sky_manager.h"
#include "game/world/sky/sky_stars.h"
#include "tests/driver/core_test.h"

using SkyTest = CoreTest;

TEST_F(SkyTest, ALevelTakesTheEntryOfItsKindAndBothHalvesFadeTogether) {
    using enum ELevelType;
    player.LoadObjects(
        R"([{"name": "Top", "SpriteRenderer": {}, "GradientSky": {}}, {"name": "Bottom", "SpriteRenderer": {}, "GradientSky": {}},
        {"name": "Sky", "SkyManager": {"gradientSkyTop": "/Top", "gradientSkyBottom": "/Bottom"}}])");
    SkyManager& sky = *SkyManager::Instance();
    const auto red = [](float share) { return Color{share, 0, 0, 1}; };
    // Just the two outer colours carry the share, and they are the ones that the checks read back:
    // the top of the upper half and the bottom of the lower half.
    const auto entry = [&](ELevelType kind, float share) {
        return ColorWorldData{EWorldType::Pop, kind, {red(share), red(0), red(0), red(share)}};
    };
    Tuner::Instance()->worldColors = {entry(Chord, 0.25f), entry(RiverBasic, 0.5f), entry(Melody, 1)};
    GameController& game = *GameController::Instance();
    game.currentWorldType = EWorldType::Pop;
    // Chord has an entry of its own. RiverMelody has none and falls back to RiverBasic with 0.5,
    // and Empty falls back to Melody with 1.
    for (const auto& [level, share] : {std::pair(Empty, 1.f), {Chord, 0.25f}, {RiverMelody, 0.5f}}) {
        game.currentLevelType = level;
        sky.SetLevelColor();
        EXPECT_EQ(sky.gradientSkyTop->TopColor(), red(share));
    }
    // Without an entry the colour stays at the 0.5 of the last round. The fade then goes from 0.5
    // to 1, and after half of its one second it stands at 0.75.
    sky.SetHubSkyColor(EWorldType::Rock);  // has no entry
    sky.FadeToWorldColor(EWorldType::Pop, 1);
    player.Wait(0.5f);
    EXPECT_NEAR(sky.gradientSkyTop->TopColor().r, 0.75f, 0.02f);
    EXPECT_NEAR(sky.gradientSkyBottom->BottomColor().r, 0.75f, 0.02f);
}

TEST_F(SkyTest, HalfOfTheReferenceScreenGetsHalfOfTheStars) {
    player.SetScreen(2436, 1125);
    player.LoadObjects(R"([{"name": "Camera", "tag": "MainCamera", "Camera": {}},
        {"template": "scenery/hub/stars", "SkyStars": {"areaSizeVertical": 0.5, "starCountMultiplier": 1, "isAutoEnable": true}}])");
    const std::vector<Object*>& stars = player.Find("Stars").Children();
    EXPECT_EQ(stars.size(), 70u);
    EXPECT_TRUE(std::ranges::all_of(stars, [](const Object* star) { return star->IsActive() && star->Position().y >= 0; }));
}
