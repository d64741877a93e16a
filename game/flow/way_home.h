#pragma once

#include "engine/objects/component.h"

// The last resort after a fault: where its victim has left the screen covered, locked, or without anything that answers, the
// hub opens anew. It rests until a fault, and again once the screen has been free for a while.
// A pop-up in which a routine has failed closes.
class WayHome : public Component {
public:
    float patience = 6;  // seconds: longer than anything locks the screen by itself
    int vainTaps = 3;    // on the only thing that could be pressed

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    static void CloseAround(const Component& victim);
    bool IsLocked();
    void GoHome();

    Ref<Object> m_OnlyThing;
    int m_VainTaps = 0, m_KnownFaults = 0;
    float m_LockedSeconds = 0, m_FreeSeconds = 0;
    bool m_IsWatching = false;
};
