/*
 * Checks where rectangles end up as screens, cameras, parents, sprites and layout groups change.
 * Rectangle and Local look an object up by name, and the tests compare its size or position with
 * numbers derived from a canvas 1080 units high whose width follows the aspect. Some read the
 * result at once, others after a frame or an explicit Layout::Update, depending on when the value
 * has to be up to date.
 */
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite.h"
#include "engine/interface/canvas.h"
#include "engine/interface/image.h"
#include "engine/interface/layout.h"
#include "engine/interface/layout_group.h"
#include "engine/interface/text.h"
#include "engine/interface/touch_area.h"
#include "engine/physics/physics.h"
#include "tests/engine/interface/interface_test.h"

namespace {
class RectangleTest : public InterfaceTest {
protected:
    RectTransform& Rectangle(std::string_view name) { return player.Find<RectTransform>(name); }
    Vector3 Local(std::string_view name) { return player.Find(name).LocalPosition(); }
};

TEST_F(RectangleTest, AnchorsFollowTheScreenAlsoWhileInactive) {
    Show(R"({"name": "Page", "active": false, "RectTransform": {"anchor": "Stretch", "margins": [316, 40, 170, 0]}, "children": [
        {"name": "Close", "position": [-22, -22], "RectTransform": {"anchor": "TopRight", "size": [96, 96]}}]})");
    for (const auto& [width, height] : {std::pair(1920, 1080), {1024, 768}, {1, 1}, {2400, 1080}}) {
        player.SetScreen(width, height);
        // Half the canvas width: 960 at 1920 by 1080, 720 at 1024 by 768. The margins are left,
        // right, top and bottom, so the width loses 316 + 40 = 356 and the height 170. Close sits
        // 40 + 22 = 62 from the right edge, and 100 canvas units make one world unit.
        const float half = 540.f * static_cast<float>(width) / static_cast<float>(height);
        EXPECT_THAT(player.Find("Close").Position(), IsAt((half - 62) / 100, 3.48f)) << width;
        EXPECT_THAT(Rectangle("Page").Size(), IsAt(2 * half - 356, 910));
    }
    EXPECT_EQ(Rectangle("Close").AnchoredPosition(), Vector2(-22, -22));
    EXPECT_EQ(Rectangle("Page").Margins(), Edges(316, 40, 170, 0));
}

TEST_F(RectangleTest, WorldPositionsAreTrueAndWritableAtOnceAtEveryZoom) {
    Show(
        R"({"name": "Pause", "position": [100, -100], "RectTransform": {"anchor": "TopLeft", "size": [100, 100]}, "TouchArea": {}})");
    // Now 540 / 10.8 = 50 canvas units make one world unit. Pause is at 100 - 960 = -860, so its x
    // is 50 - 17.2 = 32.8, and its right edge lies at 33.8, between the two points probed.
    Camera::Main()->SetSize(10.8f);
    Camera::Main()->Owner().SetPosition({50, 10, -10});
    EXPECT_THAT(player.Find("Pause").Position(), IsAt(32.8f, 18.8f));
    EXPECT_TRUE(Physics::At({33.7f, 18.8f}, LayerMask::Of({"UI"})));
    EXPECT_FALSE(Physics::At({33.9f, 18.8f}, LayerMask::Of({"UI"})));

    player.Find("Pause").SetPositionXY({50, 10});
    EXPECT_THAT(Rectangle("Pause").AnchoredPosition(), IsAt(960, -540));
    // The offset of 960 from the left edge stays: -720 + 960 = 240.
    player.SetScreen(1440, 1080);
    EXPECT_THAT(Local("Pause"), IsAt(240, 0));
}

TEST_F(RectangleTest, ASharedCanvasOutlivesCamerasAndFindsTheNextOne) {
    player.LoadObjects(R"([{"name": "Shared", "Canvas": {}, "children": [{"name": "Ok", "position": [300, 0], "Button": {},
        "RectTransform": {"size": [100, 100]}}]}])",
                       "Common");
    // In each round the button is tapped without a camera and then with one at x = 7. At size 3 it
    // sits at 7 + 3 * 300 / 540 = 8.67, and its pixel is 960 + 300 = 1260 once the camera is gone.
    for (const int size : {3, 9}) {
        EXPECT_TRUE(player.Tap("Ok"));
        player.LoadObjects(Join(R"([{"name": "Eye", "tag": "MainCamera", "position": [7, 0], "Camera": {"size": )", size, "}}]"),
                           Join("Level", size));
        player.Frames();
        EXPECT_THAT(player.Find("Ok").Position(), IsAt(7 + static_cast<float>(size) * 300 / 540, 0));
        EXPECT_TRUE(player.Tap("Ok"));
        player.Find("Eye").Destroy();
        player.Frames();
        EXPECT_THAT(player.PixelOf("Ok"), IsAt(1260, 540));
    }
}

