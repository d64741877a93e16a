#pragma once

#include "game/music/song/play_clock.h"

// Where a phrase stands. A pass lasts the melody and one quarter note more.
class PuzzleMelodyProgress : public PlayClock {
public:
    void Init(int melodyGridSlotCountX, bool isLooping = false);  // at the song's present tempo
    void Play() { Run(); }
    void Pause() { Hold(); }
    void Stop() { Rewind(); }
    void Clear() { SetPlayheadLocation(0); }
    void Update();  // once a frame
    void SetEndPointReached();
};
