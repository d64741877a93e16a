#pragma once

#include "engine/objects/component.h"

class PopUpFaderCore;
class PopUpFaderSingle;
class SingleScale;

// How every pop-up comes and goes: its parts grow and shrink over a fader, also in a paused game.
// A CanvasGroup on the first part fades as that part grows and shrinks, and locks its buttons once it closes.
class BasePopUp : public Component {
public:
    Ref<PopUpFaderSingle> popUpFader;  // none: the shared one
    std::vector<Ref<SingleScale>> singleScaler;
    bool isUseFader = true, isForceImmediateFadeIn = false;
    bool isDisableScaling = false;                // by the screen's shape
    float scaleOffset = 0, scaleOffsetPhone = 0;  // added before and after the factor for phones
    bool isForceOpenAnimation = false;            // both ways, whatever the Tuner says
    bool isOverrideWaitToShowTimer = false;
    float waitToShowTimer = 0;  // seconds for which it stays unseen when it opens without animation

    void ShowPopUp(bool immediate = false, std::optional<bool> isFaderImmediate = {});
    void ClosePopUp(bool isHideFader = true, bool immediate = false);
    void ShowFader(bool immediate);
    void HideFader(bool immediate);

    bool IsOpen() const { return m_IsOpen; }  // false from the first frame of its closing
    bool IsFading() const;                    // any part moves
    bool IsFadingOutBackgroundFader() const;

    // The world behind it. That stays deaf while another open pop-up, a library or a screen of the hub wants it so.
    void EnableInputController(bool enable);

    void OnCloseButton() { Owner().Send("OnExit"); }  // to whichever controller shares its object

protected:
    void OnStart() override { Init(); }
    void OnLateFrame() override;

private:
    void Init();
    void FitToScreen();
    PopUpFaderCore* Fader() const;
    void FadeWithScale();

    static inline PerRun<std::vector<Ref<BasePopUp>>> s_KeepInputOff;

    float m_MainScale = 1;
    std::optional<float> m_WaitToShowTimer;
    bool m_IsInitialized = false, m_IsOpen = false;
};
