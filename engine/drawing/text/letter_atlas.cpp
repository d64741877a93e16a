/*
 * Draws shapes into shared pages when they are first needed and remembers where each one lies.
 * Pages are filled in shelves, rows of similar height that grow to the right. Each picture carries
 * the number of the filling it was drawn in; emptying the atlas raises that number, so older
 * pictures are drawn again at their next use. ForThisFrame has to come before the pictures of a
 * frame are asked for, as only there the pages are dropped.
 */
#include "engine/drawing/text/letter_atlas.h"

namespace {
constexpr int PageSize = 1024;
// Looked at only when a frame begins, so one frame may go beyond it.
constexpr size_t MostPages = 6;
constexpr int Rim = 1;                    // clear pixels around the ink, into which its edge fades
constexpr float MostEnlargement = 1.05f;  // before the next size is taken

PerRun<LetterAtlas> atlas;

struct InkBox {
    int left = INT32_MAX, top = INT32_MAX, right = 0, bottom = 0;

    // Right and bottom lie one past the ink. Without any ink, left stays huge and the width comes
    // out negative, which Draw checks.
    explicit InkBox(const DrawnShape& drawn) {
        for (int y = 0; y < drawn.height; ++y) {
            for (int x = 0; x < drawn.width; ++x) {
                if (drawn.pixels[y * drawn.width + x] == 0) continue;
                left = std::min(left, x);
                right = std::max(right, x + 1);
                top = std::min(top, y);
                bottom = y + 1;
            }
        }
    }
    int Width() const { return right - left; }
    int Height() const { return bottom - top; }
};

std::vector<Rgba> WhiteInk(const DrawnShape& drawn, const InkBox& ink) {
    std::vector<Rgba> pixels;
    pixels.reserve(ink.Width() * ink.Height());
    for (int y = ink.top; y < ink.bottom; ++y) {
        for (int x = ink.left; x < ink.right; ++x) {
            const uint8_t alpha = drawn.pixels[y * drawn.width + x];
            // White with its alpha multiplied in.
            pixels.push_back({alpha, alpha, alpha, alpha});
        }
    }
    return pixels;
}
}  // namespace

// A full atlas begins anew only between two frames, when no triangle refers to its pages.
LetterAtlas& LetterAtlas::ForThisFrame() {
    const bool isNewFrame = std::exchange(atlas->m_Frame, Time::FrameCount()) != Time::FrameCount();
    if (isNewFrame && atlas->m_Pages.size() > MostPages) {
        // Shelves point into pages, so both go together.
        atlas->m_Pages.clear();
        atlas->m_Shelves.clear();
        ++atlas->m_Filling;
    }
    return *atlas;
}

size_t LetterAtlas::SizeIndexFor(float pixelsOnScreen) {
    // For 33 pixels the 32 is taken, since 32 * 1.05 = 33.6 reaches it; for 34 it is the 48.
    // Beyond the last size the last one is enlarged.
    size_t index = 0;
    while (index + 1 < std::size(LetterSizes) && LetterSizes[index] * MostEnlargement < pixelsOnScreen) ++index;
    return index;
}

LetterPicture LetterAtlas::Draw(const LetterShape& shape, size_t sizeIndex) {
    const Vector2 box = shape.box.Size();
    // It carries the current filling, so a shape without a picture is not tried again at each use.
    const LetterPicture nothing{.filling = m_Filling};
    if (!shape.font || box.x <= 0 || box.y <= 0) return nothing;
    while (sizeIndex > 0 && (std::max(box.x, box.y) + 1) * LetterSizes[sizeIndex] > PageSize) --sizeIndex;  // a long word

    // A word ten font sizes long, asked for at 96, would need (10 + 1) * 96 = 1056 pixels and has
    // gone down to 64 by here.
    const int size = LetterSizes[sizeIndex];
    const DrawnShape drawn = shape.font->Draw(shape, size);
    const InkBox ink(drawn);
    const int width = ink.Width() + 2 * Rim, height = ink.Height() + 2 * Rim;
    if (ink.Width() <= 0 || std::max(width, height) > PageSize) return nothing;

    const Shelf room = TakeRoom(width, height);
    room.page->Write(room.x + Rim, room.y + Rim, ink.Width(), WhiteInk(drawn, ink));

    const auto share = [&](int x, int y) {
        // From pixels with y down to font sizes with y up, then to shares of the box. With size 32
        // and the pen at (2, 30), the pixel (18, 14) lies at (0.5, 0.5) from the pen.
        const Vector2 inBox = Vector2(x - drawn.pen.x, drawn.pen.y - y) / size - shape.box.min;
        return Vector2(inBox.x / box.x, inBox.y / box.y);
    };
    return {room.page,
            {Vector2(room.x, room.y), Vector2(room.x + width, room.y + height)},
            {share(ink.left - Rim, ink.bottom + Rim), share(ink.right + Rim, ink.top - Rim)},
            m_Filling};
}

LetterAtlas::Shelf LetterAtlas::TakeRoom(int width, int height) {
    const int shelfHeight = (height + 7) / 8 * 8;
    auto shelf = std::ranges::find_if(m_Shelves, [&](const Shelf& one) {
        // A height of 21 makes shelves of 24 and accepts those up to 36, so low letters don't
        // waste tall shelves.
        return one.height >= height && one.height <= shelfHeight * 3 / 2 && one.x + width <= PageSize;
    });
    if (shelf == m_Shelves.end()) {
        // The last shelf is always the lowest on the newest page. With no shelf yet, PageSize
        // forces a new page.
        int y = m_Shelves.empty() ? PageSize : m_Shelves.back().y + m_Shelves.back().height;
        if (y + shelfHeight > PageSize) {
            // A deque keeps its elements in place when it grows at the end, so the page pointers
            // held by shelves and pictures stay good.
            m_Pages.emplace_back(PageSize, PageSize);
            y = 0;
        }
        shelf = m_Shelves.insert(shelf, {&m_Pages.back(), 0, y, shelfHeight});
    }
    const Shelf room = *shelf;
    shelf->x += width;
    return room;
}
