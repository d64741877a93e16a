/*
 * When created, puts the creature for the current puzzle's instrument at its own position, as a
 * sibling under the same parent.
 */
#include "game/puzzle/types/creatures/dictation_creature_spawner.h"

#include "game/core/context/game_controller.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/types/creatures/cache_puzzle_npc.h"
#include "game/types/instrument_type.h"

COMPONENT(DictationCreatureSpawner, Component)

void DictationCreatureSpawner::OnCreate() {
    const auto creatures = CachePuzzleNpc::Instance();
    // Without a cache the ground simply gets no creature, as when no row fits.
    if (!creatures) return;
    const EInstrumentType instrument = InstrumentManager::GetInstrumentType(GameController::Instance()->currentPuzzleInstrument);
    // Kinds other than the interval share the dictation creature.
    const ENpcType type = IsPuzzleKind(ELevelType::Interval) ? ENpcType::Interval : ENpcType::Dictation;
    if (Object* creature = creatures->CreateNpcCharacter(instrument, type, Owner().Position()))
        creature->SetParent(Owner().Parent());
}
