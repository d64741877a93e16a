#pragma once

#include <string>
#include <string_view>
#include <vector>

// Who has played on this device, by address and password: the same child bears another id at each backend. The Secrets hold a
// slow hash of the two, and only while a save of that player lies here.
namespace KnownPlayers {
using Ids = std::vector<std::string>;

Ids IdsOf(std::string_view address, std::string_view password);
void Remember(std::string_view address, std::string_view password, std::string_view userId);
}  // namespace KnownPlayers
