#pragma once

#include "engine/data/reflection.h"
#include "game/types/music_types.h"

// A value for each difficulty. In data a list of three, from Easy to Hard.
template <class T>
struct PerDifficulty {
    std::array<T, 3> values{};

    // Zero or false for a difficulty outside the three.
    T For(ESongDifficulty difficulty) const { return IsOneOfThem(difficulty) ? OrEasy(difficulty) : T{}; }
    const T& OrEasy(ESongDifficulty difficulty) const {
        return values[IsOneOfThem(difficulty) ? static_cast<int>(difficulty) - static_cast<int>(ESongDifficulty::Easy) : 0];
    }

    void ReadFrom(Json json, Reading& reading) { Codec<std::array<T, 3>>::Read(values, json, reading); }

private:
    static bool IsOneOfThem(ESongDifficulty difficulty) {
        return difficulty >= ESongDifficulty::Easy && difficulty <= ESongDifficulty::Hard;
    }
};
