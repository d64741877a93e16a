#pragma once

#include "game/music/song/play_clock.h"

// Where a track of a puzzle, or a phrase, stands. It runs for a beat longer than its notes.
class PuzzleTrackProgress : public PlayClock {
public:
    void Init(int puzzleGridSlotCountX, bool isLooping);
    void Update();
    void UpdateTempo() { SetLength(GridSlotCount()); }
    void Play() { Run(); }
    void Pause() { Hold(); }
    void Stop() { Rewind(); }
};
