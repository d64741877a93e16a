#pragma once

#include "engine/objects/component.h"

class Text;

// The heading of a section in a scrolling list. Template: "library/list_header".
class CommonListCategoryItem : public Component {
public:
    Ref<Text> textCategoryName;

    void Init(const std::string& name);
};
