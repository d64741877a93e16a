#pragma once

// A member's name is the instrument's id in all data, saves and calls.
enum class EInstrumentType {
    Drum_Djembe,
    Drum_Pop,
    Drum_Timpani,
    Guitar_Acoustic,
    Guitar_Rock,
    Bass_Pop,
    Bass_Upright,
    Piano_Upright,
    Misc_Marimba,
    Drum_Machine_1,
    Keytar_Pad,
    Synth_Bass_1,
    Synth_Lead_1,
    Special_Joker_Notes,
    Max
};
