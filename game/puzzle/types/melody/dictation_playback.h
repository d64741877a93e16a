#pragma once

#include "engine/objects/component.h"
#include "game/music/song/play_clock.h"
#include "game/music/song/track_note_controller.h"

class BeatAnimationController;

// What a creature plays is a track like any other: a row for each note of its instrument, a column for each sixteenth.
using DictationNoteController = SequencerTrackNoteController;

// Where a dictation stands. The whole of one runs for a beat longer than its notes.
class DictationTrackProgress : public PlayClock {
public:
    void Init(int width);
    void UpdateTempo() { SetLength(GridSlotCount()); }
    void Update();

    void Play() { PlaySegment(0, GridSlotCount() - 1); }
    void PlaySegment(int startX, int endX);  // both included
    void Pause() { Hold(); }
    void Continue() { Run(); }
    void Stop() { Rewind(); }

    int EndX() const { return m_EndX; }
    float PlayProgressBarDuration() const;  // until the last column

private:
    int m_EndX = 0;
};

// Hands the columns of a dictation to the instrument ahead of time, and shows each at the moment at which it sounds.
// Its owner keeps the table and the clock alive, and calls Update once a frame, after the clock's.
class DictationAudioController {
public:
    Event<int> onNoteStart;  // with the number of the sounding column, from 0 at the dictation's beginning

    void Init(const DictationNoteController& notes, const DictationTrackProgress& progress);
    void SetBeatAnimation(BeatAnimationController* beatAnimation);
    void Update();

    void RestartFromPlayhead(Object* playEffectTransform);
    void PauseTrack();
    void ContinueTrack();
    void StopTrack();

    bool IsPlaying() const { return m_State == EState::Playing; }  // until its last note has begun
    bool IsPaused() const { return m_State == EState::Paused; }

private:
    enum class EState { Stopped, Playing, Paused };

    int LastColumn() const;
    void ScheduleColumn(int gridX, double time);
    void ShowColumn(int gridX);
    void Silence();

    const DictationNoteController* m_Notes = nullptr;
    const DictationTrackProgress* m_TrackProgress = nullptr;
    Ref<BeatAnimationController> m_BeatAnimation;
    Ref<Object> m_PlayEffectTransform;
    EState m_State = EState::Stopped;
    int m_NextScheduledX = 0, m_NextShownX = 0;
};

// Lights the key or pad of a row, on whichever keyboard is in use.
void ShowDictationNoteKey(int gridY, int noteLength);
