#pragma once

#include "engine/objects/ref.h"

class WorldInput;

// Keeps fingers off the world while something shows above it. A world that was locked already stays so.
class WorldInputLock {
public:
    void SetInput(WorldInput* input);  // without one it takes the scene's
    void Lock();
    void Release();

private:
    Ref<WorldInput> m_Input;
    bool m_HasLocked = false;
};
