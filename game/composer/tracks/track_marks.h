#pragma once

#include "engine/interface/graphic.h"

class Sprite;

// A whole track in one rectangle: its bar lines, and a mark for each note, which jumps as it sounds. `color` is the lines'.
class TrackMarks : public Graphic {
public:
    Asset<Sprite> mark;
    int trackNumber = 0;

protected:
    void Paint(Batch& batch, float alpha) override;

private:
    void PaintBarLines(Batch& batch) const;
};
