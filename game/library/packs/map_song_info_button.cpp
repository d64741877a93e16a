/*
 * Reports a tap on the map's info button and opens the song info pop-up, unless a scene switch has
 * already been requested.
 */
#include "game/library/packs/map_song_info_button.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/puzzle/cards/puzzle_song_info_pop_up.h"

COMPONENT(MapSongInfoButton, Component, OnClick)

void MapSongInfoButton::ShowSongInfo() {
    if (GUIController::Instance()->IsSwitchRequested()) return;  // another finger was first
    AnalyticsManager::Instance()->SendMapSongInfoButtonEvent();
    // The pop-up may have no instance, and then the tap is reported but nothing opens.
    if (const auto info = PuzzleSongInfoPopUp::Instance()) info->ShowPopUp(false);
}
