/*
 * Draws small scenes of coloured squares and checks which of them is seen, how often a picture is
 * painted and what the batch holds. The helpers build JSON for a sheet or a sorting group, Show
 * loads it in a newly started engine, and SeenAt reads the colour at a place in the world.
 * Overlapping sheets make the order visible: whatever is drawn last gives the colour. Other tests
 * count quads, runs or painted pictures instead, since leaving out work must not change what is
 * seen.
 */
#include "engine/drawing/graphics_card.h"
#include "engine/drawing/quad.h"
#include "engine/drawing/still_scenery.h"
#include "tests/engine/drawing/drawing_fixture.h"

namespace {
// A square of 4 × 4 units.
std::string Sheet(std::string_view color, std::string_view fields = "", std::string_view objectFields = "") {
    // Fields go into the Quad and objectFields into the object around it. When they are empty, a
    // comma stays before the closing brace, which the loader has to accept.
    return Join(R"({"name": "Sheet", "Quad": {"size": [4, 4], "material": {"color": ")", color, "\"}, ", fields, "}, ",
                objectFields, "}");
}
std::string RedSheet(std::string_view fields = "", std::string_view objectFields = "") {
    return Sheet("#ff0000", fields, objectFields);
}
std::string BlueSheet(std::string_view fields = "", std::string_view objectFields = "") {
    return Sheet("#0000ff", fields, objectFields);
}
std::string Group(std::string_view fields, std::string_view children) {
    return Join(R"({"name": "Group", "SortingGroup": {)", fields, R"(}, "children": [)", children, "]}");
}

// Fills the screen through one camera, as a canvas does.
struct Curtain : Renderer {
    Ref<Camera> camera;
    // Two units each way while it has a camera, so a test can look past its edge at what lies
    // behind.
    Rect Bounds() const override { return {{-1, -1}, {1, 1}}; }

protected:
    void OnCreate() override { ShowOnlyThrough(camera); }
    void Draw(Batch& batch) override { batch.AddRect(Bounds(), Green); }
};
}  // namespace
COMPONENT(Curtain, Renderer, camera)

TEST_F(DrawingTest, LayerThenOrderThenDepthThenTreeDecideWhatIsInFront) {
    // Red must win each pair, mostly against a rule of lower rank: a layer beats an order of
    // 70000, and an order beats depth. Inside a group, order counts among its members alone, so
    // blue's 99 in a group of order 1 loses to red's 2. In the last pair red's own layer places
    // it, though its group names none.
    const std::pair<std::string, std::string> redInFront[] = {
        {BlueSheet(), RedSheet()},
        {RedSheet("", R"("position": [0, 0, -0.5])"), BlueSheet()},
        {RedSheet("", R"("position": [0, 0, 2])"), BlueSheet("", R"("position": [0, 0, 3])")},
        {RedSheet(R"("order": -40000)", R"("position": [0, 0, 9])"), BlueSheet(R"("order": -40001)")},
        {RedSheet(R"("layer": "Middle", "order": -9)"), BlueSheet(R"("layer": "Background_05", "order": 70000)")},
        {RedSheet(R"("order": 2)"), Group(R"("order": 1)", BlueSheet(R"("order": 99)"))},
        {Group(R"("layer": "Middle")", RedSheet(R"("order": -5)")), BlueSheet(R"("order": 99)")},
        {Group("", Join(RedSheet(R"("order": 2)"), ",", Group(R"("order": 1)", BlueSheet(R"("order": 99)")))),
         BlueSheet(R"("order": -1)")},
        {Group("", RedSheet(R"("layer": "Foreground_01")")), BlueSheet(R"("layer": "Middle")")},
    };
    for (const auto& [first, second] : redInFront) {
        Show(Join(first, ",", second));
        EXPECT_THAT(SeenAt({}), LooksLike(Red)) << first << second;
    }
}

