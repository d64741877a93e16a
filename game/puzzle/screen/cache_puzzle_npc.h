#pragma once

#include "game/puzzle/engine/level/puzzle_npc_controller.h"

// Makes the creature that plays an instrument in a kind of puzzle.
class CachePuzzleNpc : public SingletonComponent<CachePuzzleNpc> {
public:
    std::vector<PuzzleNpcData> npcData;

    Object* CreateNpcCharacter(ENpcInstrument instrument, ENpcType type, Vector3 position) const;  // none without a row
};
