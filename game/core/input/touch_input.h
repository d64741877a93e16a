#pragma once

#include "engine/objects/component.h"

class WorldInput;

// Hands the device's fingers, and the mouse, to the scene's WorldInput. Switch it off to lock the scene's controls.
class TouchInput : public SingletonComponent<TouchInput> {
public:
    bool IsActive() const;  // the scene has a receiver
    int ActiveTouchCount() const { return m_TouchInputCounter; }
    void FlushGameWorldTouches();

protected:
    bool NewestWins() const override { return true; }
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override { m_TouchInputCounter = 0; }

private:
    Ref<WorldInput> m_WorldInput;
    int m_TouchInputCounter = 0;
};
