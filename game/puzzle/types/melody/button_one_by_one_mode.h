#pragma once

#include "game/puzzle/screen/covered_button.h"

class Image;
class Sprite;

// Switches the help in which the puzzle asks for one step at a time. It can be used whenever the tempo button can.
class ButtonOneByOneMode : public SingletonComponent<ButtonOneByOneMode, CoveredButton> {
public:
    Ref<Image> face;
    Asset<Sprite> spriteOff, spriteOn;

    void OnClick();
    void OnClickForced() { OneByOneSwitch(); }  // by the puzzle itself
    void PuzzleSolved();
    void SetButtonVisibleState(bool show);  // never in a puzzle without the mode
    void PlaySolutionNote();                // of the step that is asked for

    bool IsModeOn() const { return m_IsModeOn; }
    bool IsOneByOneForced() const { return m_IsOneByOneForced; }  // after mistakes; it ends with the next right block
    void SetIsOneByOneForced(bool isForced) { m_IsOneByOneForced = isForced; }

protected:
    void OnStart() override { SetModeOn(false); }

private:
    void OneByOneSwitch();
    void SetModeOn(bool isOn);

    bool m_IsModeOn = false, m_IsOneByOneForced = false;
};
