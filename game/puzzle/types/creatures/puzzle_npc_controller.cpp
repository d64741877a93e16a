/*
 * Dresses a character for the current world and poses its body for an instrument, by a table of
 * offsets.
 */
#include "game/puzzle/types/creatures/puzzle_npc_controller.h"

#include "game/concert/band/npc_accessories.h"
#include "game/core/context/game_controller.h"
#include "game/music/instruments/instrument_manager.h"

ENUM(ENpcType, Dictation, Interval)
RECORD(PuzzleNpcData, instrument, type, path)
RECORD(PuzzleNpcController::NpcOffset, instrument, offset, rotation)
COMPONENT(PuzzleNpcController, Component, parentBubbleTop, parentBubbleBottom, parentBubbleTop_UprightBass,
          parentBubbleBottom_UprightBass, characterContainer, characterOffset, npcAccessories)

void PuzzleNpcController::SetupCharacter() {
    const GameController& game = *GameController::Instance();
    if (npcAccessories) npcAccessories->SetCharacterAssets(game.currentWorldType);
    SetCharacterOffset(game.currentPuzzleInstrument);
}

void PuzzleNpcController::SetCharacterOffset(std::string_view instrumentId) {
    // The first row of the instrument counts; without one, or without a container, the body stays
    // as it stands.
    const auto pose =
        std::ranges::find(characterOffset, InstrumentManager::GetInstrumentType(instrumentId), &NpcOffset::instrument);
    if (!characterContainer || pose == characterOffset.end()) return;
    // The position is relative to the parent, at depth 0, whereas the rotation is set in the
    // world, so a turned parent does not turn the body further.
    characterContainer->SetLocalPosition({pose->offset.x, pose->offset.y, 0});
    characterContainer->SetRotation(Quaternion::FromAngles(pose->rotation));
}
