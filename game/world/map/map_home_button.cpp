/*
 * Shows or hides the way back to the hub by the tutorial step reached, and on a tap records the
 * event and asks for the hub.
 */
#include "game/world/map/map_home_button.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/util/presence.h"
#include "game/puzzle/cards/puzzle_song_info_pop_up.h"

COMPONENT(MapHomeButton, Component, OnClick)

namespace {
bool IsGuidePast(EFirstTimeUserExperience step) { return SaveManager::Instance()->TutorialState_FTUE() > step; }
}  // namespace

void MapHomeButton::OnStart() { Owner().SetActive(IsGuidePast(EFirstTimeUserExperience::BackToHub)); }

// Opens earlier than OnStart, which keeps the button hidden during the BackToHub step itself.
void MapHomeButton::Refresh() { Owner().SetActive(IsGuidePast(EFirstTimeUserExperience::FirstSong)); }

void MapHomeButton::OnClick() {
    if (GUIController::Instance()->IsSwitchRequested() || IsAnyShowing<PuzzleSongInfoPopUp>())
        return;  // another finger was first
    AnalyticsManager::Instance()->SendMapHomeButtonEvent();
    // Ends the gameplay time that the map started in OnRunning.
    AnalyticsManager::Instance()->DeactivateSongGameplayTime();
    GUIController::Instance()->Hub();
}
