#pragma once

#include "engine/objects/component.h"

class RectTransform;

// Explains the buttons of its screen, until the next tap.
class SequencerInfoButton : public Component {
public:
    Ref<Object> clickCatcher;  // covers the screen, and holds the bubbles

    void OnClickButton();
    void OnClickCatcher();
};

// A bubble that hangs from what it explains by a thread, or stands beside it. It hides where that is hidden.
class SequencerInfoBubble : public Component {
public:
    Ref<Object> target;  // none: it stays where it is
    Ref<RectTransform> thread;
    bool isBeside = false;

    void Place();

protected:
    void OnLateFrame() override { Place(); }  // the window may be pulled
};
