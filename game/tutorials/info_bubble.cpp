/*
 * Switches the hub's tutorial bubbles on and off through their own object. The sequencer's bubble
 * also reports to the first-time guide when the player hides it, and a tap on it opens the
 * composer.
 */
#include "game/tutorials/info_bubble.h"

#include "game/analytics/analytics_manager.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/music/song/sequencer_manager.h"
#include "game/tutorials/ftue_tutorial_manager.h"
#include "game/tutorials/taps/tutorial_button_tap.h"

COMPONENT(InfoBubble, Component, Show, Hide)
COMPONENT(InfoBubbleSequencerUnlocked, InfoBubble, tutorialButtonTap, OnClick)

void InfoBubble::OnStart() {
    // Show may have run before the start; such a bubble has to stay up.
    if (!m_IsShowing) Hide(false);
}

void InfoBubble::Show() {
    m_IsShowing = true;
    Owner().SetActive(true);
}

void InfoBubble::Hide(bool) {
    m_IsShowing = false;
    Owner().SetActive(false);
}

void InfoBubbleSequencerUnlocked::Hide(bool isUserInput) {
    // OnStart hides with false, so the guide does not take that for the player's doing.
    if (isUserInput) FTUE_Tutorial_Manager::Instance()->CompleteHubButtonSequencer();
    InfoBubble::Hide(isUserInput);
}

void InfoBubbleSequencerUnlocked::OnClick() {
    if (IsAnyShowing<ParentAgeGate>()) return;
    for (const Ref<TutorialButtonTap>& hint : tutorialButtonTap) {
        // The first active hint takes the click; the composer opens even if there is none.
        if (!hint || !hint->Owner().IsActive()) continue;
        hint->OnClick();
        break;
    }
    EnterComposer();
}

void InfoBubbleSequencerUnlocked::EnterComposer() {
    AnalyticsManager::Instance()->SendButtonEvent(SceneLauncher::CurrentSceneType(), EButtonType::Sequencer);
    SequencerManager::Instance()->ResetSongLoadTypes();
    GUIController::Instance()->Sequencer();
}
