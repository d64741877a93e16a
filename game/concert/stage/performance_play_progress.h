#pragma once

#include "engine/objects/component.h"
#include "game/music/song/play_clock.h"

// The concert's clock. The song goes round for ever; each event comes in the first frame that has reached its moment.
class PerformancePlayProgress : public SingletonComponent<PerformancePlayProgress>, public PlayClock {
public:
    Event<int> onNextStep;  // with its column
    Event<> onNextSongBar;  // also when the song begins again, but not at the first start

    void Init(int gridSlotCount, int barGridSlotCount);
    void OnTempoChange() { SetLength(GridSlotCount()); }
    void Play();
    void Pause();
    void Stop();

protected:
    void OnCreate() override { SetOn(false); }
    void OnFrame() override;

private:
    int m_BarGridSlotCount = 1, m_CurrentBar = 0;
    int m_PreviousGridSlot = -1;  // the last that was told
};
