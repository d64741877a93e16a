#pragma once

#include <string_view>

// How the catalogue's rows write numbers and flags.
namespace RowTexts {
// A text that is no whole number gives `otherwise`, with a warning that names the key.
int Number(std::string_view text, std::string_view key, int otherwise = 0);
// The same, but an empty text or a single blank is no fault.
int OptionalNumber(std::string_view text, std::string_view key, int otherwise = 0);

constexpr bool Flag(std::string_view text) { return text == "True"; }  // not "true"
constexpr std::string_view FlagText(bool flag) { return flag ? "True" : "False"; }
}  // namespace RowTexts
