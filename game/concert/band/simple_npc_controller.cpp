/*
 * Fits a musician to the frame of a pop-up. SetupCharacter scales the parent by the instrument's
 * entry, dresses the musician for the genre, and then moves and turns the container. Size and
 * place are looked up separately, so one entry may serve for the place alone. Greet runs at each
 * enabling, apart from all this.
 */
#include "game/concert/band/simple_npc_controller.h"

#include "engine/drawing/animation/animator.h"
#include "game/concert/band/musician.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/types/instrument_type.h"

RECORD(NpcOffset, instrument, offset, rotation, npcScale, objectHeight)
COMPONENT(SimpleNpcController, Component, characterParentContent, characterContainer, characterOffset, musician)

Routine SimpleNpcController::Greet() {
    constexpr float UntilOpen = 0.5f;  // its pop-up
    co_await Seconds(UntilOpen);
    // Looked up only after the wait, so a body that is set up meanwhile is the one that waves.
    if (Animator* animator = Owner().GetInChildren<Animator>()) animator->Play("wave");
}

void SimpleNpcController::SetupCharacter(EWorldType genre, std::string_view instrumentId) {
    if (characterParentContent) {
        const NpcOffset size = SizeOf(InstrumentManager::GetInstrumentType(instrumentId));
        characterParentContent->SetLocalScale({size.npcScale, size.npcScale, 1});
        m_ObjectHeight = size.objectHeight;
    }
    if (musician) musician->SetCharacterValues(instrumentId, genre);
    SetCharacterOffset(instrumentId);
}

NpcOffset SimpleNpcController::SizeOf(EInstrumentType instrument) const {
    for (const NpcOffset& entry : characterOffset) {
        // An entry whose npcScale is 0 gives no size of its own, and the search goes on to the
        // entry for Max.
        if (entry.instrument == instrument && entry.npcScale > 0) return entry;
    }
    const auto usual = std::ranges::find(characterOffset, EInstrumentType::Max, &NpcOffset::instrument);
    return usual == characterOffset.end() ? NpcOffset() : *usual;
}

void SimpleNpcController::SetCharacterOffset(std::string_view instrumentId) {
    const auto entry =
        std::ranges::find(characterOffset, InstrumentManager::GetInstrumentType(instrumentId), &NpcOffset::instrument);
    // There is no fall back to Max here: an instrument without an entry leaves the container where
    // it stands.
    if (characterContainer && entry != characterOffset.end()) SetOffset(*entry);
}

void SimpleNpcController::SetOffset(const NpcOffset& offsetData) {
    characterContainer->SetLocalPosition(offsetData.offset);
    // Rotate turns further from the present rotation, so without this reset a second setup would
    // add its angles to the first.
    characterContainer->SetLocalRotation({});
    characterContainer->Rotate(offsetData.rotation);
}
