/*
 * Names the log categories and tells whether one is on.
 */
#include "game/core/context/debug_messages.h"

ENUM(EDebugMessageType, AudioController, Tutorial, LevelData, LevelState, WorldLayoutLevelUnlock, PuzzleGrid, SequencerGrid,
     AssetBundles, Addressables, Analytics_SplashScreen, Analytics_TutorialSteps)
COMPONENT(Debug_Messages, Component, output)

bool Debug_Messages::IsDebugOutputEnabled(EDebugMessageType type) {
    // Without an instance each category counts as off; a duplicate in output changes nothing.
    return Instance() && std::ranges::count(Instance()->output, type) > 0;
}
