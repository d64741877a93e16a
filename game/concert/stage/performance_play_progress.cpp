/*
 * Turns the position of the song clock into two events, one for a new column and one for a new
 * bar, and begins another pass at the song's end.
 */
#include "game/concert/stage/performance_play_progress.h"

COMPONENT(PerformancePlayProgress, Component)

void PerformancePlayProgress::OnFrame() {
    while (IsAtEnd()) {
        BeginNextPass();
        // With -1 in both, column 0 and bar 0 of the next pass count as new, even in a song of a
        // single bar.
        m_PreviousGridSlot = m_CurrentBar = -1;
    }
    const int column = CurrentGridSlot(), bar = column / m_BarGridSlotCount;
    if (column != std::exchange(m_PreviousGridSlot, column)) onNextStep.Raise(column);
    if (bar != std::exchange(m_CurrentBar, bar)) onNextSongBar.Raise();
}

void PerformancePlayProgress::Init(int gridSlotCount, int barGridSlotCount) {
    m_BarGridSlotCount = std::max(barGridSlotCount, 1);
    SetLength(gridSlotCount);
    Stop();
}

void PerformancePlayProgress::Play() {
    Run();
    SetOn(true);
    OnFrame();
}

void PerformancePlayProgress::Pause() {
    OnFrame();  // the song may have ended since the last frame
    Hold();
    SetOn(false);
}

void PerformancePlayProgress::Stop() {
    Rewind();
    m_PreviousGridSlot = -1;
    // Bar 0 counts as told already, so the first start raises only the column event.
    m_CurrentBar = 0;
    SetOn(false);
}
