#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/time/date_time.h"
#include "game/practice/options/practice_preset.h"
#include "game/types/economy_types.h"

// One week of challenges. Its times are those of the device's calendar.
struct ChallengeWeek {
    int id = 0, dayCount = 0, reward = 0;
    EPriceType rewardType = EPriceType::Coins;
    DateTime start;
    std::vector<std::optional<PracticePreset>> runs;  // of its days; none where a day has no theme or no preset

    DateTime DayStart(int day) const;
    DateTime End() const { return DayStart(dayCount); }
    int DayOf(DateTime moment) const;  // -1 outside the week
};

// The weeks of the backend's text, in its order. What can't be read is left out, and so is a week without days.
std::vector<ChallengeWeek> ReadChallengeSchedule(std::string_view text);
