/*
 * Fits a bubble to its message and lets it grow or shrink. Show measures the words and places the
 * parts before it starts the growth; Hide switches the object off when the shrinking is done.
 */
#include "game/world/map/map_speech_bubble.h"

#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/text/world_text.h"
#include "game/ui/behaviours/single_scale.h"

COMPONENT(MapSpeechBubble, Component, paper, text, picture, scaleEffect, pictureWidth, margin, tailShare)

namespace {
constexpr float PictureMarginShare = 0.8f;  // of the text's: it has room around it already

void MoveTo(Object& part, float x) { part.SetLocalPositionXY({x, part.LocalPosition().y}); }
}  // namespace

void MapSpeechBubble::Show(const std::string& message) {
    text->SetText(message);
    // The text must be set before it is measured. Words 3 wide give, by default, 1.2 + 3 + 1.1 =
    // 5.3, with the left edge at -2.65.
    const float width = pictureWidth + text->RenderedWidth() + 2 * margin, left = -width * tailShare;
    paper->size = Vector2{width, paper->DrawnSize().y};
    MoveTo(paper->Owner(), left + width / 2);
    MoveTo(*picture, left + margin * PictureMarginShare + pictureWidth / 2);
    MoveTo(text->Owner(), left + margin + pictureWidth + text->RenderedWidth() / 2);

    m_IsShowing = true;
    // Ends a Shrink still under way, which would switch the new bubble off.
    StopRoutines();
    Owner().SetActive(true);
    scaleEffect->ScaleUp();
}

void MapSpeechBubble::Hide(bool immediate) {
    m_IsShowing = false;
    if (immediate || !Owner().IsActiveInTree()) return Owner().SetActive(false);
    Shrink();
}

Routine MapSpeechBubble::Shrink() {
    scaleEffect->ScaleDown();
    while (scaleEffect->IsScaling()) co_await Frame();
    Owner().SetActive(false);
}
