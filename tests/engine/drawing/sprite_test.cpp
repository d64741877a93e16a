/*
 * Draws small scenes and checks the pictures at chosen points, by white area or by difference; the
 * later tests follow how texture pages are loaded, chosen and dropped. Each test loads objects
 * from JSON, adjusts components and then draws. Expected numbers rest on 200 by 100 pixels, 10 to
 * a unit, with the origin in the middle, unless a test changes the camera. A camera's size is half
 * the height it shows. Quarters() is expected to be red and green above, blue and white below.
 */
#include "engine/drawing/bounds.h"
#include "engine/drawing/graphics_card.h"
#include "engine/drawing/line_renderer.h"
#include "engine/drawing/quad.h"
#include "engine/drawing/sprite_mask.h"
#include "engine/drawing/unseen_parts.h"
#include "tests/engine/drawing/drawing_fixture.h"

namespace {
// In pixels, of what is white on black.
float WhiteArea(const Picture& picture) {
    float area = 0;
    // Green stands for all channels. A half covered pixel adds 0.5, which makes this finer than
    // counting pixels.
    for (const Color color : picture.Colors()) area += color.g;
    return area;
}
}  // namespace

TEST_F(DrawingTest, FlipsNegativeScalesAndHalfTurnsMirrorASprite) {
    // What has to show in the upper left. A quarter turn to the left brings the upper right,
    // green, there; a half turn about y and flipX cancel out.
    const std::tuple<const char*, const char*, Color> upperLeft[] = {
        {"", "", Red},
        {"", R"("flipX": true)", Green},
        {"", R"("flipY": true)", Blue},
        {R"("scale": [-40, 40],)", "", Green},
        {R"("rotation": [0, 180, 0],)", "", Green},
        {R"("rotation": [0, 180, 0],)", R"("flipX": true)", Red},
        {R"("rotation": [0, 0, 90],)", "", Green},
    };
    for (const auto& [object, renderer, color] : upperLeft) {
        Show(Join(R"({"name": "Sprite",)", object, R"("SpriteRenderer": {)", renderer, "}}"));
        player.Find<SpriteRenderer>("Sprite").sprite = Quarters();
        // At scale 40 a point 4 units out is still inside its quarter. It is y that is asked, as x
        // is negative there.
        const float away = player.Find("Sprite").LocalScale().y > 1 ? 4 : 1;
        EXPECT_THAT(SeenAt({-away, away}), LooksLike(color)) << object << renderer;
    }
}

TEST_F(DrawingTest, WhitePaperOnWhiteHasNoDarkRim) {
    Show(R"({"name": "Atlas", "rotation": 17, "scale": [4, 4], "SpriteRenderer": {"sprite": "ui/paper", "color": "#ffffff80"}},
            {"name": "Bytes", "rotation": 17, "position": [6, 0], "SpriteRenderer": {}})");
    Picture dot(3, 3);
    dot.Set(1, 1, White);
    player.Find<SpriteRenderer>("Bytes").sprite = Sprite::FromBytes(dot.ToPng(), 1);
    EXPECT_THAT(SeenAt({0, 0}), LooksLike(Color{0.5f, 0.5f, 0.5f}));
    EXPECT_GT(SeenAt({6, 0}).g, 0.8f);
    // On white, white paint of any clearness has to vanish, soft edges included. The two checks
    // before show that something was painted at all.
    Camera::Main()->background = White;
    EXPECT_LT(Difference(player.Look(), Picture(200, 100, White)), 0.01f);
}

TEST_F(DrawingTest, TilesSlicesAndCutPartsShowNoSeamsAtAnyZoom) {
    Show(R"({"name": "Tile", "SpriteRenderer": {"sprite": "puzzle/floor_universal"}},
            {"name": "Paper", "position": [0, 50], "SpriteRenderer": {"sprite": "ui/paper", "size": [3, 2], "color": "#ffffff80"}},
            {"name": "Cut", "position": [0, 100], "SpriteRenderer": {"color": "#ffffff80"}})");
    // The renderer holds this same asset, so the pieces replaced below are the ones drawn. They
    // meet at pixel 8 of 16, the middle of the object.
    const Asset<Sprite> cut = player.Find<SpriteRenderer>("Cut").sprite = Sprite::FromPicture(Picture(16, 16, White), 4);
    const auto page = cut->levels[0].pieces[0].texture;
    cut->levels[0].pieces = {{page, {{0, 0}, {8, 16}}, {{0, 0}, {0.5f, 1}}}, {page, {{8, 0}, {16, 16}}, {{0.5f, 0}, {1, 1}}}};
    const Rect tile = player.Find<SpriteRenderer>("Tile").Bounds();
    Instantiate(player.Find("Tile"), {.position = Vector3(tile.Width(), 0)});
    const Vector2 joints[] = {{tile.max.x, tile.min.y + tile.Height() / 4}, {0.9f, 50.4f}, {0, 100}};
    for (const Vector2 joint : joints) {
        for (const float size : {0.31f, 0.5f, 1.07f, 2.3f}) {
            Camera::Main()->SetSize(size);
            // The shift keeps the joint from lying exactly on a pixel edge: at size 0.31 a unit
            // has 161 pixels, so 0.003 is about half a pixel.
            Camera::Main()->Owner().SetPosition(joint + Vector2{0.003f, 0.001f});
            // Whatever shines through, or is painted twice, makes the background count differently there.
            Camera::Main()->background = Black;
            const Picture dark = player.Look();
            Camera::Main()->background = White;
            const Picture light = player.Look();
            // The share of the background that shows: 0 under opaque paint, 0.5 under half clear
            // paint. A second coat would make that 0.25, and a gap would bring it nearer to 1.
            const auto clearness = [&](int x, int y) { return light.At(x, y).g - dark.At(x, y).g; };
            for (int step = -3; step <= 3; ++step) {
                EXPECT_NEAR(clearness(100 + step, 50 + step), clearness(96, 46), 0.02f) << joint.y << " at size " << size;
            }
        }
    }
}

