#pragma once

#include "engine/data/math.h"

// Which part of a track the editor shows, and how large. Places on the grid count in steps and rows; points are pixels from
// the lower left corner of the editor's area. The grid always fills that area.
class GridView {
public:
    static constexpr float SizeMin = 2;

    Vector2 area, grid;  // its pixels; the track's steps and rows
    float beat = 100;    // width of a beat and height of a row, in pixels at the default size
    float defaultSize = 5, sizeMax = 7.5f;
    int columnSteps = 4;  // of the notes that a tap adds: for short ones the beats widen, so that a finger can hit a column

    float Size() const { return m_Size; }  // as a camera's: a larger one shows more
    void SetSize(float size, Vector2 aroundPoint = {});
    Vector2 Corner() const { return m_Corner; }  // the place in the lower left corner
    void SetCorner(Vector2 place);               // as far as the grid goes
    void Scroll(Vector2 pixels) { SetCorner(m_Corner + InCells(pixels)); }

    float Beat() const { return beat * defaultSize / m_Size; }  // at this size, before any widening
    float SizeThatShows(float beats, float rows) const;
    Vector2 Cell() const;  // width of a step, height of a row
    Vector2 ToPoint(Vector2 place) const { return (place - m_Corner) * Cell(); }
    Vector2 ToPlace(Vector2 point) const { return m_Corner + InCells(point); }

private:
    Vector2 InCells(Vector2 pixels) const { return {pixels.x / Cell().x, pixels.y / Cell().y}; }

    Vector2 m_Corner;
    float m_Size = 5;
};
