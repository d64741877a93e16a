/*
 * Places a creature's bubble so that the tail meets a given point while the paper keeps to the
 * screen, and hides the one-by-one icon whenever the bubble's elements are switched.
 */
#include "game/puzzle/screen/puzzle_speech_bubble.h"

#include "engine/interface/rect_transform.h"

COMPONENT(PuzzleSpeechBubble, CanvasSpeechBubble, parentIconOneByOne, screenMargin)

namespace {
constexpr float TailFromCorner = 64;
}

void PuzzleSpeechBubble::EnableElements(bool enable) {
    EnableIconOneByOne(false);
    CanvasSpeechBubble::EnableElements(enable);
}

void PuzzleSpeechBubble::EnableIconOneByOne(bool enable) {
    if (parentIconOneByOne) parentIconOneByOne->SetActive(enable);
}

// Slides the paper by moving its pivot. On a screen from 0 to 1000 with margin 40, a paper 400
// wide pointing at 850 starts at 560, not 650; the tail is then 290 along it, a pivot of 0.725.
void PuzzleSpeechBubble::PointAt(Vector2 place, Rect screen) {
    const float width = speechBubble->Width();
    // The left margin is applied last, so it wins when the paper is too wide for both.
    const float left = std::max(std::min(place.x - width / 2, screen.max.x - screenMargin - width), screen.min.x + screenMargin);
    const float tail = std::max(std::min(place.x - left, width - TailFromCorner), TailFromCorner);
    speechBubble->SetPivot({tail / width, speechBubble->Pivot().y});
    Owner().SetLocalPositionXY(place);
}
