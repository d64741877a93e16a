/*
 * Paints batches of quads through one SDL renderer and keeps their textures on the graphics card.
 * The renderer belongs to the process, while the list of pages and the count of pictures belong to
 * a run. Paint aims at a target or the window, has missing pages read, uploads what its quads
 * need, then clears and draws; Present shows the result in the window. A page enters the list with
 * WatchPage, gets its texture in UploadPage and leaves through Release once its last painting lies
 * too far back.
 */
#include "engine/drawing/graphics_card.h"

#include <SDL.h>

#include <atomic>

#include "engine/data/log.h"
#include "engine/data/per_run.h"
#include "engine/device/window.h"
#include "engine/drawing/batch.h"
#include "engine/drawing/texture_store.h"
#include "engine/drawing/unseen_parts.h"

namespace {
constexpr int64_t IdlePicturesOfAPage = 60 * 60;  // a minute: a rare effect must not wait for its page each time
// 16384 quads have 65536 corners, so the highest index is 65535; one quad more would wrap round to
// corner 0.
constexpr uint32_t QuadsInACall = 16384;          // as many as indices of 16 bits reach

static_assert(sizeof(Vertex) == sizeof(SDL_Vertex));

// These belong to the process, not to a run.
SDL_Renderer* renderer = nullptr;
// wasOpened is set even where opening fails, so that painting does not try again for each picture.
bool wasOpened = false, hasWindow = false;
// Atomic because SDL may call an event watch from another thread.
std::atomic<uint32_t> lostTargets = 0;
SDL_Texture* spareTarget = nullptr;  // making one as large as the screen can take longer than a frame

// A page in `loaded` may still be on its way from the disk. `picture` goes up with each
// DropIdlePages and is the clock for lastPainted.
struct Pages {
    std::vector<const Texture*> loaded;
    int64_t picture = 0;
};
PerRun<Pages> pages;
PerRun<UnseenParts> unseenParts;

// Colours come already multiplied by their alpha, so the source is added whole: half transparent
// red (0.5, 0, 0, 0.5) over white gives (1, 0.5, 0.5).
SDL_BlendMode Premultiplied() {
    return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                      SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

int NoteLostTargets(void*, SDL_Event* event) {
    if (event->type == SDL_RENDER_TARGETS_RESET) ++lostTargets;
    return 0;
}

bool Open(SDL_Window* window, bool waitsForDisplay) {
    wasOpened = true;
    // SDL reads this hint while it creates the renderer, so it has to be set before.
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    // "Accelerated" rules out SDL's own software renderer, which crashes on large mirrored sprites.
    const uint32_t flags =
        SDL_RENDERER_ACCELERATED | SDL_RENDERER_TARGETTEXTURE | (waitsForDisplay ? SDL_RENDERER_PRESENTVSYNC : 0);
    renderer = window ? SDL_CreateRenderer(window, -1, flags) : nullptr;
    if (!renderer) {
        Log::Warning("nothing can be drawn: ", SDL_GetError());
        return false;
    }
    SDL_SetRenderDrawBlendMode(renderer, Premultiplied());
    SDL_AddEventWatch(NoteLostTargets, nullptr);
    return true;
}

// After a UseWindow that failed this answers false and does not fall back to the hidden window.
bool IsOpen() {
    if (wasOpened) return renderer;
    SDL_setenv("XDG_RUNTIME_DIR", "/tmp", false);  // without one the GL library prints an error
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    const bool hasVideo = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    return Open(hasVideo ? SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN) : nullptr, false);
}

SDL_Texture* NewTexture(const Texture& texture, SDL_TextureAccess access) {
    SDL_Texture* made = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, access, texture.Width(), texture.Height());
    if (!made) return nullptr;
    SDL_SetTextureBlendMode(made, Premultiplied());
    // What was painted into a target is shown pixel for pixel.
    SDL_SetTextureScaleMode(made, access == SDL_TEXTUREACCESS_TARGET ? SDL_ScaleModeNearest : SDL_ScaleModeLinear);
    return made;
}

// Takes the spare only where its size is exactly right; otherwise the spare stays for a later
// target. Without a spare, width and height remain 0.
SDL_Texture* NewTarget(const Texture& texture) {
    int width = 0, height = 0;
    if (spareTarget) SDL_QueryTexture(spareTarget, nullptr, nullptr, &width, &height);
    const bool fits = width == texture.Width() && height == texture.Height();
    return fits ? std::exchange(spareTarget, nullptr) : NewTexture(texture, SDL_TEXTUREACCESS_TARGET);
}

