#pragma once

#include "engine/input/input.h"
#include "engine/objects/component.h"

// A stopwatch, to put around whatever seems slow.
class Debug_Timer : public SingletonComponent<Debug_Timer> {
public:
    static double Now();  // seconds by the machine: the game's clocks stand still inside a frame

    void ActivateTimer() { m_StartTime = Now(); }
    void ShowResults();  // logs and stops; nothing unless it runs

private:
    std::optional<double> m_StartTime;
};

// A key hides and shows its first children. It switches itself off at its start: switch it on to use it.
class Debug_DisableWings : public Component {
public:
    EKey key = EKey::W;

protected:
    void OnStart() override { SetOn(false); }
    void OnFrame() override;
};
