#pragma once

#include <map>
#include <string>

using SaveValues = std::map<std::string, std::string, std::less<>>;  // by the save's own keys
