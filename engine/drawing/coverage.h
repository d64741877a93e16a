#pragma once

#include <array>
#include <cstdint>

class Picture;

// Where a picture is clear and where it is solid, in 64 by 64 cells. A number is a row from the top, a bit a cell from the left.
struct Coverage {
    static constexpr int Cells = 64;
    using Rows = std::array<uint64_t, Cells>;

    Rows inked{};  // some pixel there shows
    Rows solid{};  // nothing shines through any

    static Coverage Of(const Picture& picture);
    static uint64_t Bits(int first, int last) { return (~0ull << first) & (~0ull >> (Cells - 1 - last)); }
};