TEST_F(DrawingTest, ASlicedSpriteKeepsItsCornersAndRunsFromColourToColour) {
    Show(R"({"name": "Paper", "SpriteRenderer": {"sprite": "ui/paper", "size": [16, 8], "corner": 0}})");
    auto& paper = player.Find<SpriteRenderer>("Paper");
    for (const float corner : {0.f, 200.f, 400.f, 9999.f}) {
        paper.corner = corner;
        // Ten units of `corner` make a pixel here, up to half the height, 40 pixels. Four round
        // corners take (4 - Pi) * radius * radius from the box: for 200 that is 20 pixels and 343
        // of 12800.
        const float radius = std::min(corner / 10, 40.f);
        EXPECT_NEAR(WhiteArea(player.Look()), 160 * 80 - (4 - Pi) * radius * radius, 30) << corner;
    }
    paper.color = Red;
    paper.bottomColor = Blue;
    // The sprite spans -4 to 4, so 2 is three quarters of the way up to red.
    EXPECT_THAT(SeenAt({0, 2}), LooksLike(Color{0.75f, 0, 0.25f}));
    EXPECT_THAT(SeenAt({0, -3.9f}), LooksLike(Blue));
}

TEST_F(DrawingTest, AMaskIsTheFillOfABar) {
    Show(R"({"name": "Mask", "position": [-2, 0], "SpriteMask": {"size": [4, 9], "pivot": [0, 0.5]}},
            {"name": "Bar", "SpriteRenderer": {"mask": "Mask"}})");
    player.Find<SpriteRenderer>("Bar").sprite = Quarters();
    // From its pivot on the left at -2 the mask now reaches -2 + 4 * 0.75 = 1. The bar must be cut
    // there, not squeezed, so green still shows up to that point.
    player.Find("Mask").SetLocalScale({0.75f, 1, 0});
    const Picture picture = player.Look();
    EXPECT_THAT(At(picture, {-0.3f, 1}), LooksLike(Red));
    EXPECT_THAT(At(picture, {0.95f, 1}), LooksLike(Green));
    EXPECT_THAT(At(picture, {1.05f, 1}), LooksLike(Black));
    player.Find("Mask").SetLocalScale({0, 1, 0});
    EXPECT_THAT(SeenAt({-1, 1}), LooksLike(Black));
}

TEST_F(DrawingTest, RoundCutOutsAreSmoothAndNestInTurnedAndMirroredMasks) {
    Show(R"({"name": "Outer", "SpriteMask": {"size": [50, 50], "pivot": [0, 0.5], "on": false}, "SortingGroup": {"mask": "Outer"},
             "children": [{"name": "Disc", "SpriteMask": {"size": [8, 8], "upperRadius": 4, "lowerRadius": 4},
                           "Quad": {"size": [30, 30], "mask": "Outer/Disc"}}]})");
    // The quad is larger than the picture, so the white shape is the mask's alone: a disc with a
    // radius of 4 units, 40 pixels.
    const Picture disc = player.Look();
    EXPECT_NEAR(WhiteArea(disc), Pi * 40 * 40, 20);
    // The rim is about 251 pixels long; a hard edge would leave hardly any grey on it.
    EXPECT_GT(std::ranges::count_if(disc.Colors(), [](Color color) { return color.g > 0.1f && color.g < 0.9f; }), 150);

    // With the pivot on its side, Outer ends in a line through the disc's centre and so halves it.
    // Mirrored first and then turned by 45, it keeps the lower left.
    player.Find<SpriteMask>("Outer").SetOn(true);
    player.Find("Outer").SetAngle(45);
    player.Find("Outer").SetLocalScale({-1, 1});
    EXPECT_NEAR(WhiteArea(player.Look()), Pi * 40 * 40 / 2, 40);
    EXPECT_THAT(SeenAt({-1, -1}), LooksLike(White));

    // The upper corners become square, so the half that shows is a quarter disc and a square of 40
    // by 40.
    player.Find<SpriteMask>("Disc").upperRadius = 0;
    EXPECT_NEAR(WhiteArea(player.Look()), Pi * 40 * 40 / 4 + 40 * 40, 40);
}

