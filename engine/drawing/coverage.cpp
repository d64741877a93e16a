/*
 * Sums up a picture as two bit grids, by going through the pixels of each cell once.
 */
#include "engine/drawing/coverage.h"

#include <cstring>

#include "engine/drawing/picture.h"

namespace {
// A cell counts one more pixel on each side, since smoothing reaches so far.
std::pair<int, int> PixelsOfCell(int cell, int length) {
    // The end is exclusive; of its 2, one makes up for rounding down and one is the margin. With a
    // length of 100, cell 1 touches pixels 1 to 3 and gets 0 to 4.
    return {std::max(cell * length / Coverage::Cells - 1, 0), std::min((cell + 1) * length / Coverage::Cells + 2, length)};
}
}  // namespace

Coverage Coverage::Of(const Picture& picture) {
    Coverage coverage;
    const int width = picture.Width();
    const Rgba* pixels = picture.Pixels().data();
    for (int row = 0; row < Cells; ++row) {
        const auto [top, bottom] = PixelsOfCell(row, picture.Height());
        for (int column = 0; column < Cells; ++column) {
            const auto [left, right] = PixelsOfCell(column, width);
            // All four channels are gathered at once. The alpha in inAll stays 255 only if each
            // pixel of the cell has all its alpha bits set.
            uint32_t inAny = 0, inAll = ~0u;
            for (int y = top; y < bottom; ++y) {
                for (int x = left; x < right; ++x) {
                    uint32_t pixel;
                    std::memcpy(&pixel, pixels + y * width + x, sizeof pixel);
                    inAny |= pixel;
                    inAll &= pixel;
                }
            }
            coverage.inked[row] |= uint64_t{inAny != 0} << column;
            coverage.solid[row] |= uint64_t{std::bit_cast<Rgba>(inAll).a == 255} << column;
        }
    }
    return coverage;
}
