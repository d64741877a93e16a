#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct EngineSettings {
    std::vector<std::string> contentFolders;  // searched in this order
    std::string dataFolder;                   // the player's own files
    uint64_t seed = 1;
    bool isHeadless = true;  // no window, no sound device, no MIDI system; clocks follow the frames alone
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
