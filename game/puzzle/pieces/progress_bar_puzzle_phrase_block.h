#pragma once

#include "game/ui/widgets/scaled_bars.h"

// Fills above a phrase block while its melody plays, in front of everything in the puzzle.
class ProgressBarPuzzlePhraseBlock : public ProgressBarSprite {
public:
    Ref<SpriteRenderer> spriteBarFill, spriteBarEmpty;

    void SetSize();
    void SetColors();

protected:
    void OnStart() override;
};
