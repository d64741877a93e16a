/*
 * Adds up the time spent on a level's puzzles and writes it to separate labels. The timer counts
 * while it is switched on; its manager switches it on only if a puzzle has been marked as started.
 * Pausing keeps the total, so the next puzzle counts on from there.
 */
#include "game/puzzle/engine/level/puzzle_level_timer.h"

#include "engine/data/numbers.h"
#include "engine/interface/text.h"
#include "game/core/util/number_utils.h"
#include "game/core/util/text_utils.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"

COMPONENT(PuzzleLevelTimer, Component, textHours, textMinutes, textSeconds, textMilliseconds, textHourDivider, parentText)
COMPONENT(PuzzleLevelTimerManager, Component)

namespace {
constexpr float UpdateWaitTime = 0.05f;  // seconds between two changes of the labels

// Labels whose digits haven't changed are left alone, so the hours and minutes aren't set anew up
// to twenty times a second.
void Write(Text& label, int value) {
    const std::string digits = TextUtils::GetNumberValueText(value);
    if (label.GetText() != digits) label.SetText(digits);
}
}  // namespace

void PuzzleLevelTimer::OnCreate() {
    Show();
    for (const Ref<Object>& part : parentText) part->SetActive(TunerPuzzles::Instance()->isShowMapLevelCompletionTime);
    // Stands still until Activate(true), so building the first puzzle isn't counted.
    SetOn(false);
}

// By frames, so that time in the background doesn't count.
void PuzzleLevelTimer::OnFrame() {
    m_MyLevelTime += Time::UnscaledDelta();
    m_UpdateWaitTimer -= Time::UnscaledDelta();
    if (m_UpdateWaitTimer > 0) return;
    m_UpdateWaitTimer = UpdateWaitTime;
    Show();
}

void PuzzleLevelTimer::RoundUp() {
    m_MyLevelTime = Numbers::Round(m_MyLevelTime, 2);
    Show();
}

void PuzzleLevelTimer::Show() {
    const int seconds = static_cast<int>(m_MyLevelTime), hours = NumberUtils::GetHours(seconds);
    textHours->Owner().SetActive(hours > 0);
    textHourDivider->Owner().SetActive(hours > 0);
    Write(*textHours, hours);
    Write(*textMinutes, NumberUtils::GetMinutes(seconds));
    Write(*textSeconds, NumberUtils::GetSeconds(seconds));
    // These are hundredths, whatever the label is called. At 12.997 seconds they round to 100
    // while the seconds still show 12, so the cap keeps them at two digits.
    Write(*textMilliseconds, std::min(RoundToInt((m_MyLevelTime - seconds) * 100), 99));
}

void PuzzleLevelTimerManager::Continue() {
    if (m_IsPuzzleStarted) PuzzleLevelTimer::Instance()->Activate(true);
}