TEST_F(DrawingTest, ALineKeepsItsWeightWhereverItLiesAndRunsFromEndToEnd) {
    Show(R"({"name": "Line", "LineRenderer": {"points": [[-5, 0], [5, 0]]}})");
    auto& line = player.Find<LineRenderer>("Line");
    for (const float width : {0.04f, 0.15f, 1.f}) {
        for (const float y : {0.f, 0.03f, 0.05f}) {
            line.SetWidth(width);
            line.Owner().SetPosition({0, y});
            // The line is 100 pixels long and 10 * width thick. The thinnest has only 0.4 pixels
            // and still must add up to 40 white ones, pale but not lost.
            EXPECT_NEAR(WhiteArea(player.Look()), 100 * width * 10, 3) << width << " at " << y;
        }
    }
    // In world space the owner's place must not move the points. The width is still 1 from the
    // loop, so (3.3, -3.3) lies within the outer side of the bend, halfway along the 12 units.
    line.isInWorldSpace = true;
    line.Owner().SetPosition({99, 99});
    line.points = {{-3, -3}, {3, -3}, {3, 3}};
    line.startColor = Red;
    line.endColor = Blue;
    EXPECT_THAT(SeenAt({3.3f, -3.3f}), LooksLike(Color{0.5f, 0, 0.5f}));
    EXPECT_THAT(SeenAt({3, 2.9f}), LooksLike(Blue));
}

