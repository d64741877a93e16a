#pragma once

#include "engine/objects/component.h"

class Button;
class LinearTransformCanvas;
class Sprite;

// Opens the scene's piano or pads, and bears their picture. It waits beyond the screen's edge until it is shown.
class ButtonPianoKeyboard : public SingletonComponent<ButtonPianoKeyboard> {
public:
    Ref<Button> buttonScript;
    Ref<LinearTransformCanvas> linearTransformButton;
    Asset<Sprite> iconPiano, iconDrums;

    void Show(bool immediate);  // not without a keyboard, nor beside an open one, nor in a daily challenge
    void Hide(bool immediate);
    void OnClick();

protected:
    void OnCreate() override { Hide(true); }
};
