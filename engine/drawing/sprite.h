#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/asset.h"
#include "engine/drawing/texture.h"

class Picture;

// A drawing, in several sizes. In data its name in the pictures' index: "ui/panel".
class Sprite {
public:
    struct Border {
        float left = 0, top = 0, right = 0, bottom = 0;
        bool operator==(const Border&) const = default;
    };
    struct Piece {
        std::shared_ptr<Texture> texture;
        Rect texels;                  // from the texture's upper left corner
        Rect covers{{0, 0}, {1, 1}};  // shares of the sprite, from its upper left corner
    };
    struct Level {
        float scale = 1;
        std::vector<Piece> pieces;  // one, unless it is too large for a page
    };

    std::string name;
    Vector2 size;               // in pixels of a screen 1080 high
    Vector2 pivot{0.5f, 0.5f};  // a share of the size, from the lower left corner
    Border border;              // in pixels; never stretched
    float pixelsPerUnit = 100;
    std::vector<Level> levels;  // the largest first

    static std::shared_ptr<Sprite> Load(std::string_view name);  // for Asset<Sprite>
    static Asset<Sprite> FromPicture(const Picture& picture, float pixelsPerUnit = 100, Vector2 pivot = {0.5f, 0.5f});
    static Asset<Sprite> FromBytes(std::string_view pngOrJpeg, float pixelsPerUnit = 100);  // none where they are bad

    // Reads the smallest size of every loaded sprite, to be shown while another one is on its way.
    static void KeepStandIns();

    bool IsSliced() const { return border != Border(); }
    Vector2 WorldSize() const { return size / pixelsPerUnit; }
    Rect Place() const { return Place(WorldSize()); }  // around its pivot, in world units
    Rect Place(Vector2 drawnSize) const { return {-drawnSize * pivot, drawnSize - drawnSize * pivot}; }
};
