#pragma once

#include "game/ui/widgets/scaled_bars.h"

// The bar that fills above a musician or a phrase block while it plays, in the colours of the world.
class ProgressBarPuzzleMelody : public ProgressBarSprite {
public:
    Ref<SpriteRenderer> spriteBarFill, spriteBarEmpty;

protected:
    void OnStart() override;
};
