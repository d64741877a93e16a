#pragma once

#include "engine/objects/component.h"
#include "game/music/song/play_clock.h"
#include "game/music/song/track_note_controller.h"

class BeatAnimationController;

// What a creature plays is a track like any other: a row for each note of its instrument, a column for each sixteenth.
using DictationNoteController = SequencerTrackNoteController;

// Where a dictation stands.
class DictationTrackProgress : public PlayClock {
public:
    void PlaySegment(int startX, int endX);  // both included; at the song's present tempo
    void Pause() { Hold(); }
    void Continue() { Run(); }
    void Stop() { Rewind(); }
};

// Hands the columns of a dictation to the instrument ahead of time, and shows each at the moment at which it sounds.
// Its owner keeps the table alive, and calls Update once a frame.
class DictationAudioController {
public:
    Event<int> onNoteStart;  // with the column

    void Init(const DictationNoteController& notes, BeatAnimationController* beatAnimation, Object* playEffectTransform);
    void Update();

    void PlaySegment(int startX, int endX);  // both included
    void PauseTrack();
    void ContinueTrack();
    void StopTrack();

    bool IsPlaying() const { return m_TrackProgress.IsPlaying(); }  // until its last column has begun
    bool IsPaused() const { return m_TrackProgress.IsPaused(); }

private:
    void ScheduleColumn(int gridX, double time);
    void ShowColumn(int gridX);
    void Silence() const;

    const DictationNoteController* m_Notes = nullptr;
    DictationTrackProgress m_TrackProgress;
    Ref<BeatAnimationController> m_BeatAnimation;
    Ref<Object> m_PlayEffectTransform;
    int m_NextScheduledX = 0, m_NextShownX = 0;
};
