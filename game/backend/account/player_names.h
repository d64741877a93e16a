#pragma once

#include <string>

#include "engine/objects/routine.h"

// What every screen that takes a player's name has to check.
namespace PlayerNames {
enum class ERegistration { Done, Taken, NoAnswer };

bool HoldsDefaultName(std::string_view name);  // in any letter case
bool IsFitToShow(const std::string& name);     // something is visible, and nothing is banned or the default name
// If it is free; needs a valid connection.
Routine Register(std::string name, ERegistration* result);
Routine Announce();  // the saved one, to teachers and to whoever looks up an author
}  // namespace PlayerNames
