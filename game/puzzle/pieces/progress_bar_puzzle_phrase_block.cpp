/*
 * Prepares the bar of a phrase block once at its start: the base class first, then the sorting
 * layer of its sprites, the size and the colours.
 */
#include "game/puzzle/pieces/progress_bar_puzzle_phrase_block.h"

#include "engine/drawing/sprite_renderer.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/ui/behaviours/params.h"

COMPONENT(ProgressBarPuzzlePhraseBlock, ProgressBarSprite, spriteBarFill, spriteBarEmpty)

void ProgressBarPuzzlePhraseBlock::OnStart() {
    ProgressBarSprite::OnStart();
    for (SpriteRenderer* sprite : sprites) sprite->layer = SortingLayerParam::Foreground_05;
    SetSize();
    SetColors();
}

void ProgressBarPuzzlePhraseBlock::SetSize() {
    const float size = TunerPuzzles::Instance()->phraseBlockBarSize;
    // Multiplies the present scale, so calls add up: with a size of 2, a second call makes the bar
    // 4 times as large.
    Owner().SetLocalScale(Owner().LocalScale() * Vector3(size, size, 1));
}

void ProgressBarPuzzlePhraseBlock::SetColors() {
    spriteBarFill->color = TunerPuzzles::Instance()->DictationBarFillColor();
    spriteBarEmpty->color = TunerPuzzles::Instance()->DictationBarEmptyColor();
}