TEST_F(DrawingTest, AQuadShowsItsOwnMaterial) {
    Show(R"({"name": "Sky", "Quad": {"size": [4, 4], "material": {"topColor": "#ff0000", "bottomColor": "#0000ff"}}})");
    // The copy has a material of its own, so changing it must leave the first quad alone. At y 1,
    // three quarters up, alpha 0.5 over black halves 0.75 green and 0.25 blue.
    Material& copy = Instantiate(player.Find("Sky"), {.position = Vector3(6, 0)}).Get<Quad>()->material;
    copy.SetColor("_TopColor", Green);
    copy.SetFloat("_Alpha", 0.5f);
    EXPECT_THAT(SeenAt({0, 1}), LooksLike(Color{0.75f, 0, 0.25f}));
    EXPECT_THAT(SeenAt({6, 1}), LooksLike(Color{0, 0.375f, 0.125f}));

    // The offset is added to the place in the texture, which then wraps: (4.5, 1) lies at (0.125,
    // 0.75) of the quad, moves to (1.375, 0.25) and reads (0.375, 0.25), the blue quarter.
    copy = {.mainTexture = Quarters(), .offset = {1.25f, -0.5f}};
    EXPECT_THAT(SeenAt({4.5f, 1}), LooksLike(Blue));
    EXPECT_THAT(SeenAt({6, -1}), LooksLike(Green));
    EXPECT_THAT(SeenAt({7.5f, -1}), LooksLike(Red));
}

TEST_F(DrawingTest, WhatIsClearOrHiddenIsNotPaintedAndThePictureStaysTheSame) {
    Show(R"({"name": "Sky", "Quad": {"size": [99, 99]}},
        {"name": "Far", "position": [-7, 1], "scale": 2.5, "SpriteRenderer": {"sprite": "puzzle/hill_a", "color": "#ff0000"}},
        {"name": "Sun", "position": [8, -4], "scale": [-1, -0.8], "SpriteRenderer": {"sprite": "world/sky_ring", "color": "#00ff00"}},
        {"name": "Near", "position": [9, -1], "scale": [-3, 2], "SpriteRenderer": {"sprite": "puzzle/hill_b", "color": "#0000ff"}},
        {"name": "Mist", "position": [-9, 0], "scale": 2, "SpriteRenderer": {"sprite": "puzzle/hill_a", "color": "#ffffff80"}})");
    const auto screensPainted = [] {
        Batch batch;
        Drawing::Build(batch);
        UnseenParts unseen;
        float pixels = 0;
        for (const Batch::Quad& quad : unseen.Without(batch).Quads()) {
            // Corners 0 and 2 are opposite, but in a mirrored sprite 0 need not be the lower left
            // one. Growing an empty rect puts them in order.
            const Rect whole = Including({quad[0].position, quad[0].position}, quad[2].position);
            const Rect shown = Intersection(whole, {{}, Screen::Size()});
            pixels += shown.Width() * shown.Height();
        }
        return pixels / (Screen::Width() * Screen::Height());
    };
    const Picture cut = player.Look();
    const float whenCut = screensPainted();
    // Too small a turn to see. It gives the cost without any cutting, against which `whenCut` is
    // held.
    for (const char* name : {"Sky", "Far", "Sun", "Near", "Mist"}) player.Find(name).SetLocalRotation(Quaternion::AboutZ(0.001f));
    EXPECT_LT(Difference(player.Look(), cut), 0.02f);  // what is turned is painted whole
    EXPECT_LT(whenCut, screensPainted() * 0.7f);
}

TEST_F(DrawingTest, PagesComeWithTheSizeThatIsDrawnAndGoWhenUnused) {
    Show(R"({"name": "Block", "SpriteRenderer": {"sprite": "puzzle/paper_1"}})");
    player.Frames(2);
    EXPECT_EQ(GraphicsCard::LoadedPages(), 0);

    const Sprite& sprite = *player.Find<SpriteRenderer>("Block").sprite;
    for (const Sprite::Level& level : sprite.levels) {
        // Makes one pixel of this level one screen pixel. With 100 pixels per unit and scale 0.5,
        // size 1 shows 2 units on 100 pixels, 50 to a unit.
        Camera::Main()->SetSize(50 / sprite.pixelsPerUnit / level.scale);
        EXPECT_EQ(Triangles().Runs()[0].texture, level.pieces[0].texture.get()) << level.scale;
    }
    const Picture first = player.Look();
    EXPECT_EQ(GraphicsCard::LoadedPages(), 1);
    for (int picture = 0; picture < 2 * 60 * 60; ++picture) GraphicsCard::DropIdlePages();
    EXPECT_EQ(GraphicsCard::LoadedPages(), 0);
    EXPECT_EQ(Difference(player.Look(), first), 0);

    player.Find("Block").Destroy();
    player.Frames();
    // `sprite` refers into the asset, so it must not be used from here on.
    Assets::DropUnused();
    EXPECT_EQ(GraphicsCard::LoadedPages(), 0);
}

TEST_F(DrawingTest, InPlayAZoomShowsAnotherSizeUntilItsPageIsRead) {
    Show(R"({"name": "Block", "SpriteRenderer": {"sprite": "puzzle/paper_1"}})");
    player.Look();
    const Sprite& sprite = *player.Find<SpriteRenderer>("Block").sprite;
    Camera::Main()->SetSize(0.01f);
    Batch batch;
    batch.waitsForPages = false;
    // As nothing waits, each build has to pick a page that is ready, until the one wanted this
    // close, that of levels[0], is there. Only that ends the loop.
    do {
        GraphicsCard::UploadPages(GraphicsCard::EUpload::NextRead);
        Drawing::Build(batch);
        ASSERT_TRUE(batch.Runs()[0].texture->IsReady());
    } while (batch.Runs()[0].texture != sprite.levels[0].pieces[0].texture.get());
}

TEST_F(DrawingTest, InPlayANewSpriteWaitsOnlyForItsSmallestPage) {
    Show(R"({"name": "Block", "scale": 4, "SpriteRenderer": {"sprite": "puzzle/paper_1"}})");
    Camera::Main()->SetSize(0.01f);
    Batch batch;
    batch.waitsForPages = false;
    Drawing::Build(batch);
    const auto& levels = player.Find<SpriteRenderer>("Block").sprite->levels;
    const bool wasReadAtOnce = levels.front().pieces[0].texture->IsReady();  // where this thread was held up
    EXPECT_EQ(batch.Runs()[0].texture, (wasReadAtOnce ? levels.front() : levels.back()).pieces[0].texture.get());
}

TEST_F(DrawingTest, WhatIsWrittenIntoATextureShowsInTheNextPicture) {
    Show(R"({"name": "Letters", "SpriteRenderer": {}})");
    const Asset<Sprite> sprite = player.Find<SpriteRenderer>("Letters").sprite = Quarters();
    player.Look();
    Texture& texture = *sprite->levels[0].pieces[0].texture;
    // Places count in pixels from the upper left: 100 pixels in rows of 10 from (20, 30) show
    // around (0.5, -1.5). The texture has been drawn once already, so a later change is what is
    // tested.
    texture.Write(20, 30, 10, std::vector(100, Rgba::Premultiplied(Red)));
    texture.Write(0, 0, 10, std::vector(100, Rgba::Premultiplied(Blue)));
    const Picture picture = player.Look();
    EXPECT_THAT(At(picture, {0.5f, -1.5f}), LooksLike(Red));
    EXPECT_THAT(At(picture, {-1.5f, 1.5f}), LooksLike(Blue));
    EXPECT_THAT(At(picture, {1.5f, -1.5f}), LooksLike(White));
}
