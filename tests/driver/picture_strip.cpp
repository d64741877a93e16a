/*
 * Gathers shrunken captures of the screen in memory and writes them as one sheet when the strip is
 * destroyed.
 */
#include "tests/driver/picture_strip.h"

#include <filesystem>
#include <fstream>

#include "engine/drawing/drawing.h"
#include "game/folders.h"

namespace {
constexpr int Columns = 3, Gap = 4;
}  // namespace

PictureStrip::~PictureStrip() {
    if (m_Pictures.empty()) return;
    // Rounded up: seven pictures take three rows. The first picture's height sets that of all
    // rows, so the screen should keep its shape meanwhile.
    const int count = static_cast<int>(m_Pictures.size()), rows = (count + Columns - 1) / Columns;
    const int width = m_Width + Gap, height = m_Pictures.front().Height() + Gap;
    Picture sheet(std::min(count, Columns) * width, rows * height, Color::Black());
    for (int index = 0; index < count; ++index) {
        const Picture& picture = m_Pictures[index];
        // Pixels count from the bottom, so the first row gets the highest place: of seven
        // pictures, the first is two rows up and the last at 0.
        const int left = index % Columns * width, bottom = (rows - 1 - index / Columns) * height;
        for (int y = 0; y < picture.Height(); ++y) {
            for (int x = 0; x < m_Width; ++x) sheet.Set(left + x, bottom + y, picture.At(x, y));
        }
    }
    const std::string folder = Join(SourceFolder(), "/build/pictures/");
    std::filesystem::create_directories(folder);
    std::ofstream(Join(folder, m_Name, ".png"), std::ios::binary) << sheet.ToPng();
}

void PictureStrip::Add() {
    const Picture whole = Drawing::Capture();
    m_Pictures.push_back(whole.Resized(m_Width, m_Width * whole.Height() / whole.Width(), Picture::EFilter::Bilinear));
}

void PictureStrip::Film(int count, float secondsBetween) {
    for (int index = 0; index < count; ++index) {
        // Not before the first: nine pictures 0.2 seconds apart take 1.6 seconds.
        if (index > 0) m_Player.Wait(secondsBetween);
        Add();
    }
}

std::function<void()> PictureStrip::Every(float seconds, int atMost) {
    // Counts calls, at 60 to the second: 0.5 takes a picture at the first call, the 31st and so
    // on. The limit includes pictures added in other ways. The function points to this strip,
    // which must outlive it.
    return [this, atMost, period = std::max(RoundToInt(seconds * 60), 1), frame = 0]() mutable {
        if (frame++ % period == 0 && std::ssize(m_Pictures) < atMost) Add();
    };
}
