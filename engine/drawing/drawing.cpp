/*
 * Runs a frame from the loading of texture pages to the picture on the window or, without one, on
 * a hidden texture. DrawFrame and Capture both build their picture through BuildFor into the one
 * batch in Frame, where Build lets the cameras paint in order and the overlays after them.
 * DrawFrame skips painting when PictureMemory already knows the batch.
 */
#include "engine/drawing/drawing.h"

#include "engine/device/screen.h"
#include "engine/drawing/batch.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/draw_order.h"
#include "engine/drawing/graphics_card.h"
#include "engine/drawing/picture_memory.h"
#include "engine/drawing/sprite.h"

namespace {
struct Frame {
    Batch batch;
    std::vector<Camera*> cameras;
    std::unique_ptr<Texture> hiddenScreen;  // takes the pictures that no window shows
    PictureMemory shown;
    bool isNewScene = false, isReadingAhead = false, hasPainted = false;
    int64_t paintedPictures = 0;
};
PerRun<Frame> frame;

const Texture* HiddenScreen() {
    const int width = Screen::Width(), height = Screen::Height();
    auto& screen = frame->hiddenScreen;
    if (!screen || screen->Width() != width || screen->Height() != height) screen = std::make_unique<Texture>(width, height);
    return screen.get();
}

// With no target: for the window.
const Batch& BuildFor(const Texture* target) {
    Batch& batch = frame->batch;
    // A picture with a target waits as well, so a capture never shows sprites in a substitute
    // size.
    batch.waitsForPages = !std::exchange(frame->hasPainted, true) || target;  // nothing covers the first one
    Drawing::Build(batch);
    return batch;
}

// While a screen is open it must not stand still for several pages at once.
void UploadPages() {
    using enum GraphicsCard::EUpload;
    frame->isReadingAhead &= GraphicsCard::IsReadingPages();
    if (!GraphicsCard::HasWindow()) return GraphicsCard::UploadPages(All);
    GraphicsCard::UploadPages(frame->isReadingAhead ? AllRead : NextRead);
}

void ChangePages() {
    // A batch of its own that is never painted: only the textures of its runs are wanted,
    // including those of renderers out of sight.
    Batch batch;
    batch.takesAll = true;
    Drawing::Build(batch);
    for (const Batch::Run& run : batch.Runs()) {
        if (run.texture) run.texture->Prefetch();
    }
    GraphicsCard::DropPagesNotInUse();
}
}  // namespace

bool Drawing::UseWindow(SDL_Window* window, bool waitsForDisplay) { return GraphicsCard::UseWindow(window, waitsForDisplay); }

void Drawing::DrawFrame() {
    GraphicsCard::DropIdlePages();
    Sprite::KeepStandIns();
    if (std::exchange(frame->isNewScene, false)) {
        ChangePages();
        // Set before UploadPages, which then takes all pages that have been read instead of just
        // the next.
        frame->isReadingAhead = true;
    }
    UploadPages();

    const bool hasWindow = GraphicsCard::HasWindow();
    const Texture* target = hasWindow ? nullptr : HiddenScreen();
    const Batch& batch = BuildFor(target);
    if (frame->shown.Knows(batch)) return;  // what drains a battery is painting
    ++frame->paintedPictures;
    // After a failure the batch must be forgotten, or the next frame with the same content would
    // be taken for one already shown.
    if (!GraphicsCard::Paint(batch, 0, batch.background, target)) return frame->shown.Forget();
    if (hasWindow) GraphicsCard::Present();
}

void Drawing::PaintAnew() { frame->shown.Forget(); }

int64_t Drawing::PaintedPictures() { return frame->paintedPictures; }

// The pixel itself is thrown away; reading it back makes the program wait until the card has
// finished painting.
void Drawing::WaitForPicture() { GraphicsCard::Read(GraphicsCard::HasWindow() ? nullptr : HiddenScreen(), 1, 1); }

// Only sets a flag, so several calls before the next DrawFrame cost one change of pages.
void Drawing::ReadPagesAhead() { frame->isNewScene = true; }

bool Drawing::IsReadingAhead() { return GraphicsCard::HasWindow() && (frame->isNewScene || GraphicsCard::IsReadingPages()); }

Picture Drawing::Capture() {
    const Texture* screen = HiddenScreen();
    const Batch& batch = BuildFor(screen);
    GraphicsCard::Paint(batch, 0, batch.background, screen);
    Picture picture = GraphicsCard::Read(screen, screen->Width(), screen->Height());
    // With a window only captures use this texture, so its memory is given back; without one
    // DrawFrame goes on painting into it.
    if (GraphicsCard::HasWindow()) frame->hiddenScreen.reset();
    return picture;
}

void Drawing::Build(Batch& batch) {
    batch.Begin(Screen::Size());
    auto& cameras = frame->cameras;
    // A copy, since sorting must not disturb the list in which cameras enter and leave.
    cameras = Camera::All();
    std::ranges::sort(cameras, [](const Camera* a, const Camera* b) { return a->DrawsBefore(*b); });

    size_t first = 0;  // a background hides all cameras before it
    for (size_t index = 0; index < cameras.size(); ++index) {
        if (!cameras[index]->background) continue;
        // The last camera with a background wins: if only the first and third of four have one,
        // painting starts at the third. If none has, all are painted.
        first = index;
        batch.background = cameras[index]->background->WithAlpha(1);
    }
    for (const Camera* camera : std::span(cameras).subspan(first)) DrawOrder::PaintCamera(*camera, batch);
    DrawOrder::PaintOverlays(batch);
}
