/*
 * Tells the position from one of two sources: the timeline, measured against audio time, while it
 * plays, and m_Position while it stands. Run and Hold carry the position from one to the other, so
 * each must read it before m_State changes.
 */
#include "game/music/song/play_clock.h"

#include "engine/sound/audio.h"
#include "game/music/song/sequencer_manager.h"

namespace {
StepTimeline FromNow(double step) { return {step, Audio::Time(), SequencerManager::Instance()->StepDuration()}; }
}  // namespace

double PlayClock::CurrentGridSlotValue() const {
    // Below 0 the timeline is still in a lead-in, which reads as the start.
    return IsPlaying() ? std::max(m_Timeline.StepAt(Audio::Time()), 0.0) : m_Position;
}

int PlayClock::CurrentGridSlot() const { return std::min(static_cast<int>(CurrentGridSlotValue()), m_GridSlotCount - 1); }

float PlayClock::SongProgressValue() const {
    // With 64 slots, step 63 gives 63 / 63 = 1.
    return static_cast<float>(CurrentGridSlotValue() / std::max(m_GridSlotCount - 1, 1));
}

float PlayClock::SongDeltaValue() const { return static_cast<float>(CurrentGridSlotValue() / m_GridSlotCount); }

StepTimeline PlayClock::Timeline() const { return IsPlaying() ? m_Timeline : FromNow(m_Position); }

double PlayClock::GetSongEndPointOffsetTime() const { return GetSongEndPointTotalTime() - Audio::Time(); }

void PlayClock::SetPlayheadLocation(float delta) {
    m_Position = static_cast<float>(m_GridSlotCount) * Clamp01(delta);
    m_Timeline = FromNow(m_Position);
}

void PlayClock::SetLength(int gridSlotCount) {
    m_GridSlotCount = std::max(gridSlotCount, 1);
    m_Timeline.ChangeTempo(SequencerManager::Instance()->StepDuration());
}

void PlayClock::Run(double delay) {
    // While still marked as standing, this starts from m_Position; after the change of state it
    // would return the stale timeline.
    m_Timeline = Timeline();
    m_Timeline.Delay(delay);
    m_State = EState::Playing;
}

void PlayClock::Hold() {
    m_Position = CurrentGridSlotValue();
    m_State = EState::Paused;
}

void PlayClock::Rewind() {
    m_Position = 0;
    m_LoopCycleCounter = 1;
    m_State = EState::Stopped;
}

void PlayClock::BeginNextPass() {
    // What has run past the end carries over: 64.3 of 64 steps becomes 0.3.
    m_Timeline.CountBack(m_GridSlotCount);
    ++m_LoopCycleCounter;
}
