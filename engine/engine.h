#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/device/device.h"

struct EngineSettings {
    std::vector<std::string> contentFolders;  // searched in this order
    std::string dataFolder;                   // the player's own files
    uint64_t seed = 1;
    bool isHeadless = true;  // no window, no sound device, no MIDI system; clocks follow the frames alone

    EPlatform platform = EPlatform::Desktop;
    int screenWidth = 1920, screenHeight = 1080;  // a window takes the shape, and the size where the display has room
    float dpi = 0;                                // 0: the display's, or 96
    int64_t utcTicks = 638'845'416'000'000'000;   // headless: where the wall clock starts; 2025-06-03 10:00
    std::string zone = "UTC";                     // headless: the time zone
};

// One run of the game, from the first scene to the last OnDestroy. There is one at a time.
class Engine {
public:
    enum class EPicture { Skip, Draw };

    explicit Engine(const EngineSettings& settings);
    Engine(const Engine&) = delete;
    ~Engine();

    void RunFrame(EPicture picture = EPicture::Skip);  // always 1/60 s

private:
    void RunSteps();
};
