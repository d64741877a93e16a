#pragma once

#include <list>

#include "game/music/song/track_audio_controller.h"
#include "game/music/song/track_note_controller.h"

// What one musician plays. The player points to the notes, so a track stays where it was made.
struct StageTrack {
    SequencerTrackNoteController noteController;
    SequencerTrackAudioController audioController;

    StageTrack(SequencerTrackNoteController notes, float volume);
    StageTrack(const StageTrack&) = delete;
};

// The current song as a band plays it: a practice run, a player's song, or a pack of the backend or of the catalogue.
struct StageSong {
    std::list<StageTrack> tracks;  // equally long, the drums last
    int gridSlotCount = 0, barGridSlotCount = 0;

    static StageSong CreateTracks();  // and makes its scale and tempo the current ones
};
