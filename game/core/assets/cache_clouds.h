#pragma once

#include "engine/objects/component.h"
#include "game/types/core_types.h"

class LoopingScale;

// Fills the sky of a map or a puzzle with clouds, below the containers that the Tuner names, and remembers them.
class CacheClouds : public SingletonComponent<CacheClouds> {
public:
    std::string pathCloudForegroundPuzzle = "clouds/puzzle_foreground", pathCloudBackgroundPuzzle = "clouds/puzzle_background";
    std::string pathCloudBackgroundMap = "clouds/map", pathCloudBackgroundMap_Universal = "clouds/map_universal";

    void CreateMapBackgroundClouds();
    void CreatePuzzleBackgroundClouds();
    void CreatePuzzleForegroundClouds();
    void Clear();  // destroys them all

    // Two passes from left to right, each cloud on one of the layers of depth and, where there is room, away from the others.
    void CreateBackgroundClouds(std::string_view pathPrefab, float screenTop, float screenBottom, float startOffsetX,
                                float horizontalOffsetMin, float horizontalOffsetMax, float maxDistanceX,
                                float cameraSizeMultiplier, ESceneType sceneType);
    // One row, side by side.
    void CreateForegroundClouds(std::string_view pathPrefab, float startOffsetX, float maxDistanceX, float cameraSizeMultiplier,
                                ESceneType sceneType);

private:
    Object* CreateCloud(std::string_view pathPrefab, Object* container);
    bool IsCrowded(Vector2 place) const;

    std::vector<Ref<Object>> m_ActiveClouds;
};

// Makes its cloud the smaller and slower, the farther its layer is.
class BackgroundCloudController : public Component {
public:
    Ref<LoopingScale> loopingScale;  // may be none
    bool isMapCloud = false;

    void Init(float cameraSizeMultiplier, int cloudLayer, int maxLayer, bool flipX);  // the nearest layer is 1
};
