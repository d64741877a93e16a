#pragma once

#include "game/music/song/step_timeline.h"

// Where a song stands, in steps. It goes by the audio clock, so a late frame doesn't part the playhead from the sound.
// The base of each screen's clock; a track that continues or joins takes its timeline.
class PlayClock {
public:
    bool isLoopToggled = true;

    bool IsPlaying() const { return m_State == EState::Playing; }
    bool IsPaused() const { return m_State == EState::Paused; }
    bool IsStopped() const { return m_State == EState::Stopped; }

    double CurrentGridSlotValue() const;  // from 0, within this pass
    int CurrentGridSlot() const;          // at most the last
    int GridSlotCount() const { return m_GridSlotCount; }
    int LoopCycleCounter() const { return m_LoopCycleCounter; }  // 1 after a stop, and one more for each new pass
    float SongProgressValue() const;                             // 1 at the last step
    float SongDeltaValue() const;                                // 1 at the end
    bool IsAtEnd() const { return CurrentGridSlotValue() >= m_GridSlotCount; }
    StepTimeline Timeline() const;  // of this pass; while it stands, as if it went on now
    double GetSongEndPointTotalTime() const { return Timeline().TimeOf(m_GridSlotCount); }
    double GetSongEndPointOffsetTime() const;  // seconds left

    void SetPlayheadLocation(float delta);  // a share of the song

protected:
    void SetLength(int gridSlotCount);  // and takes up the song's tempo
    void Run(double delay = 0);
    void Hold();
    void Rewind();  // and stop
    void BeginNextPass();

private:
    enum class EState { Stopped, Playing, Paused };

    EState m_State = EState::Stopped;
    StepTimeline m_Timeline;  // while it plays
    double m_Position = 0;    // while it doesn't
    int m_GridSlotCount = 1, m_LoopCycleCounter = 0;
};
