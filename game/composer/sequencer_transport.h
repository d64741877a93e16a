#pragma once

#include "game/music/song/tempo_button.h"

class SequencerTrack;
class Sprite;

class SequencerTempoButton : public TempoButton {
protected:
    void ReportOpening() override;
    void RefreshTempo(float tempo) override;
};

// Plays the composer's tracks, for both of its screens, and works the buttons that they share.
class SequencerTransport : public SingletonComponent<SequencerTransport> {
public:
    Ref<PaperButton> buttonPlay, buttonLoop, buttonMetronome;
    Ref<SequencerTempoButton> tempoButton;
    Asset<Sprite> iconPlay, iconPause;

    SequencerTransport();
    ~SequencerTransport() override;

    // ---- The tracks. Pointers are good until they are cleared.
    void ClearTracks();  // stops, and takes up the song's length, tempo and metronome
    SequencerTrack& LoadTrack(int trackNumber);
    SequencerTrack* Track(int trackNumber) const;
    const std::vector<std::unique_ptr<SequencerTrack>>& Tracks() const { return m_Tracks; }

    // ---- Playing
    bool IsCurrentlyPlaying() const { return m_IsPlaying; }  // also while a finger holds the playhead
    void Play(double delay = 0);                             // from the playhead, in so many seconds
    void Pause();
    void StopPlaying();
    void RingOut();                  // stops too, but what sounds dies away by itself
    void HoldPlayhead(bool isHeld);  // the song rests meanwhile, and goes on where the playhead was left
    void SetSolo(int trackNumber);   // 0: all are heard
    void SetLoop(bool isOn);
    void SetMetronomeAllowed(bool isAllowed);  // not in a recording
    void SetTempo(float tempo);

    // Seconds since the playhead passed the step in this pass; none before that, and while the track is silent.
    static std::optional<float> SecondsSince(int step, const SequencerTrack& track);
    static void ShowSwitch(PaperButton& button, bool isOn);

    void OnButtonPlay();
    void OnButtonStop();
    void OnButtonLoop();
    void OnButtonMetronome();

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    bool IsHeard(const SequencerTrack& track) const;
    void Run(double delay);
    void Rest(float fadeDuration);
    void SetPlaying(bool isPlaying);
    void RefreshButtons();

    std::vector<std::unique_ptr<SequencerTrack>> m_Tracks;
    int m_SoloTrack = 0;
    bool m_IsPlaying = false, m_IsMetronomeAllowed = true;
};
