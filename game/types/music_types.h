#pragma once

enum class ScaleType { Major, Minor, Major_Pentatonic, Minor_Pentatonic, Chromatic, MaxCount };

// A key and a scale in one value.
// clang-format off
enum class NoteScale {
    Major_C, Major_D, Major_E, Major_F, Major_G, Major_A, Major_B, Major_C_Sharp, Major_D_Sharp, Major_F_Sharp, Major_G_Sharp,
    Major_A_Sharp, Minor_C, Minor_D, Minor_E, Minor_F, Minor_G, Minor_A, Minor_B, Minor_C_Sharp, Minor_D_Sharp, Minor_F_Sharp,
    Minor_G_Sharp, Minor_A_Sharp, MaxCount,
};
// clang-format on

enum class ETimeSignature { FourByFour, ThreeByFour, MaxCount };

enum class EInstrumentCategory { Special, Guitars, Drums, Keys, Bass, Misc, Max };

// An island of the hub, and the genre of a song.
enum class EWorldType { Natural, Pop, Classic, Rock, Electronic, MaxCount };

enum class ESongDifficulty { Tutorial, Easy, Medium, Hard, Max };

enum class ESongMode { Default, Extreme, Max };

enum class EMelodyType { Melody, Percussion, Max };

// What a musician character holds.
enum class ENpcInstrument { Marimba, Piano, Guitar, Bass, Drum };

// The quality of a triad; the member's name is shown to the player.
enum class ChordNameExtension { major, minor, dim };
