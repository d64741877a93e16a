#pragma once

#include "game/ui/bubbles/speech_bubbles.h"

// What a creature says. Its object stands where its tail points; the paper slides aside to stay on the screen.
class PuzzleSpeechBubble : public CanvasSpeechBubble {
public:
    Ref<Object> parentIconOneByOne;  // may be none
    float screenMargin = 40;

    void EnableElements(bool enable) override;
    void EnableIconOneByOne(bool enable);
    void PointAt(Vector2 place, Rect screen);  // both on its canvas
};
