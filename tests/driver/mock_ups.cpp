/*
 * Runs the art scripts through a shell and compares pictures, so that a screen can be held against
 * its mock-up. MockUp has a script draw the screen, takes the file's path from the printed text
 * and decodes that file. ShareThatDiffers and PartOf then work on pictures alone.
 */
#include "tests/driver/mock_ups.h"

#include <cstdio>
#include <fstream>
#include <sstream>

#include "engine/data/log.h"
#include "game/folders.h"

constexpr int VisibleDifference = 32;  // of 255

std::string RunArtTool(std::string_view commandLine) {
    setenv("ART_FOLDER", Join(SourceFolder(), "/tools/art").c_str(), 1);  // the shell then reads no path as a command
    FILE* pipe = popen(Join("cd \"$ART_FOLDER\" && node ", commandLine).c_str(), "r");
    if (!pipe) throw std::runtime_error("no shell");
    std::string printed;
    char buffer[4096];
    while (const size_t count = fread(buffer, 1, sizeof buffer, pipe)) printed.append(buffer, count);
    // Waits for the script to end. A failed change of folder counts as well, since node then never
    // starts.
    if (pclose(pipe) != 0) throw std::runtime_error(Join("failed: ", commandLine));
    return printed;
}

std::string BytesOf(const std::string& path) {
    std::ostringstream bytes;
    // A file that can't be opened gives an empty string, not an exception.
    bytes << std::ifstream(path, std::ios::binary).rdbuf();
    return bytes.str();
}

Picture MockUp(std::string_view screen, int width) {
    const std::string printed = RunArtTool(Join("mockups.mjs ", screen, " --width=", width));
    // The first printed line is the path. The script ran in another folder, so a relative path
    // would be looked up in the wrong place.
    return Picture::Decode(BytesOf(printed.substr(0, printed.find('\n')))).value();
}

float ShareThatDiffers(const Picture& a, const Picture& b) {
    if (a.Width() != b.Width() || a.Height() != b.Height()) return 1;
    const Rgba *one = a.Pixels().data(), *other = b.Pixels().data();
    int differing = 0;
    for (const Rgba* end = one + a.Pixels().size(); one != end; ++one, ++other) {
        // A pixel counts once, however many channels differ; 100 against 132 still passes, 133
        // doesn't. Alpha is not compared.
        differing += abs(one->r - other->r) > VisibleDifference || abs(one->g - other->g) > VisibleDifference ||
                     abs(one->b - other->b) > VisibleDifference;
    }
    return static_cast<float>(differing) / (a.Width() * a.Height());
}

Picture PartOf(const Picture& picture, Vector2 lowerLeft, int width, int height) {
    const int left = static_cast<int>(lowerLeft.x), bottom = static_cast<int>(lowerLeft.y);
    Picture part(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) part.Set(x, y, picture.At(left + x, bottom + y));
    }
    return part;
}
