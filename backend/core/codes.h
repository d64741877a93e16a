#pragma once

#include <optional>
#include <string>
#include <string_view>

// Random ids, hashes and signatures, over libsodium.
namespace Codes {
std::string Random(size_t length);                                // digits and letters of both cases
std::string Hash(std::string_view text);                          // SHA-256, as 64 small hexadecimal digits
std::string Signed(std::string_view text, std::string_view key);  // "text.signature"
std::optional<std::string> Verified(std::string_view signedText, std::string_view key);  // the text

std::string HashPassword(std::string_view password, bool isCheap);
bool IsPassword(std::string_view password, const std::string& hash);

std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);
}  // namespace Codes
