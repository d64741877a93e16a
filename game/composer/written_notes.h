#pragma once

#include <optional>

#include "game/music/song/sequencer_song.h"

// The notes as they were last written. Every scale, key and instrument that is tried begins with them, so whatever one of them
// has no place for comes back with the next.
class WrittenNotes {
public:
    // Before a change: they are in the song again, in their own scale, unless somebody has edited what had become of them.
    void BringBack();
    void NoteOutcome();  // once the change is done, down to what its instruments can't play
    void Forget() { m_Song.reset(); }

private:
    std::optional<SequencerSong> m_Song;
    ScaleType m_PreChromatic = ScaleType::Major;
    std::vector<std::vector<GridNote>> m_Outcome;
    bool m_IsChanging = false;
};
