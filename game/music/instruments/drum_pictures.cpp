/*
 * Finds the picture for one row of an instrument, with an empty asset for unknown names and rows
 * out of range.
 */
#include "game/music/instruments/drum_pictures.h"

#include "engine/drawing/sprite.h"

Asset<Sprite> PictureOfDrum(const DrumPictures& pictures, const std::string& instrumentName, int row) {
    const auto kit = pictures.find(instrumentName);
    const bool hasRow = kit != pictures.end() && row >= 0 && row < std::ssize(kit->second);
    return hasRow ? kit->second[row] : Asset<Sprite>();
}
