/*
 * Lists the fields of the interface's style tables and finds a style by its type. The getters
 * share StyleOf, which takes the matching row or else the first, so the first row of a table
 * doubles as its default. They return copies, so changing a result leaves the table as it was.
 */
#include "game/core/context/gui_tuners.h"

#include "engine/drawing/sprite.h"

RECORD(GuiButtonStyle, type, spriteButton, spriteShadow, shadowDepth, shadowAlpha, isSingleColor, isBackground, isShadow,
       isOutline, colorOutline, colors, colorText)
RECORD(GuiButtonStyleInfoButton, type, spriteButton, spriteShadow, shadowDepth, shadowAlpha, isSingleColor, isBackground,
       isShadow, isOutline, colorOutline, colorBackground, colorInfoLetter)
RECORD(GuiButtonIconShadowStyle, type, color)
RECORD(GuiSpeechBubbleStyle, type, colorBackground, colorText)

COMPONENT(TunerGuiButtonTypes, Component, buttonStyles, infoButtonStyles, outlineColorAlpha)
COMPONENT(TunerGuiButtonIconShadow, Component, buttonIconShadow)
COMPONENT(TunerGuiSpeechBubbleTypes, Component, speechBubbleStyles)
COMPONENT(TunerGuiColors, Component, colorBackgroundBlueGradient1, colorBackgroundBlueGradient2, colorBackgroundBlueGradient3,
          colorBackgroundBlueGradient4, colorBackgroundBlueGradient5, colorBackgroundBlueGradient6, colorBackgroundBlueGradient7,
          colorPopUpDefaultButtonBackgroundActive, colorPopUpDefaultButtonBackgroundDisabled, colorPopUpDefaultButtonText,
          colorPopUpNeutralButtonBackgroundActive, colorPopUpNeutralButtonBackgroundDisabled, colorPopUpNeutralButtonText)
COMPONENT(TunerGuiDimensions, Component, popUpDefaultButtonHeight, popUpDefaultButtonHeightByAspect)

namespace {
// Fits each style struct that has a type field. The second parameter takes its enum from Style, so
// the table alone decides the template argument.
template <class Style>
Style StyleOf(const std::vector<Style>& table, decltype(Style::type) type) {
    // Taking front() of an empty vector is undefined, so this case has to come first; the caller
    // then gets a default-built style.
    if (table.empty()) {
        Log::Fault("no style for ", Enum::Name(type), ": its table is empty");
        return {};
    }
    const auto found = std::ranges::find(table, type, &Style::type);
    // Of two rows with the same type the earlier one wins. A missing type falls back without a log
    // line, unlike an empty table.
    return found == table.end() ? table.front() : *found;
}
}  // namespace

GuiButtonStyle TunerGuiButtonTypes::GetButtonStyle(EGuiButtonType type) const { return StyleOf(buttonStyles, type); }

GuiButtonStyleInfoButton TunerGuiButtonTypes::GetInfoButtonStyle(EGuiButtonType type) const {
    return StyleOf(infoButtonStyles, type);
}

GuiButtonIconShadowStyle TunerGuiButtonIconShadow::GetButtonIconShadowStyle(EGuiButtonType type) const {
    return StyleOf(buttonIconShadow, type);
}

GuiSpeechBubbleStyle TunerGuiSpeechBubbleTypes::GetSpeechBubbleStyle(EGuiSpeechBubbleType type) const {
    return StyleOf(speechBubbleStyles, type);
}
