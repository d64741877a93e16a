// What the InstrumentManager answers from the instruments' files alone.

#include "engine/data/unicode.h"
#include "game/music/instruments/instrument_data.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/types/instrument_type.h"

namespace {

// The place of the instrument's category in the list below, from 0 for Special to 5 for Keys. A
// category that is not listed gets 6 and so sorts behind all others.
int CategoryRank(EInstrumentType type) {
    using enum EInstrumentCategory;
    constexpr std::array order{Special, Misc, Drums, Bass, Guitars, Keys};
    return int(std::ranges::find(order, InstrumentData::Of(type).instrumentCategory) - order.begin());
}

}  // namespace

std::string InstrumentManager::GetInstrumentId(EInstrumentType instrumentType) {
    return instrumentType == EInstrumentType::Max ? "" : std::string(Enum::Name(instrumentType));
}

EInstrumentType InstrumentManager::GetInstrumentType(std::string_view instrumentName) {
    return Enum::Parse<EInstrumentType>(instrumentName);
}

EInstrumentCategory InstrumentManager::GetInstrumentCategory(std::string_view instrumentName) {
    return InstrumentData::Of(instrumentName).instrumentCategory;
}

bool InstrumentManager::IsDrumInstrument(std::string_view instrumentName) {
    return GetInstrumentCategory(instrumentName) == EInstrumentCategory::Drums;
}

bool InstrumentManager::IsEnableSequencerChords(std::string_view instrumentName) {
    return InstrumentData::Of(instrumentName).enableSequencerChords;
}

ENpcInstrument InstrumentManager::GetNpcInstrumentType(EInstrumentType instrumentType) {
    return InstrumentData::Of(instrumentType).musician;
}

ENpcInstrument InstrumentManager::GetNpcInstrumentType(std::string_view instrumentName) {
    return InstrumentData::Of(instrumentName).musician;
}

Note InstrumentManager::GetPuzzleDefaultNote(std::string_view instrumentName) {
    return InstrumentData::Of(instrumentName).puzzleDefaultNote;
}

EWorldType InstrumentManager::GetWorldTypeFromInstruments(std::span<const std::string> instrumentNames) {
    // Counts names, so an instrument that is given twice counts twice. Special ones belong to no
    // world here, and neither does a name without a file, as the default record is Special too.
    const auto countOf = [&](EWorldType world) {
        return std::ranges::count_if(instrumentNames, [world](const std::string& name) {
            const InstrumentData& data = InstrumentData::Of(name);
            return data.instrumentCategory != EInstrumentCategory::Special && data.worldType == world;
        });
    };
    using enum EWorldType;
    // Of equal counts `max` takes the first in this list, so its order decides ties: two of Pop
    // and two of Natural give Pop. When nothing counts, all are at 0 and the answer is Electronic.
    return countOf(Rock) > 0 ? Rock : std::ranges::max({Electronic, Classic, Pop, Natural}, {}, countOf);
}

EWorldType InstrumentManager::GetWorldTypeFromInstruments(std::string_view instrumentName) {
    // The temporary array lives until the call has returned, which is long enough for the span
    // over it.
    return GetWorldTypeFromInstruments(std::array{std::string(instrumentName)});
}

// Compares the ids, not the names that the shop shows.
int InstrumentManager::SortInstrumentByName(EInstrumentType first, EInstrumentType second) {
    return Unicode::Compare(GetInstrumentId(first), GetInstrumentId(second));
}

// Special against Keys gives 0 - 5 = -5, so Special comes first; two of the same category give 0.
int InstrumentManager::SortInstrumentByCategory(EInstrumentType first, EInstrumentType second) {
    return CategoryRank(first) - CategoryRank(second);
}
