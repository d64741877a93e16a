#pragma once

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"

class Image;

// A marker for each puzzle of the level, on a line, with the bird on the current one. It is centred on its object.
class PuzzleLevelProgress : public SingletonComponent<PuzzleLevelProgress> {
public:
    float marginPuzzleMarkers = 97, levelTimerOffsetX = -150;
    float marginScreenSides = 450;                               // left to the buttons and the hearts
    Ref<Object> templatePuzzleMarker, templateLink, soloMarker;  // inactive at first
    Ref<Object> levelTimerTransform;
    Asset<Sprite> spritePuzzleOpen, spritePuzzleCompleted;

    void UpdatePuzzleMarkers(int currentPuzzleIndex);

private:
    void Initialize();

    std::vector<Ref<Image>> m_ImagePuzzleMarker;
    bool m_Initialized = false;
};
