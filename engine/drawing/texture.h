#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "engine/data/math.h"

struct Coverage;

// Four bytes a pixel.
struct Rgba {
    uint8_t r = 0, g = 0, b = 0, a = 0;

    // With its colours multiplied with its alpha, as textures and triangles have them.
    static Rgba Premultiplied(Color color) {
        const float alpha = Share(color.a) * 255;
        const auto byte = [alpha](float channel) { return static_cast<uint8_t>(Share(channel) * alpha + 0.5f); };
        return {byte(color.r), byte(color.g), byte(color.b), byte(1)};
    }
    static float Share(float value) { return value > 0 ? (value < 1 ? value : 1) : 0; }  // 0 for what is no number

    bool operator==(const Rgba&) const = default;
};

// Pixels to draw from, multiplied with their alpha, rows from the top. They reach the graphics card only when they are
// drawn, so a texture can be made and written without a display.
class Texture {
public:
    Texture(int width, int height);                    // clear
    Texture(int width, int height, std::string file);  // an atlas page of the content, read when it is first drawn from
    Texture(const Texture&) = delete;
    ~Texture();

    int Width() const { return m_Width; }
    int Height() const { return m_Height; }

    // Replaces a rectangle of `width` pixels a row. What was drawn from it earlier in this frame changes too.
    void Write(int x, int y, int width, std::span<const Rgba> pixels);
    void Clear();

    uint64_t Version() const { return m_Version; }  // no two textures, and no two states of one, have the same
    bool IsReady() const { return m_IsReady; }  // drawing from it now would wait for no file, nor move one to the graphics card
    void Prefetch() const;                      // reads its file on another thread
    void KeepAsStandIn() const;                 // the same, and it stays in memory for as long as it lives
    const Coverage* KnownCoverage() const;      // of a page that has been on the graphics card

private:
    friend class GraphicsCard;
    struct Store;

    int m_Width, m_Height;
    mutable bool m_IsReady;
    uint64_t m_Version;
    std::unique_ptr<Store> m_Store;
};
