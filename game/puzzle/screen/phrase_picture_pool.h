#pragma once

#include <optional>
#include <vector>

#include "game/core/util/random_bag.h"
#include "game/types/music_types.h"

// The pictures of phrase blocks that suit some worlds, counted from 1.
struct WorldPhraseBlockSprite {
    std::vector<EWorldType> worldTypes;
    std::vector<int> spriteIndex;
};

// Deals out pictures of phrase blocks, counted from 0: any, or those of a world. None comes again before its pool is used up.
class PhrasePicturePool {
public:
    static constexpr int PictureCount = 15;

    void FillForWorld(EWorldType world, const std::vector<WorldPhraseBlockSprite>& rows);
    std::optional<int> DrawForWorld();  // none where no picture suits the world
    int LeftForWorld() const { return static_cast<int>(m_LeftForWorld.size()); }

    void FillAll() { m_All = RandomBag(PictureCount); }
    int DrawAny() { return m_All.Draw(); }

private:
    void Refill();

    RandomBag m_All{PictureCount};
    std::vector<int> m_ForWorld, m_LeftForWorld;
};
