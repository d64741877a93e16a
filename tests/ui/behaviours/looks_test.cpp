/*
 * Checks how things look and where they stand: colours and fades, drawing order, bent text,
 * placement by other objects, seasons and random variation. Tables of JSON fields with expected
 * results cover the behaviours that are set up and then read off, while those with calls of their
 * own have separate tests. Several checks depend on the exact frame, because a behaviour may act
 * on a later frame than the one in which it was loaded.
 */
#include <set>

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/sorting_group.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text/lettering.h"
#include "engine/interface/image.h"
#include "engine/interface/layout_group.h"
#include "engine/interface/rect_transform.h"
#include "game/concert/band/musician.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/ui/behaviours/color_fades.h"
#include "game/ui/behaviours/positioning.h"
#include "game/ui/behaviours/warp_text_effect.h"
#include "tests/ui/behaviours/behaviour_test.h"

constexpr Color Red{1, 0, 0}, Green{0, 1, 0};

TEST_F(BehaviourTest, WhatIsHiddenStopsBeingDrawnOnlyWhenItsFadeEnds) {
    auto& star = Make<ColorShowHide>(R"("SpriteRenderer": {"color": "#ff0000"}, "ColorShowHide": {"showColor": "#00ff00"})");
    const auto& sprite = *star.Get<SpriteRenderer>();
    EXPECT_EQ(sprite.color, Red.WithAlpha(0));
    // Show(true) has to arrive at once, since the fade that follows is expected to start from full
    // green.
    star.Show(true);
    star.Hide(false);
    player.Frames(15);
    // After 15 of 30 frames the colour is halfway from opaque green to clear red, which makes 0.5
    // in red, green and alpha.
    EXPECT_THAT(sprite.color, LooksLike(Color{0.5f, 0.5f, 0, 0.5f}));
    EXPECT_TRUE(sprite.IsOn());
    player.Frames(15);
    EXPECT_FALSE(sprite.IsOn());

    star.isManualUpdate = true;
    star.Show(false);
    // With manual updates passing frames must not advance the fade. If they did, fewer than 30
    // steps would be left below.
    player.Frames(60);
    EXPECT_TRUE(sprite.IsOn());
    // The count starts at 1 because the last call, which returns false, never enters the loop.
    int steps = 1;
    while (star.UpdateLogic()) ++steps;
    EXPECT_EQ(steps, 30);
    EXPECT_EQ(sprite.color, Green);
}

TEST_F(BehaviourTest, AFlashAlwaysEndsInTheMainColour) {
    for (const char* name : {"SmoothSpriteColor", "SmoothColor"}) {
        SCOPED_TRACE(name);
        Object& block = Make(Join(R"("SpriteRenderer": {}, ")", name, R"(": {"highlight": "#ff0000"})"));
        // One behaviour may tint the sprite and the other its material. The product is what is
        // seen, so the same check fits both.
        const auto shown = [&sprite = *block.Get<SpriteRenderer>()] { return sprite.color * sprite.material.color; };
        block.Send("SetMainColor", Green);
        block.Send("Highlight");
        EXPECT_EQ(shown(), Red);
        player.Frames(5);
        EXPECT_NEAR(shown().r, 0.5f, 0.2f);
        player.Frames(30);
        EXPECT_EQ(shown(), Green);

        block.Send("Highlight");
        // Switching the block off in mid-flash must restore the main colour at once, as no further
        // frame of the flash will run.
        block.SetActive(false);
        EXPECT_EQ(shown(), Green);
    }
}

TEST_F(BehaviourTest, LightsDealAllColoursWithoutRepeatingOne) {
    auto& lights = Make<ColorSwapper>(R"("SpriteRenderer": {},
        "ColorSwapper": {"colorSwapData": [{"renderer": ".", "colors": [[0, 0, 0], [0.5, 0, 0], [1, 0, 0]]}]})");
    const Color& color = lights.Get<SpriteRenderer>()->color;
    // The extra half second puts the samples between whole seconds, so that none falls on the
    // moment of a change.
    player.Frames(90);
    std::set<float> seen;
    for (int second = 0; second < 12; ++second) {
        const float before = color.r;
        player.Frames(60);
        // Twelve samples, none equal to the one before, rule out a colour following itself; the
        // set then shows that all three were used.
        EXPECT_NE(color.r, before);
        seen.insert(color.r);
    }
    EXPECT_EQ(seen.size(), 3u);
}

TEST_F(BehaviourTest, WhatStandsLowerIsDrawnInFront) {
    Make(R"("Musician": {}, "children": [
        {"name": "Owl", "position": [0, 0.25], "SpriteRenderer": {}, "YCorrespondsToSpriteDrawOrder": {}, "children": [
            {"name": "Head", "SortingGroup": {"order": 1}, "children": [{"name": "Eye", "SpriteRenderer": {"order": 7}}]}]}])");
    const auto orders = [&] {
        return std::array{player.Find<Renderer>("Owl").order, player.Find<Renderer>("Head").order,
                          player.Find<Renderer>("Eye").order};
    };
    player.Frames(3);
    // The first three frames leave the loaded orders alone, and the fourth sets them.
    EXPECT_EQ(orders(), (std::array{0, 1, 7}));
    player.Frames();
    // A height of 0.25 gives -50, and the head keeps its own order on top of that: -50 + 1 = -49.
    // The eye is sorted inside the head's group, so its 7 stays.
    EXPECT_EQ(orders(), (std::array{-50, -49, 7}));

    // On this scene the orders lie lower. At 200 a unit, as above, a height of -1 would give 200,
    // but -600 is expected.
    SceneLauncher::Instance()->currentSceneType = ESceneType::MapPop;
    player.Find("Owl").SetPosition({0, -1});
    player.Frames();
    EXPECT_EQ(orders(), (std::array{-600, -599, 7}));
}

TEST_F(BehaviourTest, WarpedTextFollowsItsCurveAlsoAfterAChange) {
    Make(R"("children": [
        {"name": "Camera", "tag": "MainCamera", "Camera": {"background": "#3a57bd"}},
        {"name": "Wave", "position": [0, 1], "WorldText": {"text": "Listen to the little bird", "fontSize": 130}, "WarpTextEffect": {}},
        {"name": "Canvas", "Canvas": {}, "children": [
            {"name": "Arch", "position": [0, -300], "Text": {"text": "Level complete!", "fontSize": 130, "color": "#ffc23d"},
             "WarpTextEffect": {"vertexCurve": [[0, 0, 12, 12], [0.5, 3], [1, 0, -12, -12]]}}]}])");
    player.Picture("warped_text");

    // Its 15 letters make a value of 1 a lift of 37.5; the middle one of three stands on the top of the arch.
    auto& arch = player.Find<Lettering>("Arch");
    arch.SetText("HHH");
    // The glyphs are copied before any frame runs, because the layout is about to be bent.
    const std::vector<Glyph> straight(arch.Layout().Glyphs().begin(), arch.Layout().Glyphs().end());
    // Further frames must not bend the text again on top of the last result, so the same lift is
    // expected three times.
    for (int frame = 0; frame < 3; ++frame) {
        player.Frames();
        const auto bent = arch.Layout().Glyphs();
        EXPECT_NEAR(bent[1].corners[0].y - straight[1].corners[0].y, 112.5f, 1);
        // The outer letters lean with the curve: the first rises towards its far corner and the
        // last falls.
        EXPECT_GT(bent[0].corners[3].y, bent[0].corners[0].y + 10);
        EXPECT_LT(bent[2].corners[3].y, bent[2].corners[0].y - 10);
    }
}

TEST_F(BehaviourTest, PlacesAndSizesFollowOtherObjects) {
    // End is at (10, 20) and is scaled to (2, 1.5), Start is at (-4, 0). An axis without a given
    // transform stays put, even if the offset names it: the first case ends at x = 0 and y = 20 +
    // 1. The centre of the area is (-4 + 10) / 2 = 3, and a uniform scale takes the smaller
    // factor, 1.5.
    const struct {
        const char* fields;
        Vector2 place, scale{1, 1};
    } cases[] = {
        {R"("PositionByGivenTransform": {"givenTransformY": "/End", "offset": [5, 1]})", {0, 21}},
        {R"("PositionByGivenTransformAndScreenAspect": {"givenTransformX": "/End", "screenAspectOffset": {"widescreen": [2, 0]}})",
         {12, 0}},
        {R"("PositionByGivenPlatformTransform": {"givenPositions": [{"aspectType": "Box", "givenPositionX": "/End"},
                {"aspectType": "WideScreen", "givenPositionX": "/Start", "offset": [1, 0]}]},
            "PositionByGivenTransform": {"isAutoStart": false, "givenTransformY": "/End"})",
         {-3, 0}},
        {R"("CenterToArea": {"areaBorderLeft": "/Start", "areaBorderRight": "/End", "enableHorizontal": true})", {3, 0}},
        {R"("CenterScaleSprite": {"parentSprite": "/End", "isUniformScale": true})", {}, {1.5f, 1.5f}},
        {R"("CenterScaleSprite": {"parentSprite": "/End", "freezeScaleY": true})", {}, {2, 1}},
    };
    for (const auto& [fields, place, scale] : cases) {
        const Object& thing = Make(fields);
        // The scale changes after loading but before the first frame, so it must still be taken
        // into account.
        player.Find("End").SetLocalScale({2, 1.5f, 1});
        player.Frames(6);
        player.Find("End").SetPosition({});  // too late
        player.Frames();
        EXPECT_THAT(thing.Position(), IsAbout(place.x, place.y)) << fields;
        EXPECT_THAT(thing.LocalScale(), IsAbout(scale.x, scale.y)) << fields;
    }
}

