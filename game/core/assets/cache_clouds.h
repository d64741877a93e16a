#pragma once

#include "engine/objects/component.h"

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

private:
    // What is filled with background clouds, in units of the world.
    struct Sky {
        std::string_view path;  // the template of a cloud
        float top, bottom, start, end;
        float shortestStep, longestStep;  // two of these lie between a cloud and the next
        float cameraScale;
    };

    // Two passes from left to right, each cloud on one of the layers of depth and, where there is room, away from the others.
    void CreateBackgroundClouds(const Sky& sky);
    static Vector2 DrawPlace(const Sky& sky, float x, int layer);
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
