#pragma once

#include "engine/objects/component.h"

// Saves what is only in memory when the game goes to the background or ends, and pauses a level on the way back.
class PauseStateManager : public SingletonComponent<PauseStateManager> {
public:
    bool isSkipNextPause = false;  // the game itself is about to open a sheet of the system

    // In the background, where saves stay on the device. False where there is no manager.
    static bool IsPaused() { return Instance() && Instance()->m_IsPaused; }

    void OnPausedAction();
    void OnResumedAction();

protected:
    void OnCreate() override;

private:
    void OnQuit();

    bool m_IsPaused = false;
};
