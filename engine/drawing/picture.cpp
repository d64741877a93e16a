/*
 * Stores colours as eight-bit pixels and scales whole pictures. Reads and writes go through one
 * check of the coordinates, so a miss reads as clear and writes nothing. Resizing walks the rows
 * of the new picture on several threads, which share the source for reading only.
 */
#include "engine/drawing/picture.h"

#include <thread>

namespace {
Rgba ToBytes(Color color) {
    // Adding 0.5 before the cut rounds to the nearest: a half gives 127.5 + 0.5 = 128.
    const auto byte = [](float channel) { return static_cast<uint8_t>(Rgba::Share(channel) * 255 + 0.5f); };
    return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

Color Between(const Picture& picture, float x, float y) {
    // On the last column the right neighbour is the column itself; otherwise the clear colour from
    // outside would blend in.
    const int left = static_cast<int>(x), right = std::min(left + 1, picture.Width() - 1);
    const int lower = static_cast<int>(y), upper = std::min(lower + 1, picture.Height() - 1);
    const auto inRow = [&](int row) { return LerpUnclamped(picture.At(left, row), picture.At(right, row), x - left); };
    return LerpUnclamped(inRow(lower), inRow(upper), y - lower);
}

// Each core takes a slice of the rows; the caller's own thread the last one.
void ForEachRow(int rows, auto work) {
    // The core count may be unknown and come as 0, hence at least one slice. Ten rows on four
    // cores split at 0, 2, 5, 7 and 10.
    const int slices = Clamp(static_cast<int>(std::thread::hardware_concurrency()), 1, std::max(rows, 1));
    const auto slice = [&](int index) {
        for (int row = rows * index / slices; row < rows * (index + 1) / slices; ++row) work(row);
    };
    // Each jthread joins when this list is destroyed, so all rows are done on return.
    std::vector<std::jthread> workers;
    for (int index = 0; index + 1 < slices; ++index) workers.emplace_back(slice, index);
    slice(slices - 1);
}
}  // namespace

Picture::Picture(int width, int height, Color color)
    : m_Width(std::max(width, 0)),
      m_Height(std::max(height, 0)),
      m_Pixels(static_cast<size_t>(m_Width) * m_Height, ToBytes(color)) {}

Color Picture::At(int x, int y) const {
    if (!Has(x, y)) return Color::Clear();
    const Rgba pixel = m_Pixels[IndexOf(x, y)];
    return {pixel.r / 255.f, pixel.g / 255.f, pixel.b / 255.f, pixel.a / 255.f};
}

void Picture::Set(int x, int y, Color color) {
    if (Has(x, y)) m_Pixels[IndexOf(x, y)] = ToBytes(color);
}

std::vector<Color> Picture::Colors() const {
    std::vector<Color> colors;
    colors.reserve(m_Pixels.size());
    for (int y = 0; y < m_Height; ++y) {
        for (int x = 0; x < m_Width; ++x) colors.push_back(At(x, y));
    }
    return colors;
}

Picture Picture::Resized(int width, int height, EFilter filter) const {
    Picture resized(width, height);
    // This also keeps a width or height of 0 from the divisions below.
    if (m_Pixels.empty() || resized.m_Pixels.empty()) return resized;
    const bool isSmooth = filter == EFilter::Bilinear;  // then the last row and column are only ever neighbours
    // From 4 to 8 columns, smooth steps are 3 / 8 and end at 2.625, between the last two; point
    // steps are 0.5 and end at 3.5, cut to 3.
    const float stepX = static_cast<float>(m_Width - isSmooth) / width, stepY = static_cast<float>(m_Height - isSmooth) / height;
    ForEachRow(height, [&](int y) {
        for (int x = 0; x < width; ++x) {
            const float fromX = x * stepX, fromY = y * stepY;
            resized.Set(x, y, isSmooth ? Between(*this, fromX, fromY) : At(static_cast<int>(fromX), static_cast<int>(fromY)));
        }
    });
    return resized;
}
