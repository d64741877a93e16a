#pragma once

#include "engine/drawing/picture.h"

class Batch;
struct SDL_Window;

// The one renderer of the process, and the textures on it. For engine/drawing only.
// It is opened by the first painting, off the screen unless it was given a window, and is never closed.
class GraphicsCard {
public:
    static bool UseWindow(SDL_Window* window, bool waitsForDisplay);
    static bool HasWindow();

    // Clears the target, or with none the window, and paints the batch from that quad on. False where that can't be done.
    static bool Paint(const Batch& batch, size_t firstQuad, Color background, const Texture* target);
    static void Present();
    // The upper left corner of a target, or of the window; waits until it is painted.
    static Picture Read(const Texture* target, int width, int height);
    static uint32_t LostTargets();  // counts the times that the system has wiped what was painted into textures

    static void WatchPage(const Texture& page);
    static void MarkAsUsed(const Texture& texture);
    static void DropIdlePages();                    // once for each picture
    static void DropPagesNotInUse();                // all that nothing has asked for since then
    enum class EUpload { NextRead, AllRead, All };  // a large page takes longer than a frame; with All it waits for their files
    static void UploadPages(EUpload which);
    static bool IsReadingPages();
    static int LoadedPages();
    static int64_t LoadedBytes();  // of their pixels
    static void Release(const Texture& texture);

private:
    static void DropPagesUnusedSince(int64_t picture);
    static void Upload(const Texture& texture);
    static void UploadPage(const Texture& page);
    static bool AimAt(const Texture* target);
};
