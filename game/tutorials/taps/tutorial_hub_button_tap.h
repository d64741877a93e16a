#pragma once

#include "game/tutorials/taps/tutorial_button_tap.h"

// Waits in the hub for a step of the guide, and blocks all taps from then until it shows.
class TutorialHubButtonTap : public TutorialButtonTap {
public:
    EFirstTimeUserExperience awaitedStep = EFirstTimeUserExperience::HubButtonLibrary;  // or HubButtonSequencer

    void Activate() override;

protected:
    void Setup() override;
    bool Activating() override;

private:
    Routine WaitForStep();
};
