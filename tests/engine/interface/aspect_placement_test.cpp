/*
 * Checks how an object's position and scale follow the aspect of the screen. The tests load an
 * object, set screens of several widths and compare the placement with expected numbers, including
 * after a copy and a move of the object's own.
 */
#include "engine/interface/aspect_placement.h"

#include "tests/driver/engine_test.h"

namespace {
using AspectPlacementTest = EngineTest;

constexpr std::string_view Corner = R"([{ "name": "Corner", "position": [-9.6, 0], "scale": [-2, 2], "AspectPlacement": {
    "narrow": { "shift": [2.4, 0], "scale": [0.5, 0.5] }, "wide": { "shift": [-2.4, 0] }, "maxAspect": 2.4 } }])";
}  // namespace

TEST_F(AspectPlacementTest, BlendsByTheAspectAndComesBackFromAnySliver) {
    player.LoadObjects(Corner);
    Object& corner = player.Find("Corner");
    corner.Translate({0, 3});
    // At 16:9 nothing is added. "narrow" counts fully at 4:3, where -9.6 + 2.4 = -7.2, and half at
    // 1680, which gives -8.4. "wide" counts fully at 20:9, so 2520 adds 1.25 * -2.4 = -3. The
    // widths 9000 and 1 give the numbers of aspects 3 and 1, where the blend stops. Above
    // maxAspect the object is switched off.
    const struct {
        int width;
        float x, scale;
        bool isActive;
    } cases[] = {{1440, -7.2f, -1, true},   {1680, -8.4f, -1.5f, true}, {2520, -12.6f, -2, true},
                 {9000, -16.2f, -2, false}, {1, -5.4f, -0.25f, true},   {1920, -9.6f, -2, true}};
    for (const auto& [width, x, scale, isActive] : cases) {
        player.SetScreen(width, 1080);
        EXPECT_NEAR(corner.Position().x, x, 1e-3f) << width;
        EXPECT_NEAR(corner.LocalScale().x, scale, 1e-3f) << width;
        EXPECT_EQ(corner.IsActive(), isActive) << width;
    }
    // The Translate made before the changes of screen must survive them.
    EXPECT_EQ(corner.Position().y, 3);
}

TEST_F(AspectPlacementTest, APhonesPartComesOnTopOfThatOfTheShape) {
    player.LoadObjects(
        R"([{ "name": "Corner", "AspectPlacement": { "wide": { "shift": [1, 0] }, "phone": { "shift": [0, 2], "scale": [0.5, 0.5] } } }])");
    const Object& corner = player.Find("Corner");
    player.SetScreen(2400, 1080, 420);
    EXPECT_EQ(corner.Position().XY(), Vector2(1, 2));
    EXPECT_EQ(corner.LocalScale().x, 0.5f);
    player.SetScreen(2400, 1080);
    EXPECT_EQ(corner.Position().XY(), Vector2(1, 0));
    EXPECT_EQ(corner.LocalScale().x, 1);
}

TEST_F(AspectPlacementTest, ACopyIsNotMovedTwice) {
    player.SetScreen(1440, 1080);
    player.LoadObjects(Corner);
    // Shifting the copy once more would give -4.8.
    EXPECT_NEAR(Instantiate(player.Find("Corner")).Position().x, -7.2f, 1e-3f);
}
