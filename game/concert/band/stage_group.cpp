/*
 * Deals out a band's places by sorting two lists and pairing them: the places by priority, and the
 * musicians by the turn TurnOf gives them. The result keeps the order of the instruments passed
 * in.
 */
#include "game/concert/band/stage_group.h"

#include <numeric>

#include "game/music/instruments/instrument_manager.h"

RECORD(StageNpcPosData, myTransform, priority)
COMPONENT(StageGroup, Component, stagePosData)

namespace {
int TurnOf(const std::string& instrument) {
    const ENpcInstrument musician = InstrumentManager::GetNpcInstrumentType(instrument);
    if (musician == ENpcInstrument::Drum) return 0;
    return musician == ENpcInstrument::Bass ? 1 : 2;
}
}  // namespace

std::vector<Object*> StageGroup::PlacesOf(std::span<const std::string> instruments) const {
    std::vector<StageNpcPosData> best = stagePosData;
    std::ranges::stable_sort(best, std::greater(), &StageNpcPosData::priority);
    std::vector<size_t> queue(instruments.size());
    std::iota(queue.begin(), queue.end(), 0);
    std::ranges::stable_sort(queue, {}, [&](size_t index) { return TurnOf(instruments[index]); });

    std::vector<Object*> places(instruments.size());
    // For a piano, a drum and a bass the queue is 1, 2, 0: the drum takes the best place, the bass
    // the second, the piano the third. Entries not reached stay null.
    for (size_t turn = 0; turn < std::min(queue.size(), best.size()); ++turn) places[queue[turn]] = best[turn].myTransform;
    return places;
}
