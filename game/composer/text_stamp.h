#pragma once

#include <map>

#include "engine/drawing/text/text_layout.h"
#include "engine/objects/component.h"

class Batch;
class Text;

// Prints short texts in the look of one hidden Text, for a graphic that shows many of them without an object for each.
class TextStamp {
public:
    struct Place {
        Vector2 position;  // in the space of the graphic's object
        float scale = 1;
        float widthMax = INFINITY;
    };

    void Print(Batch& batch, const Object& graphic, Text& look, const std::string& text, Place place);

private:
    std::map<std::string, TextLayout> m_Layouts;
};
