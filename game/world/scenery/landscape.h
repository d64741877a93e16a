#pragma once

#include "engine/objects/component.h"

class Camera;
class ScrollingLayer;

// The root of scenery through which the main camera moves: shifts the ScrollingLayers below it by the camera's way.
class Landscape : public Component {
public:
    std::vector<Ref<Object>> onScreen;  // these hang on the camera
    Ref<Object> distance;               // may be none. It stays above the view's lower edge, and grows as the view widens
    float usualCameraSize = 3.75f, distanceHeight = 2;

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    Ref<Camera> m_Camera;
    std::vector<Ref<ScrollingLayer>> m_Layers;
};

// A map's landscape, which is as long as its song needs.
class MapScenery : public Landscape {
public:
    Ref<Object> rightEnd;

    Routine Strew(float rightBound);  // with plants, a strip in each step, while the camera stands at the start
};

// Puts the backdrop of the world that is played behind the puzzles.
class PuzzleScenery : public Component {
public:
    std::vector<std::string> backdrops;  // templates, in the order of EWorldType

protected:
    void OnStart() override;
};
