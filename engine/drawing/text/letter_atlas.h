#pragma once

#include <deque>

#include "engine/drawing/text/font.h"
#include "engine/drawing/texture.h"

// In pixels. No step is larger than a half, so a letter is never shrunk so far that it shimmers.
inline constexpr int LetterSizes[] = {12, 16, 24, 32, 48, 64, 96, 128, 192, 256, 384};

struct LetterPicture {
    const Texture* page = nullptr;  // none where it has no ink
    Rect texels;
    Rect covers;      // shares of the shape's box, from its lower left corner
    int filling = 0;  // of the atlas, in which it was drawn
};

struct LetterPictures : std::array<LetterPicture, std::size(LetterSizes)> {};

// The pictures of shapes, each drawn when it is first shown in a size.
class LetterAtlas {
public:
    static LetterAtlas& ForThisFrame();
    static size_t SizeIndexFor(float pixelsOnScreen);

    const LetterPicture& PictureOf(LetterShape& shape, size_t sizeIndex) {
        if (!shape.pictures) shape.pictures = &m_Pictures.emplace_back();
        LetterPicture& picture = (*shape.pictures)[sizeIndex];
        if (picture.filling != m_Filling) picture = Draw(shape, sizeIndex);
        return picture;
    }

private:
    struct Shelf {
        Texture* page;
        int x, y, height;
    };

    LetterPicture Draw(const LetterShape& shape, size_t sizeIndex);
    Shelf TakeRoom(int width, int height);

    std::deque<LetterPictures> m_Pictures;
    std::deque<Texture> m_Pages;
    std::vector<Shelf> m_Shelves;
    int m_Filling = 1;
    int64_t m_Frame = -1;
};
