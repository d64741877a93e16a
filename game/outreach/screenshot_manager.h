#pragma once

#include "engine/objects/component.h"

// Photographs the finished frame into one file of the data folder, which each capture replaces.
class ScreenshotManager : public SingletonComponent<ScreenshotManager> {
public:
    int maxPixelsPreview = 673642;

    void TakeScreenshot(float sizeMultiplier = 1) { Capture(sizeMultiplier); }
    void TakePreviewShot();  // smaller, where the screen has more pixels than a preview may
    bool IsActive() const { return m_IsActive; }
    static std::string ScreenshotPath() { return "screenshot.png"; }
    const std::string& ScreenshotBytes() const { return m_ScreenshotBytes; }

private:
    Routine Capture(float sizeMultiplier);

    std::string m_ScreenshotBytes;
    bool m_IsActive = false;
};

// The pause menu's camera: keeps the controls out of the picture, and shares it.
class TakeScreenshot : public Component {
public:
    std::vector<Ref<Object>> hideContent;

    void ShowGameElements(bool isShown);  // only those come back that it has hidden
    void Screenshot() { ScreenshotManager::Instance()->TakeScreenshot(); }
    bool IsActive() const { return ScreenshotManager::Instance()->IsActive(); }
    void Share();

private:
    std::vector<Ref<Object>> m_Hidden;
};

// For a button on any screen: shares its picture with a text.
class ShareScreenshot : public SingletonComponent<ShareScreenshot> {
public:
    std::string screenshotName = "screenshot.png", shareText = "This is a some text that is shared with a screenshot";
    std::string shareTitle = "Select App To Share With";
    int upscaleAmount = 1;
    Event<> onFrameBeforeScreenshot, onFrameAfterScreenshot;

    void ShareScreenshotWithText() { ShareWith(shareText); }
    void ShareScreenshotWithText(const std::string& text) { ShareWith(text); }

private:
    Routine ShareWith(std::string text);
};
