#pragma once

#include "tests/driver/player.h"

struct SequencerSong;

// Each starts the game where it doesn't run, and returns in the frame in which the band has begun.
void OpenConcert(Player& player, int songPackId);
void OpenConcert(Player& player, const SequencerSong& ownSong);

void OpenKeyboard(Player& player);  // by its button, in a concert or a puzzle

// A pack's first visit opens with its band: this taps through that, and says which screen follows. On any other screen it
// does nothing.
ESceneType PassPackIntro(Player& player);
