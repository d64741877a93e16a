#pragma once

#include "tests/driver/player.h"

// 4:3, 16:9 and 20:9, at half the size, since pictures are painted in software:
//     for (const auto [width, height] : ScreenShapes) { player.SetScreen(width, height); …open it… ExpectSoundScreen(player,
//     "shop"); }
inline constexpr std::pair<int, int> ScreenShapes[] = {{720, 540}, {960, 540}, {1200, 540}};

// What the game is held in, at half its pixels. Millimetres come from the diagonal.
struct Handheld {
    std::string_view name;
    int width, height;
    float inches;

    float Dpi() const { return Vector2(static_cast<float>(width), static_cast<float>(height)).Length() / inches; }
};
inline constexpr Handheld Handhelds[] = {{"tablet", 1024, 768, 9.7f},
                                         {"cheap tablet", 640, 400, 8},
                                         {"small phone", 800, 360, 5.5f},
                                         {"phone", 1170, 540, 6.3f},
                                         {"older phone", 960, 540, 5.5f}};

// Checks the interface as it stands, and writes build/pictures/NAME_WIDTH.png. Of a screen with a pop-up only the pop-up counts.
// No text may leave its box, be cut off, covered, unfilled or empty; no control may be off the screen, under another, smaller
// than the look allows or bound to nothing. The same holds on the handhelds of about that shape, where fingers and eyes judge in
// millimetres: targets, capitals, and the contrast of letters with what lies behind them. hand_NAME.png shows a fingertip on the
// smallest control of a small phone, hand_NAME_WIDTH.png another device that has a fault. Objects named in `except`, and all
// below them, are passed over: say why at the call.
void ExpectSoundScreen(Player& player, std::string_view name, const std::vector<std::string>& except = {});

// The same for what is open now, at all three shapes, as if its window were pulled; the screen then has its size again.
// It takes four frames, and paints only the narrowest. What is laid out once, as it opens, needs the loop above.
void ExpectSoundAtEveryShape(Player& player, std::string_view name, const std::vector<std::string>& except = {});

std::vector<std::string> ScreenFaults(const std::vector<std::string>& except = {});  // each "Path: what is wrong"
