/*
 * Gives the drawing tests a small black stage and ways to read it. Show loads objects beside a
 * main camera; after that a test asks for the colour at a world position or for the batch that
 * would be drawn. Camera::Main() has to exist for the colour lookups.
 */
#pragma once

#include "engine/device/screen.h"
#include "engine/drawing/batch.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/sprite_renderer.h"
#include "tests/driver/engine_test.h"
#include "tests/driver/pixels.h"

inline constexpr Color Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1}, Black = Color::Black(), White = Color::White();

// A black screen of 200 × 100 pixels on which a unit has 10.
class DrawingTest : public EngineTest {
protected:
    // Restarts the engine, so nothing of an earlier scene is left and pointers into it must not be
    // used any more.
    void Show(std::string_view objects) {
        player.StartEngine();
        Screen::Set(200, 100, 96);
        player.LoadObjects(Join(R"([{"name": "Camera", "tag": "MainCamera", "Camera": {"size": 5}}, )", objects, "]"));
    }

    // Converts with the camera as it is now, so the picture must have been taken from the same
    // view.
    static Color At(const Picture& picture, Vector2 world) {
        const Vector2 pixel = Camera::Main()->WorldToScreen(world);
        return picture.At(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    }
    Color SeenAt(Vector2 world) { return At(player.Look(), world); }

    // 4 × 4 units: red upper left, green upper right, blue lower left, white lower right.
    static Asset<Sprite> Quarters() {
        Picture picture(40, 40);
        for (int y = 0; y < 40; ++y) {
            for (int x = 0; x < 40; ++x) picture.Set(x, y, y >= 20 ? (x < 20 ? Red : Green) : (x < 20 ? Blue : White));
        }
        // 40 pixels at 10 to the unit make the 4 units.
        return Sprite::FromPicture(picture, 10);
    }

    // Returns the fixture's one batch, which the next call builds anew.
    const Batch& Triangles() {
        Drawing::Build(m_Batch);
        return m_Batch;
    }

private:
    Batch m_Batch;
};
