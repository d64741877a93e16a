/*
 * Turns an exception from a component's code into a count and a log line, both kept for the
 * current run.
 */
#include "engine/objects/fault_guard.h"

#include <set>

#include "engine/objects/component.h"

namespace {
PerRun<std::set<std::string>> reported;
PerRun<int> faults;
PerRun<Event<const Component&>> onRoutineLost;

std::string Describe(std::exception_ptr fault) {
    try {
        std::rethrow_exception(fault);
    } catch (const std::exception& error) {
        return error.what();
    } catch (...) {
        return "unknown exception";
    }
}
}  // namespace

void FaultGuard::Report(const Component* culprit, std::exception_ptr fault, std::string_view routine) {
    ++*faults;
    // A class Shop with the routine Open gives "Shop.Open failed: " and the message.
    const std::string line =
        Join(culprit ? culprit->Class().name : "a listener", routine.empty() ? "" : ".", routine, " failed: ", Describe(fault));
    // The object's path isn't in the key, so the same fault in a second object of the class is
    // counted but not logged.
    if (reported->insert(line).second) Log::Fault(culprit ? culprit->Owner().Path() + ":" : "", line);
}

Event<const Component&>& FaultGuard::OnRoutineLost() { return *onRoutineLost; }

int FaultGuard::Count() { return *faults; }
