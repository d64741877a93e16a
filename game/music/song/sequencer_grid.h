#pragma once

#include "engine/drawing/material.h"
#include "game/core/util/per_aspect.h"
#include "game/music/song/sequencer_song.h"

// The part of the SequencerManager that measures the composer's grid. A grid slot is a step; a block or cell is a beat.
class SequencerGrid {
public:
    int gridNoteLengthSteps = 4;  // in a beat
    int notesOnColumnMax = 3;
    int gridSlotsCountX = 64;  // the song's width in BEATS; follows its length

    PerAspect<float> gridWorldNoteSize{0.733f, 0.88f, 0.978f, 1.191f, 1.286f};

    Material gridLineMaterial;
    Color gridLineColorDefault{0, 0, 0, 75 / 255.f}, gridLineColorBar{182 / 255.f, 0, 0, 125 / 255.f};

    float GridWorldNoteSize() const { return gridWorldNoteSize.Current(); }  // of a cell, in this window

    int GetBarGridSlots(ETimeSignature timeSignature) const { return gridNoteLengthSteps * BeatsPerBar(timeSignature); }
    int GetTotalGridSlots(ETimeSignature timeSignature, int barCount) const { return barCount * GetBarGridSlots(timeSignature); }
    int SongGridSlots() const { return gridSlotsCountX * gridNoteLengthSteps; }
    static int GetMaximumTrackGridXCount() { return 256; }

protected:
    float Steps() const { return static_cast<float>(gridNoteLengthSteps); }
};
