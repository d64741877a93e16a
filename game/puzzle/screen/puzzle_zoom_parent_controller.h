#pragma once

#include "engine/objects/component.h"

class ButtonPuzzleEnableZoom;
class ButtonPuzzleZoom;
class DynamicSpeechBubble;

// Chooses the zoom controls of each puzzle: two buttons to hold, a toggle over a river, or none.
class PuzzleZoomParentController : public SingletonComponent<PuzzleZoomParentController> {
public:
    enum class EZoomType { Hidden, Toggle, InOut };

    Ref<Object> parentZoomToggle, parentZoomInOut;
    Ref<ButtonPuzzleZoom> buttonZoomIn, buttonZoomOut;
    Ref<ButtonPuzzleEnableZoom> buttonToggle;
    Ref<DynamicSpeechBubble> infoBubbleHoldAdjust;
    std::string messageInfoHoldAdjust;
    float zoomTapTimeMax = 0.09f;  // seconds; a press that is no longer only shows the hint

    void PuzzleStarted();
    void EnableButtonInteraction(bool enable, bool immediate);
    void Clear();  // lets go of both buttons
    void EnableInfoBubble(bool enable);
    void HideInfoBubbles() { EnableInfoBubble(false); }

    bool IsActive() const { return m_ZoomType != EZoomType::Hidden; }
    void SetZoomIn(bool isZoomIn);

protected:
    void OnStart() override;

private:
    void Show(EZoomType type);

    EZoomType m_ZoomType = EZoomType::Hidden;
};
