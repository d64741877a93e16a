/*
 * Finds the template for an instrument and a type in a table, and makes the creature at the given
 * place.
 */
#include "game/puzzle/screen/cache_puzzle_npc.h"

COMPONENT(CachePuzzleNpc, Component, npcData)

Object* CachePuzzleNpc::CreateNpcCharacter(ENpcInstrument instrument, ENpcType type, Vector3 position) const {
    // The first match counts, so a second row with the same pair has no effect.
    const auto row =
        std::ranges::find_if(npcData, [&](const PuzzleNpcData& npc) { return npc.instrument == instrument && npc.type == type; });
    return row == npcData.end() ? nullptr : Instantiate(row->path, {.position = position});
}
