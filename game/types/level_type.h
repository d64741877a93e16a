#pragma once

// The kind of a puzzle; there are puzzles for Stairs to Compose.
enum class ELevelType {
    Empty,
    Stairs,
    RiverBasic,
    RiverMelody,
    Melody,
    Interval,
    Chord,
    Compose,
    Bonus,
    Percussion,
    Bass,
    MaxCount
};

constexpr bool IsRiver(ELevelType type) { return type == ELevelType::RiverBasic || type == ELevelType::RiverMelody; }
