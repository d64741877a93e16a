#pragma once

#include <string_view>

// Two stopwatches for the developers' log: "description: seconds".
namespace LoadingTimeUtils {
void StartLoadingTime();
void OutputLoadingTime(std::string_view description);  // and starts it again
void StartExtraTime();
void OutputExtraTime(std::string_view description);
}  // namespace LoadingTimeUtils
