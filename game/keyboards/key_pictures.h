#pragma once

#include <map>

#include "engine/objects/component.h"

class Sprite;

// What keys and pads are made of, in every scene. On the panel's canvas.
class KeyPictures : public Component {
public:
    Asset<Template> whiteKey, blackKey, pad;
    std::vector<Asset<Sprite>> signSprites;                  // one for each colour of the wheel
    std::map<std::string, std::vector<Asset<Sprite>>> kits;  // by instrument: what each pad strikes
};
