#pragma once

#include "game/core/context/gui_tuners.h"

class Gradient;
class Image;
class RectTransform;
class SpriteRenderer;

// Gives a button's three sheets, shadow, rim and face, the style of its role.
class GuiButtonType : public Component {
public:
    EGuiButtonType type = EGuiButtonType::Action;
    Ref<Image> imageOutline;  // may be none
    Ref<Image> imageBackground, imageShadow;
    Ref<Gradient> gradientBackground;
    Ref<RectTransform> rectTransformShadow;  // stretched over the button

    void SetButtonStyle(EGuiButtonType myType, bool isForced = false);
    virtual void SetGraphics();
    virtual void EnableVisuals(bool enable);  // on: the sheets that its style has
    void SetButtonAlpha(float value);

protected:
    void OnCreate() override { SetButtonStyle(type, true); }
    void OnReset() override { SetButtonStyle(type, true); }

    virtual GuiButtonStyle ChooseStyle() const;
    const GuiButtonStyle& Style() const { return m_ButtonStyle; }

private:
    void SetBackground();
    void SetShadow();

    GuiButtonStyle m_ButtonStyle;
};

// The round button with a letter that explains a screen.
class GuiButtonType_InfoButton : public GuiButtonType {
public:
    Ref<Image> imageInfoLetter;

    void SetGraphics() override;
    void EnableVisuals(bool enable) override;

protected:
    GuiButtonStyle ChooseStyle() const override;
};

// The same look on sprites of the world, in one colour.
class GuiButtonType_Sprite : public Component {
public:
    EGuiButtonType type = EGuiButtonType::Action;
    Ref<SpriteRenderer> spriteOutline;  // may be none
    Ref<SpriteRenderer> spriteBackground, spriteShadow;

    void EnableVisuals(bool enable);
    void SetButtonAlpha(float value);

protected:
    void OnCreate() override;

private:
    GuiButtonStyle m_ButtonStyle;
};

class GuiButtonIconShadow : public Component {
public:
    EGuiButtonType type = EGuiButtonType::Action;

protected:
    void OnCreate() override;
};
