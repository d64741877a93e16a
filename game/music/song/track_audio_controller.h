#pragma once

#include "engine/objects/component.h"
#include "game/music/song/step_timeline.h"

class BeatAnimationController;
class PlayClock;
class SequencerTrackNoteController;

// Plays one track: hands the columns of its note table to the instrument half a second ahead, each for its exact time.
// Its owner keeps the table alive, enables the instrument, and calls Update once a frame, from the frame of the start on.
class SequencerTrackAudioController {
public:
    // Set these after Init.
    bool isLooping = true;                // in the composer as its clock says
    bool isLibraryScene = false;          // a preview: no jokers, effects or animation
    int puzzleTrackProgressIndex = 0;     // which of the puzzle's clocks it goes by, outside composer and concert
    const PlayClock* ownClock = nullptr;  // in place of the screen's; such a track plays no jokers
    float globalEventOffset = 0;          // seconds by which it plays later than its clock
    Ref<Object> playEffectTransform;      // where each column shows an effect
    Event<double> onScheduleNote;         // with the audio time of each note that is handed over

    void Init(std::string_view instrumentName, const SequencerTrackNoteController& trackNotesController);
    void Clear();
    void SetBeatAnimation(BeatAnimationController* beatAnimation);
    void Update();

    // ---- Transport. Fades reach all notes of the instrument, also those of other tracks.
    void PlayTrack();      // continues where it was started before, else restarts
    void RestartTrack();   // from column 0, now
    void ContinueTrack();  // from where the screen's clock stands
    void ContinueFromPlayhead() { ContinueTrack(); }
    void PauseTrack(float duration = 0);
    void StopTrack(bool isFadeOut = true, float fadeOutDuration = 0);  // without a fade, what is handed over still plays
    void RingOut();  // stops; what waits is taken back, and what sounds dies away by itself
    void FadeOutNotes(float duration = 0) const;

    // After a change of tempo or notes: takes back what waits and hands it over anew, without losing the beat.
    void RefreshScheduleNotes();
    void OnTempoChange() { RefreshScheduleNotes(); }  // in the frame in which the clock learns of it

    float MasterVolume() const { return m_MasterVolume; }
    void SetMasterVolume(float volume);  // in composer and concert also of the notes that are handed over
    void MuteTrack(float volume, bool enable);

    bool IsInitialized() const { return m_Notes; }
    bool IsPlayInitiated() const { return m_State != EState::Stopped; }
    bool IsPlaying() const { return m_State == EState::Playing; }
    bool IsPaused() const { return m_State == EState::Paused; }
    bool IsMuted() const { return m_IsMuted; }
    const std::string& InstrumentName() const { return m_InstrumentName; }
    int InstrumentId() const { return m_InstrumentId; }

private:
    enum class EState { Stopped, Playing, Paused };

    const PlayClock* Clock() const;
    void Begin(const StepTimeline& timeline, int firstStep);
    void TakeBackFrom(double time) const;
    void CountInThisPass();
    void HandOverDueColumns();
    void PlayColumn(int step);
    void PlayJoker(int gridX, double time, int noteLength);

    const SequencerTrackNoteController* m_Notes = nullptr;
    std::string m_InstrumentName;
    int m_InstrumentId = 0;
    Ref<BeatAnimationController> m_BeatAnimation;
    float m_MasterVolume = 1;
    bool m_IsMuted = false, m_IsSequencerScene = false, m_IsPerformanceScene = false;

    EState m_State = EState::Stopped;
    StepTimeline m_Timeline;  // its steps count from the beginning of the pass that is heard, and on into the next
    int m_NextStep = 0;       // the first that isn't handed over
};
