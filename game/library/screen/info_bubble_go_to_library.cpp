/*
 * Leads from the hub into the library, by a tap on the house or on the bubble beside it. Both taps
 * end in EnterLibrary, which reports the button, opens the songs and fades the music out.
 */
#include "game/library/screen/info_bubble_go_to_library.h"

#include "game/analytics/analytics_manager.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/core/util/presence.h"
#include "game/library/screen/library_screen.h"
#include "game/tutorials/ftue_tutorial_manager.h"
#include "game/tutorials/taps/tutorial_button_tap.h"
#include "game/ui/exclamation_manager.h"
#include "game/world/hub/canvas_hub_manager.h"

COMPONENT(InfoBubbleGoToLibrary, InfoBubble, tutorialButtonTap, OnClick)
COMPONENT(ButtonLibrary, Component, exclamationSpawner, OnColliderTouchUp)

namespace {
void EnterLibrary() {
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Hub, EButtonType::OpenMainLibrary);
    LibraryScreen::Instance()->OpenSongsLibrary();
    LibraryScreen::Instance()->FadeMusicSilent();
}
}  // namespace

void ButtonLibrary::OnEnable() { exclamationSpawner->Refresh(); }

void ButtonLibrary::OnColliderTouchUp(Object*) {
    if (!CanvasHubManager::IsGameUiActive()) EnterLibrary();
}

void InfoBubbleGoToLibrary::Hide(bool isUserInput) {
    // Hiding by code leaves the tutorial step open; the player's own tap completes it.
    if (isUserInput) FTUE_Tutorial_Manager::Instance()->CompleteHubButtonLibrary();
    InfoBubble::Hide(isUserInput);
}

void InfoBubbleGoToLibrary::OnClick() {
    if (IsAnyShowing<ParentAgeGate>()) return;
    // Entries may be null or inactive, so the first active hint gets the tap, before the library
    // opens over the hub.
    const auto hint = std::ranges::find_if(tutorialButtonTap, [](const auto& each) { return each && each->Owner().IsActive(); });
    if (hint != tutorialButtonTap.end()) (*hint)->OnClick();
    EnterLibrary();
}
