#pragma once

#include "engine/objects/component.h"

class Sprite;

struct DrumPadPictures {
    std::string instrument;
    std::vector<Asset<Sprite>> pictures;  // of what each pad strikes
};

// What keys and pads are made of, in every scene. On the panel's canvas.
class KeyPictures : public Component {
public:
    Asset<Template> whiteKey, blackKey, pad;
    std::vector<Asset<Sprite>> signSprites;  // one for each colour of the wheel
    std::vector<DrumPadPictures> kits;
};