TEST_F(DrawingTest, TheOrderFollowsChangesOfTheTree) {
    Show(Join(Group(R"("order": 5)", RedSheet()), ",", BlueSheet(R"("order": 1)")));
    Object &group = player.Find("Group"), &red = *group.Child("Sheet");
    EXPECT_THAT(SeenAt({}), LooksLike(Red));
    red.SetParent(nullptr);
    // Out of the group red has its own order 0 and falls behind blue's 1.
    EXPECT_THAT(SeenAt({}), LooksLike(Blue));
    red.SetParent(&group);
    EXPECT_THAT(SeenAt({}), LooksLike(Red));
    group.Get<SortingGroup>()->Remove();
    // Without the SortingGroup the 5 is gone, and red's own 0 counts again although it still has
    // its parent.
    EXPECT_THAT(SeenAt({}), LooksLike(Blue));
    red.Get<Quad>()->order = 1;
    // Both sheets now have order 1 and the same depth, so the place in the tree decides; moving
    // the parent last takes red along.
    group.PlaceLast();
    EXPECT_THAT(SeenAt({}), LooksLike(Red));
    red.Get<Quad>()->SetOn(false);
    EXPECT_THAT(SeenAt({}), LooksLike(Blue));
}

TEST_F(DrawingTest, CamerasDrawOverEachOtherAndCanvasesOnlyThroughTheirOwn) {
    // Editor looks at x = 100, so the blue sheet at 105 shows up at 5 in the main camera's view.
    // Its null background leaves the red sheet below visible. Fader sees no layer and can show
    // just the curtain bound to it.
    Show(Join(RedSheet(), ",", BlueSheet("", R"("position": [105, 0])"), R"(,
        {"name": "Editor", "position": [100, 0], "Camera": {"size": 5, "depth": 1, "background": null}},
        {"name": "Fader", "Camera": {"size": 5, "depth": 2, "background": null, "sees": [], "on": false}},
        {"name": "Curtain", "Curtain": {"camera": "Fader"}})"));
    EXPECT_THAT(SeenAt({0, 0}), LooksLike(Red));
    EXPECT_THAT(SeenAt({5, 0}), LooksLike(Blue));

    // Editor now wipes out the main camera's picture. Fader comes later by its depth and adds the
    // curtain, which ends at x = 1, so 1.5 stays white.
    player.Find<Camera>("Editor").background = White;
    player.Find<Camera>("Fader").SetOn(true);
    EXPECT_THAT(SeenAt({0, 0}), LooksLike(Green));
    EXPECT_THAT(SeenAt({1.5f, 0}), LooksLike(White));

    player.Find("Fader").Destroy();
    // With its camera gone the curtain is expected to cover the whole screen, even near the corner
    // and far outside its own two units.
    EXPECT_THAT(SeenAt({9, 4}), LooksLike(Green));
}

TEST_F(DrawingTest, ACameraAnswersFromItsPresentValuesAndDrawsAsItAnswers) {
    Show(RedSheet("", R"("position": [30, 14], "scale": [0.25, 0.25])"));
    Camera& camera = *Camera::Main();
    int changes = 0;
    camera.onSizeChanged.Add(&changes, [&] { ++changes; });
    camera.SetSize(10);
    // The same size again must not call the listener, so one change is counted, not two.
    camera.SetSize(10);
    camera.Owner().SetPosition({24, 10, -10});
    EXPECT_EQ(changes, 1);
    // Size is half the height: 10 gives a view of 40 × 20 units on 200 × 100 pixels. Around (24,
    // 10) the lower left is then (4, 0), and (30, 14) lies at pixel (26 × 5, 14 × 5) = (130, 70).
    EXPECT_EQ(camera.ScreenToWorld({0, 0}), (Vector2{4, 0}));
    EXPECT_EQ(camera.WorldToViewport({44, 20}), (Vector2{1, 1}));
    EXPECT_THAT(player.Look().At(130, 70), LooksLike(Red));

    camera.Owner().SetAngle(30);
    // SeenAt finds its pixel through the camera's own answer, so this fails if the turned camera
    // draws differently from what it says.
    EXPECT_THAT(SeenAt({30, 14}), LooksLike(Red));
    EXPECT_LT(Distance(camera.ScreenToWorld(camera.WorldToScreen({30, 14})), {30, 14}), 1e-4);

    player.LoadObjects("[]", "Next");
    EXPECT_EQ(Camera::Main(), nullptr);
}

TEST_F(DrawingTest, WhatIsOutOfSightIsLeftOutAndOnePageIsOneRun) {
    Show(R"({"name": "Block", "SpriteRenderer": {"sprite": "puzzle/paper_1"}})");
    for (int index = 1; index < 100; ++index)
        Instantiate(player.Find("Block"), {.position = Vector3(index < 10 ? index : 20 + index, 0)});
    // The view ends at x = 10. The block at 0 and its copies at 1 to 9 are inside, while the other
    // 90 start at 30. One shared page lets the ten be drawn in a single run.
    EXPECT_EQ(Triangles().Quads().size(), 10u);
    EXPECT_EQ(Triangles().Runs().size(), 1u);
}

TEST_F(DrawingTest, StillSceneryIsKeptUntilAnythingAboutItChanges) {
    Show(Join(R"({"name": "Sky", "StillScenery": {"order": 1}, "children": [
            {"name": "Ring", "SpriteRenderer": {"sprite": "world/sky_ring", "color": "#ffcc8880"}},
            {"name": "Cloud", "position": [3, 2], "scale": [3, 3], "SpriteRenderer": {"sprite": "world/cloud_a"}}]},)",
              BlueSheet(), ",", RedSheet(R"("order": 2)", R"("position": [4, 0])")));
    const auto& scenery = player.Find<StillScenery>("Sky");
    // Each entry touches something the kept picture depends on: a colour, a sprite, the camera,
    // the screen or the tree. The first, empty one covers the start.
    const std::function<void()> changes[] = {
        [] {},
        [&] { player.Find<SpriteRenderer>("Ring").color = Green.WithAlpha(0.5f); },
        [&] { player.Find<SpriteRenderer>("Cloud").sprite = Quarters(); },
        [] {
            Camera::Main()->Owner().SetPosition({1, 1});
        },
        [] { Screen::Set(260, 100, 96); },
        [&] { player.Find("Cloud").Destroy(); },
    };
    for (const auto& change : changes) {
        change();
        // Taken right after the change, this picture must come from the sprites themselves; it is
        // the measure for the kept one below.
        const Picture fresh = player.Look();
        EXPECT_FALSE(scenery.ShowsKeptPicture());
        player.Frames(4, Engine::EPicture::Draw);
        EXPECT_TRUE(scenery.ShowsKeptPicture());
        // The kept picture counts as one quad, beside the blue sheet behind it and the red one in
        // front.
        EXPECT_EQ(Triangles().Quads().size(), 3u);
        EXPECT_LT(Difference(player.Look(), fresh), 0.015f);
    }
    // 7200 pictures, two minutes at 60 a second, in which the ring itself is not drawn and its
    // pages could pass for idle.
    for (int picture = 0; picture < 2 * 60 * 60; ++picture) Triangles(), GraphicsCard::DropIdlePages();
    EXPECT_GT(GraphicsCard::LoadedPages(), 0) << "the ring's pages must be there when the camera moves again";
}

