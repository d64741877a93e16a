/*
 * Times Drawing::Build on a scene of 3,000 sprites against a loop that hands the same sprites
 * straight to a Batch. While the scene is made, each object's matrix and sprite are noted in
 * `plain`, so the loop needs no objects and neither layers nor orders.
 */
#include "engine/drawing/batch.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/sprite_renderer.h"
#include "tests/bench/bench.h"
#include "tests/driver/player.h"

// All are in sight, and stand in no order: the most that sorting can cost.
BENCH(sprites3000, 6.0) {
    Player player;
    player.LoadObjects(R"([{"name": "Camera", "tag": "MainCamera", "Camera": {}}])");
    struct Plain {
        Matrix placement;
        const Sprite* sprite;
    };
    std::vector<Plain> plain;
    for (int index = 0; index < 3000; ++index) {
        Object& object = Object::Create("Sprite");
        object.SetPosition({Random::Float(-9, 9), Random::Float(-5, 5), Random::Float(-1, 1)});
        object.SetAngle(Random::Float(0, 360));
        auto& renderer = object.AddComponent<SpriteRenderer>();
        renderer.sprite = Asset<Sprite>::Load(Join("puzzle/line_", Random::Int(1, 16)));
        renderer.layer = {Random::Int(0, 17)};
        renderer.order = Random::Int(-100, 100);
        // Noted last, since the matrix is a copy and wouldn't follow a later change of position or
        // angle.
        plain.push_back({object.WorldMatrix(), renderer.sprite.Get()});
    }

    Batch batch;
    // The view is worked out once, when the lambda is made, so its cost isn't in the loop's time.
    const auto onlyBuild = [&, view = Camera::Main()->WorldToPixels()] {
        batch.Begin({1920, 1080});
        batch.SetView(view);
        for (const auto& [placement, sprite] : plain) {
            batch.SetPlacement(placement);
            batch.AddSprite(*sprite, sprite->Place(), Color::White());
        }
    };
    return Compare({[&] { Drawing::Build(batch); }}, {onlyBuild});
}
