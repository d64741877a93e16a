/*
 * Repeats the music enums for ENUM, in the header's order. NoteScale lists twelve major keys and
 * then twelve minor ones with the same sequence of roots, so a minor key lies 12 places after its
 * major: Major_C is 0 and Minor_C is 12.
 */
#include "game/types/music_types.h"

#include "engine/data/enums.h"

ENUM(ScaleType, Major, Minor, Major_Pentatonic, Minor_Pentatonic, Chromatic, MaxCount)
ENUM(NoteScale, Major_C, Major_D, Major_E, Major_F, Major_G, Major_A, Major_B, Major_C_Sharp, Major_D_Sharp, Major_F_Sharp,
     Major_G_Sharp, Major_A_Sharp, Minor_C, Minor_D, Minor_E, Minor_F, Minor_G, Minor_A, Minor_B, Minor_C_Sharp, Minor_D_Sharp,
     Minor_F_Sharp, Minor_G_Sharp, Minor_A_Sharp, MaxCount)
ENUM(ETimeSignature, FourByFour, ThreeByFour, MaxCount)
ENUM(EInstrumentCategory, Special, Guitars, Drums, Keys, Bass, Misc, Max)
ENUM(EWorldType, Natural, Pop, Classic, Rock, Electronic, MaxCount)
ENUM(ESongDifficulty, Tutorial, Easy, Medium, Hard, Max)
ENUM(ESongMode, Default, Extreme, Max)
ENUM(EMelodyType, Melody, Percussion, Max)
ENUM(ENpcInstrument, Marimba, Piano, Guitar, Bass, Drum)
ENUM(ChordNameExtension, major, minor, dim)
