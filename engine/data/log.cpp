#include "engine/data/log.h"

#include <cstdio>
#include <mutex>

namespace {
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
    const char* prefix = level == ELogLevel::Fault ? "fault: " : level == ELogLevel::Warning ? "warning: " : "";
    std::fprintf(stderr, "%s%.*s\n", prefix, static_cast<int>(line.size()), line.data());
}
