#pragma once

#include <map>
#include <set>

#include "tests/driver/level_exam.h"

class PuzzleNotePillarController;

// A child who only guesses: for each gap it takes any free block that it hasn't yet seen refused there. With an ear it knows
// the right one that often, in per cent.
class GuessingChild {
public:
    GuessingChild(Pupil& pupil, int ear = 0) : m_Pupil(pupil), m_Ear(ear) {}

    int PlayLevel();  // gives the hearts that it cost, beyond those that the child has

private:
    using Choice = const void*;  // a block, or a height of a pillar

    int SolvePuzzle();
    void NoteRefusals(const std::map<int, Choice>& laid);
    std::map<int, Choice> LayBlocks();
    std::map<int, Choice> LayRiver();
    Choice Raise(PuzzleNotePillarController& pillar, int gap);
    NoteObject* Choose(const SnapController& slot, int gap, const std::vector<NoteObject*>& blocks);
    bool Hears();

    Pupil& m_Pupil;
    int m_Ear;
    std::set<std::pair<int, Choice>> m_Refused;  // in the puzzle that it plays
};

std::vector<int> EasySongs();

// Plays the first levels of a song several times, prints how often a heart is left, and throws where that is too rare.
void GuessThroughBeginning(Pupil& pupil, int pack);
