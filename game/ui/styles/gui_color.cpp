/*
 * Colours interface elements from the shared tuners. GuiColor asks GetSingleColor and
 * GetMultiColor and writes the result to a gradient or a graphic. GuiButton keeps an enabled and a
 * disabled set, compares its look with its Button in OnFrame and calls Wear when the two differ.
 * The remaining components set a height or a speech bubble's colours once, at creation.
 */
#include "game/ui/styles/gui_color.h"

#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"

COMPONENT(GuiColor, Component, SetColors)
COMPONENT(GuiColorBackgroundBlueGradient, GuiColor, blueGradientNumber)
COMPONENT(GuiButton, Component, myImage, myGradient, myText, colorButtonEnabled, colorButtonDisabled, colorTextEnabled,
          colorTextDisabled)
COMPONENT(GuiButtonActionPopUpDefault, GuiButton)
COMPONENT(GuiButtonNeutralPopUpDefault, GuiButton)
COMPONENT(GuiToggle, GuiButton)
COMPONENT(GuiDimensionsPopUpDefaultButtonHeight, Component, isScreenAspectEnabled)
COMPONENT(GuiSpeechBubbleType, Component, type, imageBackground, textMessage)

void GuiColor::SetColors() {
    const Color single = GetSingleColor();
    if (Gradient* gradient = Get<Gradient>(); gradient && !Get<VectorImage>()) {
        const ColorList multi = GetMultiColor();
        // Without a list both ends take the single colour, which leaves the gradient flat; of a
        // longer list only the first and the last count.
        gradient->top = multi.empty() ? single : multi.front();
        gradient->bottom = multi.empty() ? single : multi.back();
    } else if (Graphic* graphic = Get<Graphic>()) {
        graphic->color = single;
    }
}

ColorList GuiColorBackgroundBlueGradient::GetMultiColor() const {
    const TunerGuiColors& colors = *TunerGuiColors::Instance();
    switch (blueGradientNumber) {
        case 2: return colors.colorBackgroundBlueGradient2;
        case 3: return colors.colorBackgroundBlueGradient3;
        case 4: return colors.colorBackgroundBlueGradient4;
        case 5: return colors.colorBackgroundBlueGradient5;
        case 6: return colors.colorBackgroundBlueGradient6;
        case 7: return colors.colorBackgroundBlueGradient7;
        // 1 comes here too, and so does a number outside 2 to 7, which thus gets the first
        // gradient.
        default: return colors.colorBackgroundBlueGradient1;
    }
}

void GuiButton::OnCreate() {
    m_MyButton = Get<Button>();
    // Colours set on the component are kept, but one empty list is enough for InitColors to
    // replace both lists and the text colours.
    if (colorButtonEnabled.empty() || colorButtonDisabled.empty()) InitColors();
    SetButtonColorEnabled();
}

void GuiButton::OnFrame() {
    // The comparison spares writing the colours in each frame; as the two states differ here, the
    // opposite of m_IsEnabled is the button's own.
    if (m_MyButton && LooksEnabled(*m_MyButton) != m_IsEnabled) Wear(!m_IsEnabled);
}

bool GuiButton::LooksEnabled(const Button& button) const { return button.IsOn(); }

void GuiButton::InitColors() {
    const TunerGuiColors& colors = *TunerGuiColors::Instance();
    colorButtonEnabled = colors.colorPopUpDefaultButtonBackgroundActive;
    colorButtonDisabled = colors.colorPopUpDefaultButtonBackgroundDisabled;
    colorTextEnabled = colorTextDisabled = colors.colorPopUpDefaultButtonText;
}

void GuiButtonNeutralPopUpDefault::InitColors() {
    const TunerGuiColors& colors = *TunerGuiColors::Instance();
    colorButtonEnabled = colors.colorPopUpNeutralButtonBackgroundActive;
    colorButtonDisabled = colors.colorPopUpNeutralButtonBackgroundDisabled;
    colorTextEnabled = colorTextDisabled = colors.colorPopUpNeutralButtonText;
}

void GuiButton::Wear(bool isEnabled) {
    m_IsEnabled = isEnabled;
    const ColorList& colors = isEnabled ? colorButtonEnabled : colorButtonDisabled;
    // The state is already stored, so an empty list isn't tried again in the next frame; the text
    // keeps its colour too.
    if (colors.empty()) return;
    // The gradient goes before the image: where both are set, the image keeps its colour.
    if (myGradient) {
        myGradient->top = colors.front();
        myGradient->bottom = colors.back();
    } else if (myImage) {
        myImage->color = colors.front();
    }
    if (myText) myText->color = isEnabled ? colorTextEnabled : colorTextDisabled;
}

void GuiDimensionsPopUpDefaultButtonHeight::OnCreate() {
    if (RectTransform* rectangle = Get<RectTransform>()) rectangle->SetHeight(GetButtonHeight());
}

float GuiDimensionsPopUpDefaultButtonHeight::GetButtonHeight() const {
    const TunerGuiDimensions& sizes = *TunerGuiDimensions::Instance();
    return isScreenAspectEnabled ? sizes.popUpDefaultButtonHeightByAspect.Current() : sizes.popUpDefaultButtonHeight;
}

void GuiSpeechBubbleType::OnCreate() {
    const GuiSpeechBubbleStyle style = TunerGuiSpeechBubbleTypes::Instance()->GetSpeechBubbleStyle(type);
    // Either list may be empty, and then nothing of that kind is coloured.
    for (const Ref<Image>& image : imageBackground) image->color = style.colorBackground;
    for (const Ref<Text>& text : textMessage) text->color = style.colorText;
}
