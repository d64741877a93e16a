/*
 * Makes the white key at a given place in the row, one unit wide and of full height.
 */
#include "game/keyboards/virtual_instrument_key.h"

VirtualInstrumentKey VirtualInstrumentKey::White(int index) {
    constexpr int Semitones[WhiteKeysPerOctave] = {0, 2, 4, 5, 7, 9, 11};
    const auto left = static_cast<float>(index);
    VirtualInstrumentKey key;
    // Index 9 is one octave and two white keys up: 12 + 4 = 16 semitones above C1, an E.
    key.note = Note::C1 + index / WhiteKeysPerOctave * SemitonesPerOctave + Semitones[index % WhiteKeysPerOctave];
    key.place = {{left, 0}, {left + 1, 1}};
    return key;
}
