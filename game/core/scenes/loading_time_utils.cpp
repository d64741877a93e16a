/*
 * Keeps two separate start times in real time and logs the seconds since either.
 */
#include "game/core/scenes/loading_time_utils.h"

#include "engine/data/log.h"
#include "engine/data/numbers.h"
#include "engine/data/per_run.h"
#include "engine/time/time.h"

namespace {
PerRun<float> loadingTimeMarker, extraTimeMarker;

void Output(std::string_view description, float since) { Log::Info(description, ": ", Numbers::General(Time::Real() - since)); }
}  // namespace

void LoadingTimeUtils::StartLoadingTime() { *loadingTimeMarker = Time::Real(); }

void LoadingTimeUtils::OutputLoadingTime(std::string_view description) {
    Output(description, *loadingTimeMarker);
    // Makes successive outputs laps: started at 10, outputs at 12.5 and 13 give 2.5 and 0.5. The
    // extra stopwatch runs on instead.
    StartLoadingTime();
}

void LoadingTimeUtils::StartExtraTime() { *extraTimeMarker = Time::Real(); }

void LoadingTimeUtils::OutputExtraTime(std::string_view description) { Output(description, *extraTimeMarker); }
