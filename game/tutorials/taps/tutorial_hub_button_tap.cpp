/*
 * Starts a hub hint once the save reaches awaitedStep and the main canvas is enabled.
 * BlockerMaskFront is up from then until Activate, or until the hint turns out not to be due.
 */
#include "game/tutorials/taps/tutorial_hub_button_tap.h"

#include "game/core/save/save_manager.h"
#include "game/ui/popups/blockers.h"
#include "game/world/hub/canvas_hub_manager.h"

COMPONENT(TutorialHubButtonTap, TutorialButtonTap, awaitedStep)

namespace {
constexpr float PollTime = 0.25f;
}

void TutorialHubButtonTap::Setup() {
    TutorialButtonTap::Setup();
    if (!IsActivating()) WaitForStep();
}

bool TutorialHubButtonTap::Activating() {
    if (!TutorialButtonTap::Activating()) return false;
    BlockerMaskFront::Instance()->Show();
    return true;
}

void TutorialHubButtonTap::Activate() {
    TutorialButtonTap::Activate();
    BlockerMaskFront::Instance()->Hide();
}

Routine TutorialHubButtonTap::WaitForStep() {
    do {
        co_await Seconds(PollTime);
    } while (SaveManager::Instance()->TutorialState_FTUE() != awaitedStep);
    while (!CanvasHubManager::Instance()->IsHubMainCanvasEnabled()) co_await Frame();
    BlockerMaskFront::Instance()->Show();
    co_await Seconds(PollTime);
    // Calls the base's Setup, as the override here would start another WaitForStep. With
    // isFtueTutorial, awaitedStep must also be in requiredFtueState.
    TutorialButtonTap::Setup();
    if (!IsActivating()) BlockerMaskFront::Instance()->Hide();
}
