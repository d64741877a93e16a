#pragma once

#include "engine/objects/component.h"

// Two gestures on a map, for developers. With the Tuner's `enableCheats` and
//     `enableCheatUnlockAll`, a quick run of taps on one spot opens every level of the song pack;
//     `enableCheatReset`, a long press that moves nothing empties the save.
class Debug_GameStateCommands : public Component {
public:
    int levelUnlockTapsCount = 7;
    float tapSeconds = 0.5f, tapDistance = 0.5f;  // at most so far from one tap to the next
    float holdSeconds = 5, holdDistance = 0.05f;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void OnTouchDown(Object* touch);
    void OnTouchUp(Object* touch);
    bool IsResetGesture(Vector2 place) const;
    bool CountTap(Vector2 place);  // true for the last of the run

    Vector2 m_HoldPosition, m_PreviousMapCameraPos, m_PreviousPosition;
    float m_PressTime = 0, m_PreviousTapTime = 0;
    int m_TapsCount = 0;
};

// Carries out the GameController's `currentCheatType` while no map is loaded, and leads back to a fresh one.
class CheatActivationScene : public Component {
protected:
    void OnStart() override { Activate(); }

private:
    Routine Activate();
};
