#pragma once

#include <string>
#include <string_view>

// Passwords and tokens: apart from the preferences, in a file that only the player's account can read. A change is on the
// disk when the call returns; false where it could not be written.
namespace Secrets {
bool IsReadable();                      // as that of the Preferences
std::string Get(std::string_view key);  // empty where there is none
bool Set(std::string_view key, std::string_view secret);
bool Delete(std::string_view key);
bool DeleteAll();
}  // namespace Secrets
