#pragma once

#include "game/backend/server_manager.h"
#include "game/core/startup/loading_step.h"

// The last resort after a fault: where its victim has left the screen covered, locked, or without anything that answers, the
// hub opens anew. It rests until a fault, and again once the screen has been free for a while.
// Before the first screen it passes over the step that never ends.
// A pop-up in which a routine has failed closes.
class WayHome : public Component {
public:
    float patience = 6;        // seconds: longer than anything locks the screen by itself
    float startPatience = 20;  // longer than a step of the start-up lasts, or a call waits for its answer
    int vainTaps = 3;          // on the few things that could be pressed

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    using StepOfStart = std::pair<ELoadingState, ServerManager::EState>;

    static void CloseAround(const Component& victim);
    bool IsLocked();
    void GoHome();
    void WatchStart();

    std::vector<Ref<Object>> m_FewThings;  // all that can be pressed, where that is next to nothing
    int m_VainTaps = 0, m_KnownFaults = 0;
    float m_LockedSeconds = 0, m_FreeSeconds = 0, m_WentHomeAt = -INFINITY;
    bool m_IsWatching = false;
    StepOfStart m_StepOfStart;
};
