#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

// For codes, ids and checks, where the game's seeded Random would be guessed.
namespace Crypto {
std::string RandomBytes(size_t count);
uint32_t RandomBelow(uint32_t limit);                 // uniform
std::string Sha256(std::string_view bytes);           // 64 small hexadecimal digits
std::string PasswordHash(std::string_view password);  // salted; takes longer than a frame, so call it on a thread
// For one password and salt always the same, so that it can be found again. Takes some milliseconds, and a guesser as long for
// each try. The salt is any text.
constexpr size_t SaltBytes = 16;
std::string KeyFromPassword(std::string_view password, std::string_view salt);
std::string Hex(std::string_view bytes);
}  // namespace Crypto
