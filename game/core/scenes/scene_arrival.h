#pragma once

#include "engine/objects/routine.h"
#include "game/core/util/table_row.h"
#include "game/types/core_types.h"

// A share of the switch to one kind of scene. Both are parts of the launcher's routine, and may be left out.
struct SceneArrival {
    ESceneType scene;
    Routine (*prepare)() = nullptr;  // the scene is loaded, and still covered
    Routine (*arrive)() = nullptr;   // at the end of the switch
};

//     const SceneArrivalRow hub({.scene = ESceneType::Hub, .prepare = Prepare, .arrive = Arrive});
using SceneArrivalRow = TableRow<SceneArrival>;
