#pragma once

#include "engine/drawing/picture.h"

// What a script of tools/art prints: RunArtTool("convert.mjs world hub"). Throws where it fails.
std::string RunArtTool(std::string_view commandLine);

std::string BytesOf(const std::string& path);  // of a file that such a script wrote

// A screen as tools/art draws it, 1080 high. Takes a second or two, and leaves it in build/mockups/.
Picture MockUp(std::string_view screen, int width = 1920);

// The share of the pixels that the eye tells apart. Smoothed edges alone make up to 0.01.
float ShareThatDiffers(const Picture& a, const Picture& b);

Picture PartOf(const Picture& picture, Vector2 lowerLeft, int width, int height);
