/*
 * Weighted draws, and numbers made ready for display.
 */
#include "game/core/util/number_utils.h"

#include "engine/data/math.h"
#include "engine/time/random.h"

// The engine's upper end is exclusive, hence the + 1.
int NumberUtils::RandomSelection::GetValue() const { return Random::Int(minValue, maxValue + 1); }

int NumberUtils::GetRandomValue(std::span<const RandomSelection> selections) {
    const float drawn = Random::Float();
    float sum = 0;
    for (const RandomSelection& selection : selections) {
        sum += selection.probability;
        // With shares 0.5 and 0.3, a draw of 0.6 takes the second and 0.9 takes none.
        if (drawn <= sum) return selection.GetValue();
    }
    return -1;
}

std::string NumberUtils::GetSeparatedValue(int value, int positions) {
    std::string text;
    int rest = std::max(value, 0);
    while (positions < 0 ? rest > 0 || text.empty() : std::ssize(text) < positions) {
        // Built from the right, with a dot after each three digits. For 5 positions 1234567 gives
        // "4.567" and 42 gives "0.042".
        const bool isDot = text.size() % 4 == 3;
        text.insert(text.begin(), isDot ? '.' : static_cast<char>('0' + rest % 10));
        if (!isDot) rest /= 10;
    }
    return text;
}

int NumberUtils::GetPercentageAmount(int originalAmount, float percentage) {
    return RoundToInt(percentage / 100 * static_cast<float>(originalAmount));
}

int NumberUtils::GetPercentage(int part, int whole) {
    return whole > 0 ? RoundToInt(static_cast<float>(part) / static_cast<float>(whole) * 100) : 0;
}
