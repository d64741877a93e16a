#pragma once

#include "engine/objects/component.h"

class Button;
class SingleScale;

// The same as a tap on the bird, also where that stands outside the view. It is there while the bird waits for one:
// in the lower right corner, or higher up where it would cover the creature.
class ButtonPuzzlePlay : public Component {
public:
    Ref<Button> button;
    Ref<SingleScale> scaler;

    void OnClick();
    float CornerSize() const;  // of the square that it takes there with the room around it, in its canvas's units

protected:
    void OnFrame() override;

private:
    void ChoosePlace();
};
