/*
 * Captures the screen as a PNG, writes it to a file and hands that file to the device's share
 * dialog. ScreenshotManager and TakeScreenshot split the work: one captures, and the other hides
 * the controls before and shares the stored file afterwards. ShareScreenshot does both in a single
 * routine, with events around the capture so that listeners can prepare the screen and restore it.
 */
#include "game/outreach/screenshot_manager.h"

#include "engine/data/files.h"
#include "engine/device/device.h"
#include "engine/device/screen.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/picture.h"
#include "game/core/util/image_utils.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"

COMPONENT(ScreenshotManager, Component, maxPixelsPreview)
COMPONENT(TakeScreenshot, Component, hideContent)
COMPONENT(ShareScreenshot, Component, screenshotName, shareText, shareTitle, upscaleAmount, onFrameBeforeScreenshot,
          onFrameAfterScreenshot, (void())ShareScreenshotWithText)

namespace {
std::string ScreenAsPng(float sizeMultiplier) {
    Picture picture = Drawing::Capture();
    const int width = std::max(RoundToInt(picture.Width() * sizeMultiplier), 1);
    // A strong reduction could round a side to 0, so each side keeps at least one pixel.
    const int height = std::max(RoundToInt(picture.Height() * sizeMultiplier), 1);
    if (sizeMultiplier < 1) TextureUtils::Point(picture, width, height);
    if (sizeMultiplier > 1) TextureUtils::Bilinear(picture, width, height);
    return picture.ToPng();
}
}  // namespace

void ScreenshotManager::TakePreviewShot() {
    Capture(std::min(static_cast<float>(maxPixelsPreview) / (Screen::Width() * Screen::Height()), 1.f));
}

Routine ScreenshotManager::Capture(float sizeMultiplier) {
    // The flag lives in the routine's frame, so IsActive holds across the wait until the file is
    // written.
    const RaisedFlag active(m_IsActive);
    Files::Delete(ScreenshotPath());  // on a full disk, no older picture is shared in its place
    co_await EndOfFrame();
    m_ScreenshotBytes = ScreenAsPng(sizeMultiplier);
    Files::Write(ScreenshotPath(), m_ScreenshotBytes);
}

void TakeScreenshot::ShowGameElements(bool isShown) {
    if (const auto screen = PuzzleScreenController::Instance()) screen->EnableGamePausedInfoCanvas(isShown);
    if (!isShown) {
        m_Hidden = hideContent;
        // What was inactive already is dropped from the list, or showing the elements again would
        // switch it on. Hide and show have to alternate: a second hide would find the objects
        // inactive and empty the list.
        std::erase_if(m_Hidden, [](const Ref<Object>& object) { return !object->IsActive(); });
    }
    for (const Ref<Object>& object : m_Hidden) object->SetActive(isShown);
}

void TakeScreenshot::Share() {
    // The file is missing while a capture is waiting for its frame, or when its write failed.
    if (Files::Exists(ScreenshotManager::ScreenshotPath())) Device::Share({.file = ScreenshotManager::ScreenshotPath()});
}

// The text is taken by value because the routine goes on after the caller has returned, when a
// reference might no longer hold.
Routine ShareScreenshot::ShareWith(std::string text) {
    onFrameBeforeScreenshot.Raise();
    co_await EndOfFrame();
    // The result is kept until after the second event, so that listeners can restore the screen
    // even when the write failed.
    const bool isWritten = Files::Write(screenshotName, ScreenAsPng(upscaleAmount));
    onFrameAfterScreenshot.Raise();
    if (isWritten) Device::Share({.text = text, .file = screenshotName, .title = shareTitle});
}
