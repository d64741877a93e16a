#pragma once

#include <string>

#include "game/core/util/table_row.h"
#include "game/types/core_types.h"
#include "game/types/music_types.h"

class GUIController;
class Routine;

// What the features above do on the way into another scene. The one row stands in game/flow/scene_ways.cpp.
struct SceneWays {
    void (*silence)();               // as soon as a switch is requested
    void (*leave)(ESceneType next);  // behind the cover, before the next scene loads
    bool (*isGameUiActive)();        // something lies over the hub

    // Each loads a song, or makes a pack the current one, for the concert.
    void (*playPack)(int songPackId);
    void (*playBackendPack)(int songPackId);
    void (*playMySong)(const std::string& songId);
    void (*playPracticeRun)();

    // The current song pack is made ready; then it opens, or loads at once.
    void (*preparePack)(ESongDifficulty difficulty, ESongMode mode);
    Routine (*openPack)(GUIController& screens);
    void (*loadPack)();

    static const SceneWays& Get() { return *TableRow<SceneWays>::All().back(); }
};
