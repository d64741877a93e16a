#pragma once

#include "backend/core/visit.h"

namespace BackendParts {

// Study groups and their codes.
namespace Groups {
std::vector<std::string> OfCaller(const Visit& visit);  // that it owns, has joined or holds the code of

// A code that no group has counts against the caller's limits. Where one has it, the caller may join for a while.
std::optional<std::string> Open(const Visit& visit, const std::string& code);
// It tells as much as Open, so it counts against the same limits.
bool IsCodeFree(const Visit& visit, const std::string& code);
}  // namespace Groups

}  // namespace BackendParts
