#pragma once

#include <list>

#include "game/music/song/sequencer_manager.h"
#include "game/music/song/sequencer_play_progress.h"
#include "game/music/song/track_audio_controller.h"
#include "game/music/song/track_note_controller.h"

// Plays the loaded song as the composer's list of tracks does.
class Band : public Component {
public:
    struct Track {
        SequencerTrackNoteController notes;
        SequencerTrackAudioController player;
    };

    std::list<Track> tracks;
    std::vector<int> shownColumns;  // on which the clock has stood

    static Band& Open(const SequencerSong& song);  // with a clock and a metronome; the scene counts as the composer
    // A sixteenth on every step of every track: drums, basses, chords and a tune.
    static SequencerSong BusySong(int bars, float tempo);

    void Play();
    void Pause();
    void StopPlaying();
    void SetTempo(float tempo);
    void ReloadNotes();  // after a transposition

protected:
    void OnFrame() override;
};
