#pragma once

#include "engine/objects/component.h"
#include "game/core/util/per_aspect.h"
#include "game/types/gui_types.h"

class Sprite;

using ColorList = std::vector<Color>;  // one colour, or a gradient's upper and lower one

struct GuiButtonShape {
    EGuiButtonType type = EGuiButtonType::Action;
    Asset<Sprite> spriteButton, spriteShadow;  // none: a button keeps its own shape, round or long
    float shadowDepth = 0;                     // to the right and down, in interface units
    float shadowAlpha = 0;
    bool isSingleColor = false, isBackground = true, isShadow = false, isOutline = false;
    Color colorOutline;
};

struct GuiButtonStyle : GuiButtonShape {
    ColorList colors;
    Color colorText;  // of the label or icon on it
};

struct GuiButtonStyleInfoButton : GuiButtonShape {
    ColorList colorBackground;
    Color colorInfoLetter;
};

struct GuiButtonIconShadowStyle {
    EGuiButtonType type = EGuiButtonType::Action;
    Color color;
};

struct GuiSpeechBubbleStyle {
    EGuiSpeechBubbleType type = EGuiSpeechBubbleType::Puzzle;
    Color colorBackground, colorText;
};

// The style tables. A type that a table doesn't list gets its first style; an empty table is a fault.
class TunerGuiButtonTypes : public SingletonComponent<TunerGuiButtonTypes> {
public:
    std::vector<GuiButtonStyle> buttonStyles;
    std::vector<GuiButtonStyleInfoButton> infoButtonStyles;
    float outlineColorAlpha = 0.78f;

    GuiButtonStyle GetButtonStyle(EGuiButtonType type) const;
    GuiButtonStyleInfoButton GetInfoButtonStyle(EGuiButtonType type) const;
};

class TunerGuiButtonIconShadow : public SingletonComponent<TunerGuiButtonIconShadow> {
public:
    std::vector<GuiButtonIconShadowStyle> buttonIconShadow;

    GuiButtonIconShadowStyle GetButtonIconShadowStyle(EGuiButtonType type) const;
};

class TunerGuiSpeechBubbleTypes : public SingletonComponent<TunerGuiSpeechBubbleTypes> {
public:
    std::vector<GuiSpeechBubbleStyle> speechBubbleStyles;

    GuiSpeechBubbleStyle GetSpeechBubbleStyle(EGuiSpeechBubbleType type) const;
};

class TunerGuiColors : public SingletonComponent<TunerGuiColors> {
public:
    ColorList colorBackgroundBlueGradient1, colorBackgroundBlueGradient2, colorBackgroundBlueGradient3;
    ColorList colorBackgroundBlueGradient4, colorBackgroundBlueGradient5, colorBackgroundBlueGradient6;
    ColorList colorBackgroundBlueGradient7;
    ColorList colorPopUpDefaultButtonBackgroundActive, colorPopUpDefaultButtonBackgroundDisabled;
    Color colorPopUpDefaultButtonText;
    ColorList colorPopUpNeutralButtonBackgroundActive, colorPopUpNeutralButtonBackgroundDisabled;
    Color colorPopUpNeutralButtonText;
};

class TunerGuiDimensions : public SingletonComponent<TunerGuiDimensions> {
public:
    float popUpDefaultButtonHeight = 110;  // where a button doesn't go by the screen's shape
    PerAspect<float> popUpDefaultButtonHeightByAspect{114, 112, 126, 126, 128};
};
