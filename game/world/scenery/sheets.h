#pragma once
// The large paper sheets that all landscapes are made of.

#include "engine/drawing/renderer.h"

class Sprite;

// Rings of paper around a sun on its object, before a sky that reaches past every screen. Keep it in a StillScenery.
class SkyRings : public Renderer {
public:
    Asset<Sprite> sprite;       // white
    bool isQuarter = false;     // of a ring: it is mirrored to a whole one
    float turn = 0;             // degrees from ring to ring, so that their cut edges differ
    std::vector<float> scales;  // of the sprite, from the sun outwards
    std::vector<Color> colors;  // for these; the last is the sky's

    Rect Bounds() const override;

protected:
    void Draw(Batch& batch) override;
};

// Rows of tiles: hills, waves, a floor, the earth below it. Only those in sight cost anything.
class SpriteStrip : public Renderer {
public:
    std::vector<Asset<Sprite>> sprites;  // in turn; of one size
    Color color;
    float step = 1;              // from tile to tile
    int first = -32, last = 32;  // tile 0 has its pivot on the object
    int rows = 1;                // each further one lies lower, and over the one before
    float rowStep = 1;
    float rowShift = 0;  // of every other row, sideways

    Rect Bounds() const override;

protected:
    void Draw(Batch& batch) override;

private:
    Rect PlaceOf(int tile, int row) const;
    const Sprite& SpriteOf(int tile) const;
};