void Discard(SDL_Texture* texture) {
    int access = 0;
    SDL_QueryTexture(texture, nullptr, &access, nullptr, nullptr);
    // The target becomes the spare, and `texture` now holds the former spare, or null, which is
    // destroyed in its place. So at most one is kept.
    if (access == SDL_TEXTUREACCESS_TARGET) std::swap(texture, spareTarget);
    if (texture) SDL_DestroyTexture(texture);
}

// A window of another shape than the picture gets black margins.
void Clear(Color background, Vector2 margin, Vector2 size) {
    const auto use = [](Rgba color) { SDL_SetRenderDrawColor(renderer, color.r, color.g, color.b, color.a); };
    const SDL_Rect viewport{RoundToInt(margin.x), RoundToInt(margin.y), RoundToInt(size.x), RoundToInt(size.y)};
    const bool hasMargin = margin != Vector2();
    SDL_RenderSetViewport(renderer, &viewport);
    use(Rgba::Premultiplied(hasMargin ? Color::Black() : background));
    // SDL clears the whole target whatever the viewport is, so with a margin this blackens
    // everything, and the background is then filled into the viewport alone.
    SDL_RenderClear(renderer);
    if (!hasMargin) return;
    use(Rgba::Premultiplied(background));
    SDL_RenderFillRect(renderer, nullptr);
}

void PaintQuads(SDL_Texture* texture, std::span<const Batch::Quad> quads) {
    static const auto indices = [] {
        std::array<uint16_t, QuadsInACall * 6> all;
        constexpr int OfAQuad[] = {0, 1, 2, 0, 2, 3};
        // Index 7, for example, belongs to quad 1 and is its second corner: 7 / 6 * 4 + 1 = 5.
        for (size_t index = 0; index < all.size(); ++index)
            all[index] = static_cast<uint16_t>(index / 6 * 4 + OfAQuad[index % 6]);
        return all;
    }();
    // The indices count from the first vertex of each call, so one table serves all: 20000 quads
    // take a call of 16384 and one of 3616.
    for (size_t first = 0; first < quads.size(); first += QuadsInACall) {
        const int count = static_cast<int>(std::min<size_t>(QuadsInACall, quads.size() - first));
        const Vertex& vertex = quads[first][0];
        SDL_RenderGeometryRaw(renderer, texture, &vertex.position.x, sizeof(Vertex),
                              reinterpret_cast<const SDL_Color*>(&vertex.color), sizeof(Vertex), &vertex.uv.x, sizeof(Vertex),
                              count * 4, indices.data(), count * 6, sizeof(uint16_t));
    }
}
}  // namespace

bool GraphicsCard::UseWindow(SDL_Window* window, bool waitsForDisplay) {
    if (renderer) {
        Log::Fault("the window must be named before the first picture, and only once");
        return false;
    }
    return hasWindow = Open(window, waitsForDisplay);
}

bool GraphicsCard::HasWindow() { return hasWindow; }

bool GraphicsCard::Paint(const Batch& batch, size_t firstQuad, Color background, const Texture* target) {
    if (!IsOpen() || !AimAt(target)) return false;
    for (const Batch::Run& run : batch.Runs()) {  // all missing pages are read side by side
        if (run.texture) run.texture->Prefetch();
    }
    for (const Batch::Run& run : batch.Runs()) {
        // A run that ends before firstQuad is not painted and needs no upload: with firstQuad 10,
        // quads 0 to 9 are passed over, but a run of 8 to 11 counts.
        if (run.texture && run.first + run.count > firstQuad) Upload(*run.texture);
    }
    const Batch& seen = unseenParts->Without(batch, firstQuad);
    Clear(background, target ? Vector2() : Window::Margin(), batch.ScreenSize());
    for (const Batch::Run& run : seen.Runs()) {
        SDL_Texture* texture = run.texture ? run.texture->m_Store->onCard : nullptr;
        // A run without a texture is painted in its vertex colours. One whose texture could not be
        // brought onto the card is left out, or it would appear as a plain coloured area.
        if (texture || !run.texture) PaintQuads(texture, seen.Quads().subspan(run.first, run.count));
    }
    // With batching on, SDL holds commands back; no Present follows for a target, so they are sent
    // here.
    if (target) SDL_RenderFlush(renderer);
    return true;
}

void GraphicsCard::Present() { SDL_RenderPresent(renderer); }

// Stays black where there is no renderer yet or the target can't be used; reading does not open
// the renderer.
Picture GraphicsCard::Read(const Texture* target, int width, int height) {
    Picture picture(width, height, Color::Black());
    const SDL_Rect area{0, 0, width, height};
    if (renderer && AimAt(target))
        SDL_RenderReadPixels(renderer, &area, SDL_PIXELFORMAT_RGBA32, picture.Pixels().data(), width * 4);
    return picture;
}

