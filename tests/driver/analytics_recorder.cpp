/*
 * Turns an event into one line, its name followed by its values, and a user property into
 * name=value, and appends both to the same list.
 */
#include "tests/driver/analytics_recorder.h"

#include "engine/data/log.h"
#include "engine/data/numbers.h"

void AnalyticsRecorder::Log(const AnalyticsEvent& event) {
    std::string line = event.name;
    for (const auto& [name, value] : event.parameters) {
        // A variant holds one type at a time, so at most one of these three adds to the line.
        if (const auto* text = std::get_if<std::string>(&value)) line += Join(" ", *text);
        if (const auto* number = std::get_if<int64_t>(&value)) line += Join(" ", *number);
        if (const auto* number = std::get_if<double>(&value)) line += Join(" ", Numbers::General(*number));
    }
    events.push_back(line);
}

void AnalyticsRecorder::SetUserProperty(std::string_view name, std::string_view value) {
    events.push_back(Join(name, "=", value));
}
