#include "game/puzzle/screen/puzzle_instrument_top_panel.h"

#include "game/analytics/analytics_manager.h"

COMPONENT(PuzzleInstrumentTopPanel, Component, OnClose, OnToggleEffects, OnToggleKeyColors)

void PuzzleInstrumentTopPanel::RefreshContent(ELevelType puzzleType) {
    m_IsRhythmPuzzle = puzzleType == ELevelType::RiverBasic || puzzleType == ELevelType::RiverMelody;
    if (parentSwipeArea) parentSwipeArea->SetActive(!m_IsRhythmPuzzle);
    VirtualInstrumentTopPanel::RefreshContent();
}

void PuzzleInstrumentTopPanel::UpdateToggleKeyColors() {
    if (VirtualInstrumentManager* keyboard = Keyboard()) keyboard->SetEnabledColoredPianoKeys(isColoredKeys);
    VirtualInstrumentTopPanel::UpdateToggleKeyColors();
}

void PuzzleInstrumentTopPanel::OnClose() {
    if (VirtualInstrumentManager* keyboard = Keyboard()) keyboard->Hide(false);
    VirtualInstrumentTopPanel::OnClose();
}

void PuzzleInstrumentTopPanel::OnToggleEffects() {
    VirtualInstrumentTopPanel::OnToggleEffects();
    if (isEffects) return AnalyticsManager::Instance()->SendPuzzlePianoKeyboardToggleEffectsOnEvent();
    AnalyticsManager::Instance()->SendPuzzlePianoKeyboardToggleEffectsOffEvent();
}

void PuzzleInstrumentTopPanel::OnToggleKeyColors() {
    VirtualInstrumentTopPanel::OnToggleKeyColors();
    if (isColoredKeys) return AnalyticsManager::Instance()->SendPuzzlePianoKeyboardToggleColorsOnEvent();
    AnalyticsManager::Instance()->SendPuzzlePianoKeyboardToggleColorsOffEvent();
}

VirtualInstrumentManager* PuzzleInstrumentTopPanel::Keyboard() const {
    if (m_IsRhythmPuzzle) return PuzzleDrumKeyboardManager::Instance();
    return PuzzlePianoKeyboardManager::Instance();
}
