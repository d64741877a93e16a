#pragma once

#include "engine/objects/component.h"

class Image;
class Text;

// The card of an instrument that comes with a song. Template: "library/gift_card".
class FreeInstrumentItem : public Component {
public:
    Ref<Image> imageIcon;
    Ref<Text> textName;

    void InitInstrumentItem(std::string_view instrumentName);
    void OnClick();
};
