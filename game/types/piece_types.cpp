/*
 * Repeats the particle effects and screen edges for ENUM, in the header's order, with Invalid at
 * the end of both.
 */
#include "game/types/piece_types.h"

#include "engine/data/enums.h"

ENUM(EffectType, Ground, Notes, WrongAnswer, BirdJump, BirdFeather, BirdPuzzleEndCelebration, ConfettiForegroundBig,
     ConfettiForegroundSmall, ConfettiBackgroundBig, ConfettiBackgroundSmall, WaterSplash, PerformanceNote, JokerNoteRippleSlim,
     InstrumentDrumPopKick, NoteBlockJump, FireworksBig, FireworksSmall, Invalid)
ENUM(EScreenBorder, Top, Bottom, Left, Right, Invalid)
