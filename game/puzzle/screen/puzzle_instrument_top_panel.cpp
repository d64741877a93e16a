/*
 * Chooses the bar that suits the puzzle and reports to analytics when the player switches effects
 * or key colors.
 */
#include "game/puzzle/screen/puzzle_instrument_top_panel.h"

#include "game/analytics/analytics_manager.h"

COMPONENT(PuzzleInstrumentTopPanel, VirtualInstrumentTopPanel)

void PuzzleInstrumentTopPanel::RefreshContent(ELevelType puzzleType) { Refresh(IsRiver(puzzleType)); }

void PuzzleInstrumentTopPanel::OnToggleEffects() {
    // The base goes first, so that IsEffects below gives the state after the toggle and the
    // matching event is sent.
    VirtualInstrumentTopPanel::OnToggleEffects();
    if (IsEffects()) return AnalyticsManager::Instance()->SendPuzzlePianoKeyboardToggleEffectsOnEvent();
    AnalyticsManager::Instance()->SendPuzzlePianoKeyboardToggleEffectsOffEvent();
}

void PuzzleInstrumentTopPanel::OnToggleKeyColors() {
    VirtualInstrumentTopPanel::OnToggleKeyColors();
    if (IsColoredKeys()) return AnalyticsManager::Instance()->SendPuzzlePianoKeyboardToggleColorsOnEvent();
    AnalyticsManager::Instance()->SendPuzzlePianoKeyboardToggleColorsOffEvent();
}
