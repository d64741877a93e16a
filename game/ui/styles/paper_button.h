#pragma once

#include "engine/drawing/animation/curve.h"
#include "game/ui/styles/gui_button_type.h"

class CanvasGroup;
class Control;
class Text;
class Toggle;

// The kit's button: an icon, a label or both on a styled face. It lies flat while the control on or above it isn't interactable.
class PaperButton : public GuiButtonType {
public:
    float iconShare = 0.56f;  // of the button's shorter side
    Ref<Image> imageIcon, imagePin;
    Ref<Text> textLabel;

    void SetIcon(const Asset<Sprite>& icon);
    void SetFaceColors(const ColorList& colors);  // in place of its style's
    const std::string& Label() const { return m_Label; }
    void SetLabel(const std::string& label);  // shrinks where it is too long

    void SetGraphics() override;
    void EnableVisuals(bool enable) override;

protected:
    void OnCreate() override;
    GuiButtonStyle ChooseStyle() const override;

private:
    friend Declaration<PaperButton>;

    bool IsFlat() const;
    void ArrangeFace();

    Asset<Sprite> m_Icon;
    std::string m_Label;
    ColorList m_FaceColors;
};

// Lets what a finger holds sink towards its shadow, and spring back. It follows the control on or above its object.
class PressMotion : public Component {
public:
    Ref<RectTransform> top;   // all that lies above the shadow; stretched over the control
    Ref<CanvasGroup> shadow;  // shrinks with it, and weakens; may be none
    float sink = 5;           // to the right and down
    float pressedScale = 0.94f;
    float pressSeconds = 0.08f, releaseSeconds = 0.22f;
    Curve pressCurve, releaseCurve;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void MoveTo(float depth);
    void Show(float depth);

    float m_Depth = 0, m_From = 0, m_To = 0;  // 0 at rest, 1 pressed
    float m_Timer = 0;
};

// The kit's switch: the knob crosses its bar when the Toggle on its object changes.
class PaperSwitch : public Component {
public:
    Ref<PaperButton> knob;
    Ref<RectTransform> fill;
    Asset<Sprite> iconOn, iconOff;
    float travel = 42;  // from the middle to either side
    float seconds = 0.2f;
    Curve curve;

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    void TakeValue();
    void MoveKnob();

    Ref<Toggle> m_Toggle;
    bool m_Value = false;
    float m_From = 0, m_Timer = 0;
};

// One of several things to choose from: the chosen one is pinned straight, the others lie loose.
class PaperChoice : public Component {
public:
    Ref<Object> mark;  // pin and tick
    float looseAngle = 4;

    void SetChosen(bool isChosen);
    bool IsChosen() const { return mark->IsActive(); }
};
