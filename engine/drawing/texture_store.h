#pragma once

#include <vector>

#include "engine/drawing/page_reader.h"

struct SDL_Texture;

// Where a texture's pixels are. Shared by Texture and GraphicsCard alone.
struct Texture::Store {
    SDL_Texture* onCard = nullptr;

    std::vector<Rgba> pixels;            // of one that is written to
    int firstNewRow = 0, endNewRow = 0;  // not yet on the card

    std::string file;                   // of a page
    std::optional<PageReader> reading;  // until it is on the card
    std::optional<Coverage> coverage;
    bool isStandIn = false;   // stays although it isn't drawn from
    int64_t lastPainted = 0;  // the number of that picture
};
