#pragma once

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"

class SpriteRenderer;

// What tells the phrase blocks of a puzzle apart: the colour of the paper, and the line on it.
class PhrasePicture : public Component {
public:
    Ref<SpriteRenderer> paper, line;
    std::vector<Color> colors;  // of each picture, as its line
    std::vector<Asset<Sprite>> lines;

    void Show(int picture);
};
