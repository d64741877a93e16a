#pragma once

#include "engine/objects/component.h"
#include "game/music/song/play_clock.h"

// The composer's clock. It tells the open screen of each column that is reached, and of the song's end.
class SequencerPlayProgress : public SingletonComponent<SequencerPlayProgress>, public PlayClock {
public:
    void Init();  // takes up the song's length and tempo: when a screen opens, and in the frame of each change of tempo
    void Play();
    void Pause();
    void Stop();
    void Clear();  // to the beginning

protected:
    void OnCreate() override { SetOn(false); }
    void OnFrame() override;

private:
    void ShowPosition();
    void EndSong();

    int m_PreviousGridSlot = -1;  // the last that was told
};
