#pragma once

#include "engine/objects/component.h"

// Shows the reward for a solved puzzle before the camera, with a sound from the AudioSource on its object.
class InstantiateOnVictory : public Component {
public:
    Asset<Template> objectTemplate;
    Vector3 position;  // from the camera
    Vector3 rotation;  // degrees
    float delay = 0;

    void Activate() { ShowAfterDelay(); }
    void Deactivate();

private:
    Routine ShowAfterDelay();

    Ref<Object> m_ShownObject;
};