TEST_F(DrawingTest, APictureThatEqualsTheLastIsNotPaintedAgain) {
    Show(RedSheet());
    // Counts over five frames, so a change that caused repainting in each of them would give 5
    // instead of 1.
    const auto paintedAfter = [this](const std::function<void()>& change) {
        const int64_t before = Drawing::PaintedPictures();
        change();
        player.Frames(5, Engine::EPicture::Draw);
        return Drawing::PaintedPictures() - before;
    };
    Quad& sheet = player.Find<Quad>("Sheet");
    EXPECT_EQ(paintedAfter([] {}), 1);
    EXPECT_EQ(paintedAfter([] {}), 0);
    EXPECT_EQ(paintedAfter([&] { sheet.material.color = Blue; }), 1);
    EXPECT_EQ(paintedAfter([&] { sheet.Owner().SetPositionXY({0.5f, 0}); }), 1);
    EXPECT_EQ(paintedAfter([] { Camera::Main()->background = Green; }), 1);
    EXPECT_EQ(paintedAfter(Drawing::PaintAnew), 1) << "another window lay over it";
}

TEST_F(DrawingTest, AScreenOfOnePixelAndSizesOfNothingDoNoHarm) {
    // Flat gathers the degenerate cases: a scale of 0, a line with a repeated point, a sprite
    // without width and a mask on the same object.
    Show(R"({"name": "Sky", "StillScenery": {}, "Quad": {"size": [99, 99]}},
        {"name": "Flat", "scale": [0, 0, 0], "SpriteMask": {"upperRadius": 1}, "LineRenderer": {"points": [[0, 0], [0, 0], [1, 0]]},
         "SpriteRenderer": {"sprite": "ui/panel", "size": [0, 3], "mask": "Flat"}})");
    Screen::Set(1, 1, 96);
    player.Frames(5, Engine::EPicture::Draw);
    EXPECT_THAT(player.Look().At(0, 0), LooksLike(White));
    // A view of no height has nothing to divide by; the result must be plain black.
    Camera::Main()->SetSize(0);
    EXPECT_THAT(player.Look().At(0, 0), LooksLike(Black));
}
