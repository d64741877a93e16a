#pragma once

#include "engine/objects/component.h"

class LinearTransformCanvas;
class PopUpFaderSingle;
class Text;

// A drawer with a message that slides in from the screen's edge.
class CommonMessageBoxManager : public SingletonComponent<CommonMessageBoxManager> {
public:
    enum class EDirection { Top, Bottom, Left, Right };  // only the bottom has a drawer

    Ref<PopUpFaderSingle> backgroundFader;
    Ref<LinearTransformCanvas> linearTransformBottom;
    Ref<Text> textMessageBottom;

    void ShowBottom(const std::string& message, bool isForced) { Show(EDirection::Bottom, message, isForced); }
    void Show(EDirection direction, const std::string& message, bool isForced);  // forced: over a fader that swallows taps
    void Hide(bool immediate);
    void OnClose() { Hide(false); }
    bool IsVisible() const { return m_IsVisible; }
    float GetAnimationDuration() const;

protected:
    void OnCreate() override { SetOn(false); }
    void OnFrame() override;

private:
    bool m_IsVisible = false;
};
