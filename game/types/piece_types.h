/*
 * Names the particle effects and the screen edges. Invalid comes last in both, so a zero value
 * means Ground or Top and not "none".
 */
#pragma once

// The pooled particle effects.
enum class EffectType {
    Ground,
    Notes,
    WrongAnswer,
    BirdJump,
    BirdFeather,
    BirdPuzzleEndCelebration,
    ConfettiForegroundBig,
    ConfettiForegroundSmall,
    ConfettiBackgroundBig,
    ConfettiBackgroundSmall,
    WaterSplash,
    PerformanceNote,
    JokerNoteRippleSlim,
    InstrumentDrumPopKick,
    NoteBlockJump,
    FireworksBig,
    FireworksSmall,
    Invalid
};

enum class EScreenBorder { Top, Bottom, Left, Right, Invalid };
