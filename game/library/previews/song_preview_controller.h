#pragma once

#include <list>

#include "game/music/song/track_audio_controller.h"
#include "game/music/song/track_note_controller.h"

// The preview of one song, of whatever kind: its tracks, which loop on the audio clock. The SongPreviewManager starts it.
class SongPreviewController : public Component {
public:
    enum class EState { Idle, FadeIn, Play, FadeOut };  // FadeIn is one frame of preparation, not a ramp

    // What the whole game is set to while it plays.
    struct Tuning {
        float tempo = 120;
        ScaleType scaleType = ScaleType::Major;
        Note scaleKey = Note::C1;
        int octaveLift = 0;

        void ActivateScale() const;
    };

    Tuning tuning;

    void AddTrack(SequencerTrackNoteController notes, float volume);
    void Play() { SwitchState(EState::FadeIn); }
    bool Stop();  // true where it was playing
    void SwitchState(EState nextState);
    void Remove();

    bool IsReady() const { return m_CurrentState == EState::Idle; }
    bool IsPlaying() const { return m_CurrentState == EState::FadeIn || m_CurrentState == EState::Play; }

protected:
    void OnCreate() override { SetOn(false); }
    void OnFrame() override;

private:
    struct Track {
        SequencerTrackNoteController notes;
        SequencerTrackAudioController player;
    };

    void EnableInstruments(bool enable);

    std::list<Track> m_Tracks;  // a player points at its table
    float m_StateTimer = 0;
    EState m_CurrentState = EState::Idle;
};
