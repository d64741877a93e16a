/*
 * Sends each line to the sink, or to stderr with its level's prefix when none is set, one thread
 * at a time.
 */
#include "engine/data/log.h"

#include <cstdio>
#include <mutex>

namespace {
// Recursive, so a sink can write to the log itself.
std::recursive_mutex mutex;
Log::Sink currentSink;
}  // namespace

void Log::SetSink(Sink sink) {
    const std::lock_guard lock(mutex);
    currentSink = std::move(sink);
}

void Log::Write(ELogLevel level, std::string_view line) {
    const std::lock_guard lock(mutex);
    if (currentSink) return currentSink(level, line);
    constexpr const char* prefixes[] = {"", "warning: ", "fault: "};
    std::fprintf(stderr, "%s%.*s\n", prefixes[static_cast<int>(level)], static_cast<int>(line.size()), line.data());
}
