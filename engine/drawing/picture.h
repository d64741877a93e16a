#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/texture.h"

// A picture in memory: rows from the bottom, colours not multiplied with their alpha, kept in eight bits each.
class Picture {
public:
    enum class EFilter { Point, Bilinear };

    Picture() = default;
    Picture(int width, int height, Color color = Color::Clear());
    // From PNG or JPEG. What is cut short, damaged or too large gives none and a warning.
    static std::optional<Picture> Decode(std::string_view bytes);

    int Width() const { return m_Width; }
    int Height() const { return m_Height; }
    Color At(int x, int y) const;  // clear outside the picture
    void Set(int x, int y, Color color);
    std::vector<Color> Colors() const;
    // As files and textures have them: rows from the top.
    std::span<Rgba> Pixels() { return m_Pixels; }
    std::span<const Rgba> Pixels() const { return m_Pixels; }

    Picture Resized(int width, int height, EFilter filter) const;  // on all cores; returns when it is done

    std::string ToPng() const;

private:
    size_t IndexOf(int x, int y) const { return static_cast<size_t>(m_Height - 1 - y) * m_Width + x; }
    bool Has(int x, int y) const { return x >= 0 && y >= 0 && x < m_Width && y < m_Height; }

    int m_Width = 0, m_Height = 0;
    std::vector<Rgba> m_Pixels;
};
