#pragma once

#include "tests/driver/pupil.h"

// By turns: 4:3, 16:9 and 20:9, and a small phone.
void SetScreenShape(Player& player, int turn);

// The pupil plays a level that has no stars yet, without a mistake. It throws unless the bird lands on every note, nothing of
// one puzzle sounds or stays marked in the next, and the whole reward is paid.
void ExamineLevel(Pupil& pupil, const LevelChoice& choice);
void ExaminePuzzles(Pupil& pupil);  // the same without the reward, for a level that was entered

// A child who only imitates the hand plays it, without a mistake. Each puzzle counts as the first of its kind. A melody that
// scrolls shows no hand, and is the pupil's.
void FollowHand(Pupil& pupil, const LevelChoice& choice);

int CoinsForAStar();         // in a level that pays it for the first time
int CoinsWithoutLevelUps();  // the wallet less what the player's levels have paid, which a map does on arrival
