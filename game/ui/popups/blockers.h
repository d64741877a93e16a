#pragma once

#include "game/core/input/press_helpers.h"

class CameraSwipe;
class Image;

// Swallows taps for a moment after one, so that a quick second tap can't hit a second button.
class UiButtonBlocker : public SingletonComponent<UiButtonBlocker> {
public:
    void OnBlockDoubleButtonTap() { EnableBlocking(1); }
    void EnableBlocking(int blockCounter);  // for the rest of this frame, and so many more
    bool IsBlocking() const { return m_IsBlocking; }

protected:
    void OnLateFrame() override;

private:
    int m_BlockCounter = 0;
    bool m_IsBlocking = false;
};

// For a button's onClick.
class TriggerUiButtonBlock : public Component {
public:
    void OnClick();
};

// Swallows all taps while something runs that must not be interrupted.
class BlockerMaskFront : public SingletonComponent<BlockerMaskFront> {
public:
    Ref<Image> faderImage;

    void Show(bool isShowFaderImage = false);
    void Hide();
    bool IsShowing() const { return m_IsShowing; }

private:
    bool m_IsShowing = false;
};

// Behind a screen: swallows the taps on what lies further back.
class BlockerMaskBehind : public Component {
public:
    Ref<Image> myImage;

    void Show();
    void Hide();

protected:
    void OnCreate() override { Hide(); }
};

// Keeps a camera still under the finger that works a slider.
class TempoSliderTouchBlocker : public PointerListener {
public:
    Ref<CameraSwipe> cameraSwipe;  // may be none

protected:
    void OnDisable() override { ButtonUp(); }
    void ButtonDown() override;
    void ButtonUp() override;

private:
    bool m_IsHolding = false;
};
