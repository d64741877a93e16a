#pragma once

#include "engine/objects/component.h"
#include "game/core/util/per_aspect.h"

class BasePopUp;
class KeyboardInputController;
class Text;
enum class EKeyboardInput;

// The life of a pop-up, beside its BasePopUp: opening switches the world's input off and its shared canvas on; once the
// closing animation has ended both are put back, and only then the pop-up acts. A pop-up without behaviour uses it as it is:
//     class RateAppPopUp : public SingletonComponent<RateAppPopUp, PopUpController>   // one with behaviour
// Its object is stored active, and hides itself at the start. A subclass's hooks call these.
class PopUpController : public Component {
public:
    Event<> onClosed;  // after the animation; not after ForceClose

    void Show() { Open(); }
    void SetUseFader(bool isUseFader);
    virtual void OnExit() { Close(); }
    virtual void ForceClose();  // at once, without action, and the world's input stays off

    bool IsOpen() const;                            // until it begins to close
    bool IsShowing() const { return m_IsShowing; }  // until it has closed
    bool IsFading() const;

protected:
    void OnStart() override;
    void OnLateFrame() override;

    void Open(bool immediate = false, std::optional<bool> isFaderImmediate = {});
    void Close(bool isHideFader = true);
    BasePopUp& Base() const;
    static void SetFittedText(Text& label, const std::string& text, float leastWidth);  // for a window that follows its text

    virtual void OnClosed() {}  // the place for the chosen action
    virtual void OnKeyboardInput(EKeyboardInput) {}
    virtual void EnableCanvas(bool enable);  // the shared one on which it lies, if any
    virtual void EnableWorldInput(bool enable);

private:
    void FinishClosing();
    void Hide();

    Ref<KeyboardInputController> m_KeyboardInput;
    bool m_IsShowing = false, m_IsCloseAction = false;
};

// Only shown or hidden.
class SimplePopUp : public Component {
public:
    std::vector<Ref<Object>> mainElements;

    virtual void ShowPopUp() { SetElementsActive(true); }
    virtual void ClosePopUp() { SetElementsActive(false); }

protected:
    void OnStart() override { SetElementsActive(false); }

private:
    void SetElementsActive(bool isActive);
};

// Hangs its rectangle below its anchor, by the screen's shape.
class PopUpOffsetFromTop : public Component {
public:
    PerAspect<float> offsetTop{-175, -60, -60, -60, -60};

protected:
    void OnStart() override;
};
