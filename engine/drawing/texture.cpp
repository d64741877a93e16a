/*
 * Holds a texture's pixels in main memory and notes which rows are new, for GraphicsCard to fetch
 * through the shared Store. A texture without a file is ready at once; one with a file is filled
 * by a reader that Prefetch starts. Each change takes a fresh version number.
 */
#include "engine/drawing/texture.h"

#include "engine/data/log.h"
#include "engine/drawing/graphics_card.h"
#include "engine/drawing/texture_store.h"

namespace {
uint64_t NewVersion() {
    static uint64_t last = 0;  // only ever compared, so it may outlive a run
    return ++last;
}
}  // namespace

Texture::Texture(int width, int height) : Texture(width, height, "") {}

Texture::Texture(int width, int height, std::string file)
    : m_Width(std::max(width, 1)),
      m_Height(std::max(height, 1)),
      m_IsReady(file.empty()),
      m_Version(NewVersion()),
      m_Store(std::make_unique<Store>()) {
    m_Store->file = std::move(file);
}

Texture::~Texture() { GraphicsCard::Release(*this); }

void Texture::Write(int x, int y, int width, std::span<const Rgba> pixels) {
    if (width <= 0 || pixels.empty()) return;
    // Rounds down: pixels that don't fill a last row are left out.
    const int height = static_cast<int>(pixels.size() / width);
    if (x < 0 || y < 0 || x + width > m_Width || y + height > m_Height) return Log::Fault("writing outside a texture");

    Store& store = *m_Store;
    // The first write makes the whole picture clear, which also marks all of its rows as new.
    if (store.pixels.empty()) Clear();
    for (int row = 0; row < height; ++row) {
        std::copy_n(&pixels[static_cast<size_t>(row) * width], width, &store.pixels[static_cast<size_t>(y + row) * m_Width + x]);
    }
    // Equal ends mean that no row is waiting. Otherwise one range spans both: rows 4 to 8 and a
    // write to 10 to 12 make 4 to 12.
    store.firstNewRow = store.firstNewRow == store.endNewRow ? y : std::min(store.firstNewRow, y);
    store.endNewRow = std::max(store.endNewRow, y + height);
    m_Version = NewVersion();
}

void Texture::Clear() {
    m_Store->pixels.assign(static_cast<size_t>(m_Width) * m_Height, Rgba());
    m_Store->firstNewRow = 0;
    m_Store->endNewRow = m_Height;
    m_Version = NewVersion();
}

void Texture::Prefetch() const {
    GraphicsCard::MarkAsUsed(*this);
    if (m_IsReady) return;
    // A reader that is already there is kept, so repeated calls don't read the file again.
    if (m_Store->reading) return;
    m_Store->reading.emplace(m_Store->file);
    GraphicsCard::WatchPage(*this);
}

void Texture::KeepAsStandIn() const {
    m_Store->isStandIn = true;
    Prefetch();
}

const Coverage* Texture::KnownCoverage() const { return m_Store->coverage ? &*m_Store->coverage : nullptr; }
