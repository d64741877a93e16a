#pragma once

#include "engine/objects/component.h"

// Decides when to ask for a rating: only with a store, only grown-ups, and only after some days of playing.
// What it remembers stays on the device.
class RatePrompt : public Component {
public:
    std::string storeAddress;
    int sessionsUntilPrompt = 5, daysUntilPrompt = 3, daysUntilReminder = 14;

    void CountSession();
    bool IsDue() const;
    void OnPromptClosed() { WaitDays(daysUntilReminder); }
    void NeverAgain();
    void OpenStorePage() const;

private:
    void WaitDays(int days);
};
