#pragma once

#include "game/core/save/save_manager.h"

// Whether the hands in puzzles and on the way to them are still to come. The player of GoTo has seen them all.
inline void SetHintsDue(bool areDue) {
    for (const char* key :
         {"TutorialFirstPuzzleScale", "TutorialFirstPuzzleMelody", "TutorialFirstPuzzlePillar", "TutorialFirstPuzzleRhythm",
          "TutorialFirstPuzzleInterval", "TutorialFirstPuzzleChord", "TutorialFirstPuzzleCompose", "TutorialFirstPuzzleOneByOne",
          "TutorialPuzzleExtremeRhythmStartMessage", "TutorialMapLevel", "TutorialLevelEnd", "TutorialHeartOffer"}) {
        SaveManager::Instance()->SaveData(key, areDue ? "true" : "false", /*isOnlyLocalSave=*/true);
    }
}
