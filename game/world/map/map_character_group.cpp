#include "game/world/map/map_character_group.h"

#include "game/music/instruments/instrument_manager.h"
#include "game/world/map/npc_map.h"

RECORD(StageNpcPosData, myTransform, priority)
COMPONENT(MapCharacterGroup, Component, stagePosData)

namespace {
int TurnOf(const std::string& instrument) {
    const ENpcInstrument musician = InstrumentManager::GetNpcInstrumentType(instrument);
    if (musician == ENpcInstrument::Drum) return 0;
    return musician == ENpcInstrument::Bass ? 1 : 2;
}
}  // namespace

void MapCharacterGroup::CreateNpc(std::vector<std::string> instruments) {
    std::ranges::stable_sort(instruments, {}, TurnOf);
    for (const std::string& instrument : instruments) AddNpc(instrument);
}

void MapCharacterGroup::AddNpc(std::string_view instrument) {
    const auto rank = [](const StageNpcPosData& place) { return place.isReserved ? -1 : place.priority; };
    const auto best = std::ranges::max_element(stagePosData, {}, rank);
    if (best == stagePosData.end() || best->isReserved) return;
    best->isReserved = true;
    NpcMap::Create(instrument, *best->myTransform);
}