TEST_F(RectangleTest, CopiesAndMovesKeepWhatTheyAreToldToKeep) {
    player.WriteContent("templates/badge.json", R"({"name": "Badge", "active": false, "position": [-10, 0],
        "RectTransform": {"anchor": "Right", "size": [20, 20]}})");
    Show(R"({"name": "Small", "RectTransform": {"size": [200, 200]}}, {"name": "Large", "RectTransform": {"size": [800, 200]}})");
    Object &small = player.Find("Small"), &large = player.Find("Large");

    // The right edge of `small` is at 100, so -10 gives 90; in `large` it is 400 - 10 = 390.
    Object& badge = *Instantiate("badge", {&small});
    EXPECT_THAT(badge.LocalPosition(), IsAt(90, 0));
    ResetFromTemplate(badge, *Asset<Template>::Load("badge"));
    EXPECT_THAT(badge.LocalPosition(), IsAt(90, 0));
    EXPECT_THAT(Instantiate(badge, {&large}).LocalPosition(), IsAt(390, 0));
    EXPECT_THAT(Instantiate("badge", {&large, Vector3(1, 2)})->Position(), IsAt(1, 2));
    badge.SetParent(&large, EKeep::LocalValues);
    EXPECT_THAT(badge.LocalPosition(), IsAt(390, 0));
    // Both parents share a centre, so the local position stays; measured from the edge of `small`
    // it is 390 - 100 = 290.
    badge.SetParent(&small, EKeep::WorldPlacement);
    EXPECT_THAT(badge.LocalPosition(), IsAt(390, 0));
    EXPECT_THAT(badge.Get<RectTransform>()->AnchoredPosition(), IsAt(290, 0));
}

TEST_F(RectangleTest, ASpriteGivesSizeAndPivotUntilOneIsNamed) {
    Show(R"({"name": "Icon", "RectTransform": {}, "Image": {}})");
    const auto sprite = [](Vector2 size) { return std::make_shared<Sprite>(Sprite{.size = size, .pivot = {0.25f, 0}}); };
    player.Find<Image>("Icon").SetSprite(sprite({80, 40}));
    EXPECT_EQ(Rectangle("Icon").LocalRect(), Rect({-20, 0}, {60, 40}));
    // Naming a width fixes the size at 40 by 40, so the larger sprite no longer changes it; a
    // quarter of 40 then lies left of the pivot.
    Rectangle("Icon").SetWidth(40);
    player.Find<Image>("Icon").SetSprite(sprite({500, 500}));
    EXPECT_EQ(Rectangle("Icon").LocalRect(), Rect({-10, 0}, {30, 40}));
}

TEST_F(RectangleTest, GroupsLineUpWhatIsActiveAndFreezeWhileOff) {
    Show(R"({"name": "Row", "RectTransform": {"size": [0, 100], "pivot": [0, 0.5]}, "SizeFitter": {"width": true},
        "LayoutGroup": {"direction": "Row", "spacing": -10, "padding": [5, 15, 0, 0], "align": [0, 1]}, "children": [
        {"name": "Paper", "RectTransform": {"anchor": "Stretch", "ignoresLayout": true}},
        {"name": "A", "RectTransform": {"size": [100, 40]}}, {"name": "B", "RectTransform": {"size": [60, 40]}},
        {"name": "C", "RectTransform": {"size": [40, 40], "anchor": "Right", "pivot": [0, 0]}}]})");
    // A spans 5 to 105. The spacing of -10 starts B at 95 and C at 145, which reads as its left
    // edge because its pivot is 0. The row is 200 + 20 of padding - 20 of overlap = 200 wide, and
    // Paper fills it without taking a place.
    EXPECT_THAT(Local("A"), IsAt(55, 30));
    EXPECT_THAT(Local("C"), IsAt(145, 10));
    EXPECT_EQ(Rectangle("Paper").Width(), 200);

    player.Find("A").SetActive(false);
    Layout::Update();
    EXPECT_THAT(Local("C"), IsAt(55, 10));

    player.Find<LayoutGroup>("Row").SetOn(false);
    player.Find<SizeFitter>("Row").SetOn(false);
    // The gap stays while the group is off; C moves to 5 once it is on again.
    player.Find("B").Destroy();
    player.Frames();
    EXPECT_THAT(Local("C"), IsAt(55, 10));
    player.Find<LayoutGroup>("Row").SetOn(true);
    player.Frames();
    EXPECT_THAT(Local("C"), IsAt(5, 10));
}

TEST_F(RectangleTest, WidthsGoDownAndHeightsOfWrappedTextsComeUpInOneLayout) {
    Show(R"({"name": "Bubble", "RectTransform": {"size": [900, 0]}, "LayoutGroup": {"stretch": true, "padding": 20},
        "SizeFitter": {"height": true}, "children": [
        {"name": "Words", "Text": {"text": "Listen", "wrap": true}, "SizeFitter": {"height": true}},
        {"name": "Ok", "RectTransform": {"size": [0, 100]}}]})");
    Text& words = player.Find<Text>("Words");
    const float oneLine = Rectangle("Bubble").Height();
    words.SetText("Listen to the bird, then put the blocks where they belong");
    Rectangle("Bubble").SetWidth(400);
    // One update has to hand the new width down, wrap the text at 400 - 40 = 360 and then carry
    // its height up to the bubble.
    Layout::Update();
    EXPECT_GE(words.Layout().LineCount(), 3);
    EXPECT_GT(Rectangle("Bubble").Height(), oneLine + 72);
    // The 140 are 100 for Ok and twice the padding of 20.
    EXPECT_NEAR(Rectangle("Bubble").Height(), words.RenderedHeight() + 140, 0.1f);
    EXPECT_NEAR(Rectangle("Ok").WorldRect().max.y, Rectangle("Words").WorldRect().min.y, 0.001f);
}
}  // namespace
