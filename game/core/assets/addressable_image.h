#pragma once

#include "engine/objects/component.h"

// Gives the image on its object a sprite after the scene has loaded, and takes it away when the scene is left.
class AddressableImage : public Component {
public:
    std::string addressableSprite;  // one that is missing leaves the image without

    void Clear();

protected:
    void OnCreate() override;

private:
    Routine Load();
};
