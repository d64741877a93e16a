#pragma once

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"

class Image;
class RectTransform;

// A marker for each puzzle of the level, on a line, with the bird on the current one. The last stands at the object's place.
class PuzzleLevelProgress : public SingletonComponent<PuzzleLevelProgress> {
public:
    float marginPuzzleMarkers = 97, levelTimerOffsetX = -150;
    Ref<Object> templatePuzzleMarker, templateSoloMarker, levelTimerTransform;
    Ref<RectTransform> puzzleLineTransform;
    Asset<Sprite> spritePuzzleOpen, spritePuzzleCompleted;

    void UpdatePuzzleMarkers(int currentPuzzleIndex);

private:
    void Initialize();

    std::vector<Ref<Image>> m_ImagePuzzleMarker;
    bool m_Initialized = false;
};
