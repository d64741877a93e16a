/*
 * Colours the melody bar once at its start, after the base class has started, with the fill and
 * empty colours from TunerPuzzles.
 */
#include "game/puzzle/pieces/progress_bar_puzzle_melody.h"

#include "engine/drawing/sprite_renderer.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"

COMPONENT(ProgressBarPuzzleMelody, ProgressBarSprite, spriteBarFill, spriteBarEmpty)

void ProgressBarPuzzleMelody::OnStart() {
    ProgressBarSprite::OnStart();
    spriteBarFill->color = TunerPuzzles::Instance()->DictationBarFillColor();
    spriteBarEmpty->color = TunerPuzzles::Instance()->DictationBarEmptyColor();
}
