/*
 * Puts a message into a bubble, fits the bubble to it where asked, and switches its images and
 * text on or off. The Show overloads with a message end in the plain Show, which a subclass
 * overrides to add its effect. Init runs before the first showing or at the start, whichever comes
 * first.
 */
#include "game/ui/bubbles/speech_bubbles.h"

#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/ui/behaviours/linear_transform.h"
#include "game/ui/behaviours/single_scale.h"

COMPONENT(DynamicSpeechBubble, Component, images, speechBubble, textMessage, bubbleSizeWidthMargin, bubbleSizeHeightMargin,
          textScale, isCharacterMessage)
COMPONENT(CanvasSpeechBubble, DynamicSpeechBubble, effectScale, effectLinearTransform)

void DynamicSpeechBubble::Init() {
    // Without this, OnStart would hide a bubble that was shown before it, and the font size below
    // would be multiplied again.
    if (std::exchange(m_IsInitialized, true)) return;
    if (isCharacterMessage) {
        textMessage->Owner().SetLocalScale({1, 1, 1});
        textMessage->SetFontSize(textMessage->FontSize() * textScale.Current());
        textMessage->Rectangle().SetMargins({.left = bubbleSizeWidthMargin / 2, .right = bubbleSizeWidthMargin / 2});
    }
    Hide(true);
}

void DynamicSpeechBubble::Show() {
    Init();
    EnableElements(true);
}

void DynamicSpeechBubble::Show(const std::string& message, bool isUpdateBubbleSizeX, bool isUpdateBubbleSizeY) {
    Init();
    textMessage->SetText(message);
    // Where the width stays, the text is measured at the width it has now, which gives the height
    // for that width.
    const Vector2 words = textMessage->PreferredSize(isUpdateBubbleSizeX ? 0 : textMessage->Rectangle().Width());
    // Words 200.3 wide and a margin of 80 give 201 + 80 = 281.
    if (isUpdateBubbleSizeX) speechBubble->SetWidth(std::ceil(words.x) + bubbleSizeWidthMargin);
    if (isUpdateBubbleSizeY) speechBubble->SetHeight(std::ceil(words.y) + bubbleSizeHeightMargin);
    Show();
}

void DynamicSpeechBubble::Show(const std::string& message, Vector2 bubbleSize) {
    speechBubble->SetSize(bubbleSize);
    Show(message, false, false);
}

void DynamicSpeechBubble::Hide(bool) { EnableElements(false); }

void DynamicSpeechBubble::EnableElements(bool enable) {
    for (const Ref<Image>& image : images) {
        if (image) image->SetOn(enable);
    }
    textMessage->SetOn(enable);
}

void DynamicSpeechBubble::SetMessageAlignCenter() { textMessage->SetAlign(ETextAlign::Center); }

void DynamicSpeechBubble::SetMessageAlignLeft() { textMessage->SetAlign(ETextAlign::Left); }

void CanvasSpeechBubble::Show() {
    DynamicSpeechBubble::Show();
    if (effectScale) {
        effectScale->ScaleUp();
    } else if (effectLinearTransform) {
        effectLinearTransform->MoveToEndPoint();
    }
}

void CanvasSpeechBubble::Hide(bool immediate) {
    if (effectScale) {
        effectScale->Deactivate();  // or a growing that is under way would go on
        effectScale->ScaleDown(immediate);
    } else if (effectLinearTransform) {
        effectLinearTransform->MoveToStartPoint();
    }
    // With an effect, a gradual hiding leaves the elements on, or there would be nothing to see
    // shrink or slide.
    if (immediate || !(effectScale || effectLinearTransform)) EnableElements(false);
}
