#pragma once

#include "engine/objects/component.h"

class Button;
class LoopingScale;

// Takes the place of the hearts once a puzzle is solved, and leads on to the next.
class ButtonPuzzleEndContinue : public SingletonComponent<ButtonPuzzleEndContinue> {
public:
    Ref<Object> parentHeart, parentButton;
    Ref<Button> myButton;
    Ref<LoopingScale> effectLoopingScale;

    void Show();
    void Hide() { SetShowing(false); }
    void OnClick();

protected:
    void OnCreate() override { Hide(); }

private:
    void SetShowing(bool isShowing);
};
