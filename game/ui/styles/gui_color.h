#pragma once

#include "game/core/context/gui_tuners.h"

class Button;
class Gradient;
class Image;
class Text;

// Colours the vector image on its object, else the gradient, the image or the text. For colours that are chosen while the
// game runs: a fixed role needs no component, since data can name it: "color": "@look/colours/warning".
class GuiColor : public Component {
public:
    void SetColors();

protected:
    void OnCreate() override { SetColors(); }

    virtual ColorList GetMultiColor() const { return {}; }
    virtual Color GetSingleColor() const { return Color::White(); }
};

class GuiColorBackgroundBlueGradient : public GuiColor {
public:
    int blueGradientNumber = 1;  // to 7

protected:
    ColorList GetMultiColor() const override;
};

// Wears one set of colours while the Button on its object is on, and another while it is off. In data they come from any
// role; where it names none, they are those of a pop-up's main button.
class GuiButton : public Component {
public:
    Ref<Image> myImage;  // each of the three may be none
    Ref<Gradient> myGradient;
    Ref<Text> myText;
    ColorList colorButtonEnabled, colorButtonDisabled;
    Color colorTextEnabled, colorTextDisabled;

    void SetButtonColorEnabled() { Wear(true); }

protected:
    void OnCreate() override;
    void OnFrame() override;

    virtual void InitColors();
    virtual bool LooksEnabled(const Button& button) const;

private:
    void Wear(bool isEnabled);

    Ref<Button> m_MyButton;
    bool m_IsEnabled = false;
};

class GuiButtonActionPopUpDefault : public GuiButton {};

class GuiButtonNeutralPopUpDefault : public GuiButton {
protected:
    void InitColors() override;
};

// One of several choices: the chosen one can't be tapped again, so it shines while its button is off.
class GuiToggle : public GuiButton {
protected:
    bool LooksEnabled(const Button& button) const override { return !GuiButton::LooksEnabled(button); }
};

class GuiDimensionsPopUpDefaultButtonHeight : public Component {
public:
    bool isScreenAspectEnabled = true;

    float GetButtonHeight() const;

protected:
    void OnCreate() override;
};

class GuiSpeechBubbleType : public Component {
public:
    EGuiSpeechBubbleType type = EGuiSpeechBubbleType::Puzzle;
    std::vector<Ref<Image>> imageBackground;
    std::vector<Ref<Text>> textMessage;

protected:
    void OnCreate() override;
};
