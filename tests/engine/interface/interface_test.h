/*
 * Builds a small interface scene for tests and records the events it raises. Show loads the scene
 * and runs a frame, so positions can be read right after it; Listen gathers one word per event,
 * and TakeHeard returns and clears them.
 */
#pragma once

#include "tests/driver/engine_test.h"

// A camera, an event system and one canvas.
class InterfaceTest : public EngineTest {
protected:
    // An empty `inScene` leaves a comma before the closing bracket, which the loader has to
    // accept.
    void Show(std::string_view onCanvas, std::string_view inScene = "") {
        player.LoadObjects(Join(R"([{"name": "Canvas", "Canvas": {}, "children": [)", onCanvas, R"(]},
            {"name": "Camera", "tag": "MainCamera", "Camera": {"background": "#3a57bd"}},
            {"name": "EventSystem", "EventSystem": {}},)",
                                inScene, "]"));
        player.Frames();
    }

    // Writes `word` into `heard` each time.
    void Listen(auto& event, std::string word) {
        event.Add(this, [this, word] { heard += heard.empty() ? word : " " + word; });
    }
    std::string TakeHeard() { return std::exchange(heard, ""); }

    std::string heard;
};

// Leaves z out, so it serves for pixels as well as for positions in space.
MATCHER_P2(IsAt, x, y, "") {
    *result_listener << "which is " << arg.x << ", " << arg.y;
    return std::abs(arg.x - x) < 0.01f && std::abs(arg.y - y) < 0.01f;
}
