#pragma once

#include "engine/objects/component.h"
#include "game/core/util/per_aspect.h"

class Image;
class LinearTransformCanvas;
class RectTransform;
class SingleScale;
class Text;

// A bubble that fits itself to its text, inside the call that shows it. It starts hidden.
class DynamicSpeechBubble : public Component {
public:
    std::vector<Ref<Image>> images;
    Ref<RectTransform> speechBubble;
    Ref<Text> textMessage;
    float bubbleSizeWidthMargin = 80, bubbleSizeHeightMargin = 80;
    PerAspect<float> textScale{1, 1, 1, 1, 1};
    bool isCharacterMessage = false;  // the font takes the text scale, and the text keeps half the margin from each side

    void Init();
    virtual void Show();
    virtual void Show(const std::string& message, bool isUpdateBubbleSizeX = true, bool isUpdateBubbleSizeY = true);
    virtual void Show(const std::string& message, Vector2 bubbleSize);
    virtual void Hide(bool immediate = false);
    virtual void EnableElements(bool enable);
    void SetMessageAlignCenter();
    void SetMessageAlignLeft();

protected:
    void OnStart() override { Init(); }

private:
    bool m_IsInitialized = false;
};

// Comes into view by growing or by sliding.
class CanvasSpeechBubble : public DynamicSpeechBubble {
public:
    Ref<SingleScale> effectScale;  // either may be none
    Ref<LinearTransformCanvas> effectLinearTransform;

    using DynamicSpeechBubble::Show;
    void Show() override;
    void Hide(bool immediate = false) override;
};
