#pragma once

#include "engine/objects/component.h"

class Image;
class Text;

// The heading of a section in a scrolling list. Template: "library/list_header".
class CommonListCategoryItem : public Component {
public:
    Ref<Text> textCategoryName;
    Ref<Image> spriteBackground;  // may be none

    void Init(const std::string& name);
    void SetBackgroundColor(Color color);
};
