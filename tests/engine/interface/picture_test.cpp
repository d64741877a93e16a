/*
 * Draws a small interface and compares single pixels with the expected colours. One scene holds
 * faded groups, a partly filled bar, a pressed button, a masked gradient and a dimmer, and is
 * looked at first without the dimmer and then with it.
 */
#include "engine/drawing/camera.h"
#include "engine/interface/button.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/image.h"
#include "tests/driver/pixels.h"
#include "tests/engine/interface/interface_test.h"

namespace {
using InterfacePictureTest = InterfaceTest;

constexpr Color Red{1, 0, 0};

TEST_F(InterfacePictureTest, GroupsTintsMasksFillsAndTheDimmerShowAtAnyZoom) {
    Show(R"({"name": "Night", "RectTransform": {"anchor": "Stretch"}, "Image": {"color": "#000000"}},
        {"name": "Outer", "CanvasGroup": {"alpha": 0.5}, "children": [{"name": "Faded", "position": [-600, 0],
            "CanvasGroup": {"alpha": 0.5}, "RectTransform": {"size": [100, 100]}, "Image": {}}]},
        {"name": "Bar", "position": [-300, 0], "RectTransform": {"size": [200, 100]},
         "Image": {"color": "#ff0000", "fill": 0.25, "fillFrom": "Right"}},
        {"name": "Ok", "RectTransform": {"size": [100, 100]}, "Image": {}, "Button": {"target": "Canvas/Ok"}},
        {"name": "Window", "position": [300, 0], "RectTransform": {"size": [100, 100]}, "RectMask": {}, "children": [
            {"name": "View", "RectTransform": {"size": [300, 100]}, "Image": {}, "Gradient": {"top": "#ff0000"}}]},
        {"name": "Dimmer", "active": false, "position": [300, 0], "RectTransform": {"size": [120, 120]}, "Dimmer": {}})");
    // The camera changes after loading, and the canvas must still cover the same pixels.
    Camera::Main()->SetSize(17);
    Camera::Main()->Owner().SetPosition({40, -3});
    player.Press({960, 540});
    const Picture seen = player.Look();
    // Two groups of 0.5 leave a quarter of white. The bar spans 560 to 760 and its quarter from
    // the right starts at 710, between the samples 705 and 715. The mask keeps 1210 to 1310 of the
    // wider view, so 1315 is black.
    const std::tuple<int, int, Color> expected[] = {
        {360, 540, {0.25f, 0.25f, 0.25f}}, {705, 540, Color::Black()}, {715, 540, Red},
        {960, 540, {0.86f, 0.86f, 0.86f}}, {1260, 588, Red},           {1260, 491, Color::White()},
        {1315, 540, Color::Black()},       {1, 1, Color::Black()}};
    for (const auto& [x, y, color] : expected) EXPECT_THAT(seen.At(x, y), LooksLike(color)) << x << ", " << y;

    // Lifted first, so that 0.4 is what the dimmer leaves of white, without the tint of the press.
    player.Lift();
    player.Find("Dimmer").SetActive(true);
    const Picture dimmed = player.Look();
    EXPECT_THAT(dimmed.At(960, 540), LooksLike(Color{0.4f, 0.4f, 0.4f}));
    // The window lies inside the dimmer's rectangle and keeps its colour.
    EXPECT_THAT(dimmed.At(1260, 588), LooksLike(Red));
}
}  // namespace
