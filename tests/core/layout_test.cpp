/*
 * Loads small scenes from JSON on simulated screens and checks what the aspect, platform and zoom
 * behaviours make of an object's size, position and scale. The screen or platform is set before
 * the scene that depends on it is loaded, and frames are run where a behaviour needs time to act.
 * A table drives the cases of a single box, while two more tests cover switching objects,
 * following the camera and telling phones from tablets.
 */
#include "engine/drawing/camera.h"
#include "engine/drawing/picture.h"
#include "engine/interface/image.h"
#include "engine/interface/rect_transform.h"
#include "tests/driver/core_test.h"

using ScreenAspectTest = CoreTest;

TEST_F(ScreenAspectTest, EachBehaviourTakesTheValuesOfItsScreen) {
    // The expected values default to those of an untouched box, so a row names only what changes.
    // A row without them says that the behaviour must leave the box alone, as the WideScreen
    // offset does at 1200 by 900. In the first row a factor of 2 without the vertical part turns
    // 100 by 50 into 200 by 50.
    const struct {
        int width;  // of 900 high
        const char* behaviour;
        Vector2 size = {100, 50}, position = {}, scale = {1, 1};
    } cases[] = {
        {1200, R"("ScreenAspectRectSizeScale": { "scale": { "box": 2 }, "isVerticalScale": false })", {200, 50}},
        {2100, R"("ScreenAspectRectSizeScale": { "scale": { "iphoneX": 3 } })", {300, 150}},
        {2100, R"("ScreenAspectScale": { "scale": { "iphoneX": 3, "sonyXperia": 4 } })", {100, 50}, {}, {4, 4}},
        {1440, R"("ScreenAspectRectSize": { "size": { "custom": [7, 8] }, "isEnableSizeX": false })", {100, 8}},
        {2100, R"("ScreenAspectDimension": { "dimension": { "iphoneX": [7, 8], "sonyXperia": [9, 9] } })", {7, 8}},
        {2100, R"("ScreenAspectOffset": { "offset": { "sonyXperia": [5, 6] }, "isSonyXperiaOffset": true })", {100, 50}, {5, 6}},
        {1600,
         R"("ScreenAspectTransform": { "screenAspect": "WideScreen", "offset": [5, 6], "isCanvasElement": true })",
         {100, 50},
         {5, 6}},
        {1200, R"("ScreenAspectTransform": { "screenAspect": "WideScreen", "offset": [5, 6], "isCanvasElement": true })"},
        {1600,
         R"("ScreenAspectTransformBounds": { "screenAspectBounds": [ { "aspectType": "Box", "isWidth": true },
                  { "aspectType": "WideScreen", "height": 9, "isHeight": true, "offsetX": 3, "isOffsetX": true } ] })",
         {100, 9},
         {3, 0}},
        {1600, R"("PlatformTransform": { "offset": [5, 6], "isCanvasElement": true, "isIOSTransform": true })"},
        {1900, R"("ScaleUI": { "isReverseScale": true })", {100, 50}, {}, {1.2f, 1.2f}},
    };
    for (const auto& [width, behaviour, size, position, scale] : cases) {
        SCOPED_TRACE(behaviour);
        player.SetScreen(width, 900);
        player.LoadObjects(Join(R"([ { "name": "Box", "RectTransform": { "size": [100, 50] }, )", behaviour, " } ]"),
                           Join("Case", Time::FrameCount()));
        player.Frames(2);
        Object& box = player.Find("Box");
        // Both pointers are made before the loop body runs, so the copy is taken from a box that
        // is already changed and not yet destroyed. Scaled again, the copy in the first case would
        // be 400 wide instead of 200.
        for (Object* placed : {&box, &Instantiate(box)}) {  // a copy is not changed once more
            player.Frames();
            EXPECT_EQ(placed->Get<RectTransform>()->Size(), size);
            EXPECT_EQ(placed->Get<RectTransform>()->AnchoredPosition(), position);
            EXPECT_EQ(placed->LocalScale().XY(), scale);
            placed->Destroy();
        }
    }
}

TEST_F(ScreenAspectTest, APickerShowsOneBundleAndABackgroundFollowsTheZoom) {
    // Wide starts inactive and Square active, so the picker has to flip both.
    player.LoadObjects(R"([
        { "name": "Camera", "tag": "MainCamera", "Camera": {} }, { "name": "Square" }, { "name": "Wide", "active": false },
        { "name": "Background", "BackgroundScaling": { "scaleMultiplierX": 2, "scaleMultiplierY": 3 },
          "ScreenAspectPicker": { "objectData": [ { "screenAspect": "WideScreen", "objectBundle": ["Wide"] },
                                                  { "screenAspect": "Box", "objectBundle": ["Square"] } ] } } ])");
    player.Frames();
    // The size changes after a first frame, so the background must follow a later zoom too: 4
    // times 2 and 4 times 3 give 8 and 12.
    player.Find<Camera>("Camera").SetSize(4);
    player.Frames();
    EXPECT_TRUE(player.Find("Wide").IsActive() && !player.Find("Square").IsActive());
    EXPECT_EQ(player.Find("Background").LocalScale(), Vector3(8, 12, 1));
}

TEST_F(ScreenAspectTest, APhoneAndATabletEachTakeOnlyTheirOwnFactor) {
    // The diagonal of 1920 by 1080 is about 2203 pixels, which makes 5 inches at 440 dpi and 11
    // inches at 200 dpi.
    const std::tuple<EPlatform, float, float> devices[] = {
        {EPlatform::Android, 440, 2}, {EPlatform::Android, 200, 3}, {EPlatform::Desktop, 200, 1}};
    for (const auto& [platform, dpi, factor] : devices) {
        player.settings.platform = platform;
        player.SetScreen(1920, 1080, dpi);
        player.StartEngine();
        player.LoadObjects(R"([ { "name": "Box", "ScreenAspectScale": { "extraScalePhone": 2, "extraScaleTablet": 3,
                                  "enableExtraScalePhone": true, "enableExtraScaleTablet": true } } ])");
        EXPECT_EQ(player.Find("Box").LocalScale().x, factor) << dpi;
    }
}
