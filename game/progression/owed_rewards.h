#pragma once

// A level's stars and coins are saved when it is won, its experience and a song's diamonds only on the map. In between the
// save holds what is owed, so that a game that ends on the way pays it at its next start: once, and never twice.
namespace OwedRewards {
int SongCompleteDiamonds();  // for the song that is played; 0 for the player's own

void NoteExp(int exp);  // in the frame in which the stars are saved
void NoteSongDiamonds();

void StrikeOffExp(int exp);  // in the frame in which it is added
int PaySongDiamonds();       // answers how many: none where another device has paid them meanwhile
void PayAll();               // what is left, without a show
}  // namespace OwedRewards
