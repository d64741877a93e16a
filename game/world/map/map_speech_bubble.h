#pragma once

#include "engine/objects/component.h"

class SingleScale;
class SpriteRenderer;
class WorldText;

// A bubble in the world, with the tip of its tail on its object. It is as wide as its words, and has a picture before them
// for those who can't read. It is stored inactive.
class MapSpeechBubble : public Component {
public:
    Ref<SpriteRenderer> paper;
    Ref<WorldText> text;
    Ref<Object> picture;
    Ref<SingleScale> scaleEffect;
    float pictureWidth = 1.2f, margin = 0.55f;
    float tailShare = 0.5f;  // where along its width the tail hangs

    void Show(const std::string& message);
    void Hide(bool immediate = false);
    bool IsShowing() const { return m_IsShowing; }  // until it begins to shrink

private:
    Routine Shrink();

    bool m_IsShowing = false;
};
