#pragma once

#include "game/puzzle/types/creatures/puzzle_npc_controller.h"

enum class EInstrumentType;

// Makes the creature that plays an instrument in a kind of puzzle.
class CachePuzzleNpc : public SingletonComponent<CachePuzzleNpc> {
public:
    std::vector<PuzzleNpcData> npcData;

    // By the first row that fits; none without one.
    Object* CreateNpcCharacter(EInstrumentType instrument, ENpcType type, Vector3 position) const;
};