TEST_F(BehaviourTest, ASeasonEndsAsItsLastDateBegins) {
    // The clock is at noon. The 10th is already shown and the 20th no longer, so the end date
    // itself is excluded.
    for (const auto& [day, isShown] : {std::pair{9, false}, {10, true}, {19, true}, {20, false}}) {
        player.SetClock(*DateTime::From(2030, 12, day, 12));
        const Object& snow = Make(R"("TimeActiveElement": {"startTime": {"day": 10, "month": 12, "year": 2030},
                                                           "endTime": {"day": 20, "month": 12, "year": 2030}})");
        player.Frames();
        EXPECT_EQ(snow.IsActive(), isShown) << day;
    }
}

TEST_F(BehaviourTest, CopiesDifferWithinTheirRange) {
    using Thing = const Object&;
    // Gives 1 for the second picture and 0 for another one. A missing sprite gives -1, which falls
    // below the lowest allowed value and fails the case.
    static const auto isSecond = [](const Asset<Sprite>& sprite) -> float {
        return sprite ? sprite.Get() == Asset<Sprite>::Load("world/cloud_b").Get() : -1;
    };
    const struct {
        const char* fields;
        float (*measure)(Thing);
        float lowest = 0, highest = 1;
    } cases[] = {
        {R"("RandomScaleOnEnable": {"min": [1, 2, 1], "max": [1, 3, 1]})", [](Thing it) { return it.LocalScale().y; }, 2, 3},
        {R"("RandomUniformScaleOnEnable": {"min": 2, "max": 3})", [](Thing it) { return it.LocalScale().x; }, 2, 3},
        {R"("Animator": {"animation": "scenery/building"}, "RandomAnimSpeed": {"speedMin": 2, "speedMax": 3})",
         [](Thing it) { return it.Get<Animator>()->speed; }, 2, 3},
        {R"("template": "bird", "RandomAnimStartTime": {})", [](Thing it) { return it.Get<Animator>()->StateShare(); }},
        {R"("SpriteRenderer": {}, "RandomSpriteOnEnable": {"sprites": ["world/cloud_a", "world/cloud_b"]})",
         [](Thing it) { return isSecond(it.Get<SpriteRenderer>()->sprite); }},
        {R"("SetChildSpriteRandom": {"texture": ["world/cloud_a", "world/cloud_b"]}, "children": [{"SpriteRenderer": {}}])",
         [](Thing it) { return isSecond(it.GetInChildren<SpriteRenderer>()->material.mainTexture); }},
        {R"("SetChildActiveRandom": {"childObjects": ["Thing/A", "Thing/B"]}, "children": [{"name": "A"}, {"name": "B"}])",
         [](Thing it) { return it.Child("A")->IsActive() + 2.f * it.Child("B")->IsActive(); }, 1, 2},
    };
    for (const auto& [fields, measure, lowest, highest] : cases) {
        std::vector<float> seen;
        // Every sample comes from a newly made object, because the choice is made once per copy.
        while (seen.size() < 12) {
            Thing thing = Make(fields);
            player.Frames();
            seen.push_back(measure(thing));
        }
        const auto [least, most] = std::ranges::minmax(seen);
        // The spread also matters: where there are just two outcomes, a gap above 0.4 means that
        // both have come up. Twelve even picks would all agree about once in 2048 runs.
        EXPECT_TRUE(least >= lowest && most <= highest && most - least > 0.4f) << fields << ": " << least << " to " << most;
    }
}