uint32_t GraphicsCard::LostTargets() { return lostTargets; }

void GraphicsCard::WatchPage(const Texture& page) { pages->loaded.push_back(&page); }

void GraphicsCard::MarkAsUsed(const Texture& texture) { texture.m_Store->lastPainted = pages->picture; }

// When the count reaches 4000 the limit is 400: a page last painted at 399 goes, one at 400 stays.
void GraphicsCard::DropIdlePages() { DropPagesUnusedSince(++pages->picture - IdlePicturesOfAPage); }

void GraphicsCard::DropPagesNotInUse() { DropPagesUnusedSince(pages->picture); }

void GraphicsCard::DropPagesUnusedSince(int64_t picture) {
    // Runs backwards because Release erases the page from this very list.
    for (size_t index = pages->loaded.size(); index-- > 0;) {
        const Texture::Store& store = *pages->loaded[index]->m_Store;
        if (store.lastPainted < picture && !store.isStandIn) Release(*pages->loaded[index]);
    }
}

void GraphicsCard::UploadPages(EUpload which) {
    if (!IsOpen()) return;
    for (const Texture* page : pages->loaded) {
        const auto& reading = page->m_Store->reading;
        // Except with All, a page whose file is still being read is passed over, so the frame does
        // not wait for it.
        if (!reading || (which != EUpload::All && !reading->IsDone())) continue;
        UploadPage(*page);
        if (which == EUpload::NextRead) return;
    }
}

bool GraphicsCard::IsReadingPages() {
    return std::ranges::any_of(pages->loaded, [](const Texture* page) { return page->m_Store->reading.has_value(); });
}

int GraphicsCard::LoadedPages() { return static_cast<int>(pages->loaded.size()); }

int64_t GraphicsCard::LoadedBytes() {
    int64_t pixels = 0;
    for (const Texture* page : pages->loaded) pixels += page->Width() * page->Height();
    return pixels * static_cast<int64_t>(sizeof(Rgba));
}

// A texture without a file only loses its copy on the card. A page also gives up a reading under
// way and leaves the list, so it must be watched again before UploadPages can find it.
void GraphicsCard::Release(const Texture& texture) {
    Texture::Store& store = *texture.m_Store;
    if (store.onCard) Discard(std::exchange(store.onCard, nullptr));
    if (store.file.empty()) return;
    store.reading.reset();
    texture.m_IsReady = false;
    std::erase(pages->loaded, &texture);
}

void GraphicsCard::Upload(const Texture& texture) {
    Texture::Store& store = *texture.m_Store;
    MarkAsUsed(texture);
    // Waits for the file if it has not arrived yet.
    if (store.reading) UploadPage(texture);
    if (store.firstNewRow == store.endNewRow) return;

    if (!store.onCard) store.onCard = NewTexture(texture, SDL_TEXTUREACCESS_STATIC);
    // Only the changed rows are sent: in a texture 256 wide, rows 10 up to 14 start at pixel 2560
    // and are 4 rows of 1024 bytes.
    const SDL_Rect rows{0, store.firstNewRow, texture.Width(), store.endNewRow - store.firstNewRow};
    if (store.onCard) SDL_UpdateTexture(store.onCard, &rows, &store.pixels[static_cast<size_t>(rows.y) * rows.w], rows.w * 4);
    store.firstNewRow = store.endNewRow = 0;
}

// Needs a reading to be there, as it is taken out unchecked.
void GraphicsCard::UploadPage(const Texture& page) {
    Texture::Store& store = *page.m_Store;
    const PageReader reading = *std::exchange(store.reading, std::nullopt);
    const auto& read = reading.Wait();
    // Set before the checks, so a bad page counts as ready too; it has no texture, and Paint
    // leaves its runs out.
    page.m_IsReady = true;
    if (!read || read->picture.Width() != page.Width() || read->picture.Height() != page.Height()) {
        return Log::Fault(store.file, ": missing, or not the page that the index describes");
    }
    store.onCard = NewTexture(page, SDL_TEXTUREACCESS_STATIC);
    if (!store.onCard) return Log::Warning(store.file, ": ", SDL_GetError());
    SDL_UpdateTexture(store.onCard, nullptr, read->picture.Pixels().data(), page.Width() * 4);
    store.coverage = read->coverage;
}

// A target gets its texture here, the first time that it is aimed at or after a Release.
bool GraphicsCard::AimAt(const Texture* target) {
    if (!target) return SDL_SetRenderTarget(renderer, nullptr) == 0;
    SDL_Texture*& onCard = target->m_Store->onCard;
    if (!onCard) onCard = NewTarget(*target);
    return onCard && SDL_SetRenderTarget(renderer, onCard) == 0;
}
