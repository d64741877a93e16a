#pragma once

#include "game/music/song/sequencer_song.h"
#include "tests/driver/pupil.h"

struct NamedSong {
    std::string name;
    SequencerSong song;
};

enum class ESongShape { Empty, OneNote, DenseChords, LongNotes, Waltz, DrumsOnly, Band, Max };

// These two need the instruments: call them in a running game.
std::vector<NamedSong> ShippedSongs();             // the backend's packs, published songs and templates
NamedSong RandomSong(ESongShape shape, int seed);  // as the composer allows it

// Makes it one of the player's songs and opens it as puzzles, but stays on the hub. Gives the count of its levels.
int OpenAsPuzzles(Player& player, const NamedSong& named);
// As ExamineLevel, for the song that is open.
void ExamineSongLevel(Pupil& pupil, int level);
