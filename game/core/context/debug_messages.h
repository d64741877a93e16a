#pragma once

#include "engine/objects/component.h"

enum class EDebugMessageType {
    AudioController,
    Tutorial,
    LevelData,
    LevelState,
    WorldLayoutLevelUnlock,
    PuzzleGrid,
    SequencerGrid,
    AssetBundles,
    Addressables,
    Analytics_SplashScreen,
    Analytics_TutorialSteps
};

// The developers' log by categories; silent unless the core scene switches one on.
class Debug_Messages : public SingletonComponent<Debug_Messages> {
public:
    std::vector<EDebugMessageType> output;  // the categories that are on

    static bool IsDebugOutputEnabled(EDebugMessageType type);
    // "LevelState - " and the pieces, which are joined only when the category is on.
    static void ShowMessage(EDebugMessageType type, const auto&... pieces) {
        if (IsDebugOutputEnabled(type)) Log::Info(Enum::Name(type), " - ", pieces...);
    }
};