TEST_F(BehaviourTest, AnImageIsHiddenUntilItHasShrunkWithItsFrame) {
    Object& frame = Make(R"("RectTransform": {"size": [200, 100]}, "children": [{"name": "Icon", "scale": 2, "Image": {},
        "CenterScaleImage": {"parentImage": "Thing", "scaleImages": ["Thing/Icon"], "isUniformScale": true}}])");
    // The width doubles and the height falls to a quarter. The smaller factor wins, so the icon's
    // own scale of 2 becomes 2 * 0.25 = 0.5.
    frame.Get<RectTransform>()->SetSize({400, 25});
    player.Frames();
    EXPECT_THAT(player.Find("Icon").LocalScale(), IsAbout(0.5f, 0.5f));
    // The new scale is there after one frame but the image shows a frame later, so the icon is
    // never seen at its old size.
    EXPECT_FALSE(player.Find<Image>("Icon").IsOn());
    player.Frames();
    EXPECT_TRUE(player.Find<Image>("Icon").IsOn());
}

TEST_F(BehaviourTest, ARowTakesTheSpacingOfItsScreenAndAddsUpItsPadding) {
    const auto& row = Make<LayoutGroup>(R"("RectTransform": {}, "LayoutGroup": {"direction": "Row"},
        "ListItemSpacingModifier": {}, "ListItemPaddingModifier": {})");
    row.Get<ListItemPaddingModifier>()->SetPaddingBoth(10);
    // The left padding adds to what both sides got: 10 + 5 = 15, while the right stays at 10.
    row.Get<ListItemPaddingModifier>()->SetPaddingLeft(5);
    player.Frames();
    EXPECT_EQ((std::array{row.Spacing(), row.Padding().left, row.Padding().right}), (std::array{-80.f, 15.f, 10.f}));
}

TEST_F(BehaviourTest, ABlockThatWasNeverActiveKeepsItsColourWhenItsFlashIsReset) {
    auto& block = Make<SmoothSpriteColor>(R"("active": false, "SpriteRenderer": {"color": "#ff0000"}, "SmoothSpriteColor": {})");
    // The block has been inactive since it was loaded, so a reset must not write a main colour
    // that was never set over the red.
    block.ResetHighlight();
    EXPECT_EQ(block.Get<SpriteRenderer>()->color, Red);
}
