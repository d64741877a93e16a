#pragma once

#include "engine/objects/component.h"

// The last resort after a fault: where its victim has left the screen covered or locked, the hub opens.
class WayHome : public Component {
public:
    float patience = 6;  // seconds: longer than anything locks the screen by itself

protected:
    void OnFrame() override;

private:
    float m_LockedSeconds = 0;
    int m_KnownFaults = 0;  // since which the screen was free
};
