/*
 * Deals the picture numbers of a world in random order, each entry once per round. DrawForWorld
 * takes from a shuffled copy, and Refill renews that from the full list.
 */
#include "game/puzzle/screen/phrase_picture_pool.h"

#include <algorithm>

void PhrasePicturePool::FillForWorld(EWorldType world, const std::vector<WorldPhraseBlockSprite>& rows) {
    // Emptied first, so a world without a row gets no pictures instead of the last world's.
    m_ForWorld.clear();
    const auto row = std::ranges::find_if(
        rows, [world](const WorldPhraseBlockSprite& sprites) { return std::ranges::count(sprites.worldTypes, world) > 0; });
    if (row != rows.end()) {
        for (const int number : row->spriteIndex) {
            // The rows count from 1 and the pool from 0, so 3 becomes 2, and a 0 is left out.
            if (number >= 1) m_ForWorld.push_back(number - 1);
        }
    }
    Refill();
}

std::optional<int> PhrasePicturePool::DrawForWorld() {
    if (m_LeftForWorld.empty()) Refill();
    // Still empty after a refill, so this world has no pictures at all.
    if (m_LeftForWorld.empty()) return {};
    const int picture = m_LeftForWorld.back();
    m_LeftForWorld.pop_back();
    return picture;
}

void PhrasePicturePool::Refill() {
    m_LeftForWorld = m_ForWorld;
    Random::Shuffle(m_LeftForWorld);
}
