/*
 * Finds the row of npcData that fits an instrument's musician and the kind of puzzle, and
 * instantiates its template.
 */
#include "game/puzzle/types/creatures/cache_puzzle_npc.h"

#include "game/music/instruments/instrument_manager.h"
#include "game/puzzle/types/melody/melody_dictation_button.h"
#include "game/types/instrument_type.h"

COMPONENT(CachePuzzleNpc, Component, npcData)

Object* CachePuzzleNpc::CreateNpcCharacter(EInstrumentType instrument, ENpcType type, Vector3 position) const {
    // Rows name a musician and not an instrument, so the instrument is translated before the
    // search.
    const ENpcInstrument musician = InstrumentManager::GetNpcInstrumentType(instrument);
    const auto row =
        std::ranges::find_if(npcData, [&](const PuzzleNpcData& npc) { return npc.instrument == musician && npc.type == type; });
    if (row == npcData.end()) return nullptr;
    Object* creature = Instantiate(row->path, {.position = position});
    // A dictation template must carry a MelodyDictationButton, which is used unchecked; it is told
    // the exact instrument.
    if (type == ENpcType::Dictation) {
        creature->Get<MelodyDictationButton>()->TakeInstrument(InstrumentManager::GetInstrumentId(instrument));
    }
    return creature;
}
