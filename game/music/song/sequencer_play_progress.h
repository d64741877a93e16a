#pragma once

#include "engine/objects/component.h"
#include "game/music/song/play_clock.h"

// The composer's clock. Playheads and notes read it as they are painted.
class SequencerPlayProgress : public SingletonComponent<SequencerPlayProgress>, public PlayClock {
public:
    Event<> onSongEnd;  // without the loop; it has stopped

    void Init();  // takes up the song's length and tempo: when a screen opens, and in the frame of each change of tempo
    void Play(double delay = 0);  // seconds
    void Pause();
    void Stop();

protected:
    void OnCreate() override { SetOn(false); }
    void OnFrame() override;
};
