#include "game/puzzle/types/creatures/cache_puzzle_npc.h"

#include "game/music/instruments/instrument_manager.h"
#include "game/types/instrument_type.h"

COMPONENT(CachePuzzleNpc, Component, npcData)

Object* CachePuzzleNpc::CreateNpcCharacter(EInstrumentType instrument, ENpcType type, Vector3 position) const {
    const ENpcInstrument musician = InstrumentManager::GetNpcInstrumentType(instrument);
    const auto row = std::ranges::find_if(npcData, [&](const PuzzleNpcData& npc) {
        return npc.instrument == musician && npc.type == type && (npc.holds == instrument || npc.holds == EInstrumentType::Max);
    });
    return row == npcData.end() ? nullptr : Instantiate(row->path, {.position = position});
}
