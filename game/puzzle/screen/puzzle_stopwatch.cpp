/*
 * Measures one puzzle in real time and runs the level's clock alongside, if there is one. Seconds
 * gives 0 until Stop has set the end.
 */
#include "game/puzzle/screen/puzzle_stopwatch.h"

#include "engine/time/time.h"
#include "game/puzzle/engine/level/puzzle_level_timer.h"

namespace {
double Now() { return Time::ToSeconds(Time::RealUnits()); }
}  // namespace

void PuzzleStopwatch::Start() {
    if (const auto clock = PuzzleLevelTimerManager::Instance()) {
        clock->SetPuzzleStarted(true);
        clock->Continue();
    }
    m_Start = m_End = Now();
}

void PuzzleStopwatch::Stop() {
    if (const auto clock = PuzzleLevelTimerManager::Instance()) {
        clock->Pause();
        clock->SetPuzzleStarted(false);
    }
    // Without a start, taking the end would report the whole clock reading as the puzzle's time.
    if (m_Start > 0) m_End = Now();
}

// Rounds to the nearest hundredth: 12.346 becomes 1235, then 12.35.
float PuzzleStopwatch::Seconds() const { return RoundToInt((m_End - m_Start) * 100) / 100.f; }
