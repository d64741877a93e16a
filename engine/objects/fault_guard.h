#pragma once

#include <exception>
#include <string_view>

#include "engine/objects/event.h"

class Component;

// Wherever the engine calls a component's code, what that throws ends this one call, and the frame goes on.
namespace FaultGuard {
// One Log::Fault for each class and message in a run. The culprit may be unknown.
void Report(const Component* culprit, std::exception_ptr fault, std::string_view routine = {});

// A routine has failed, and its owner doesn't say how it recovers.
Event<const Component&>& OnRoutineLost();

int Count();  // of all faults in this run, also of those that were logged before

void Run(const Component* culprit, auto&& call) {
    try {
        call();
    } catch (...) {
        Report(culprit, std::current_exception());
    }
}
}  // namespace FaultGuard
