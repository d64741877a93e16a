#pragma once

#include <string>
#include <string_view>
#include <vector>

// Every text is UTF-8. Bytes that are none count as the letter U+FFFD.
namespace Unicode {
char32_t Next(std::string_view text, size_t& offset);  // the letter at a byte offset, which it moves on
std::u32string Decode(std::string_view text);
std::string Encode(char32_t letter);
std::string Encode(std::u32string_view letters);

// Lengths and cuts count UTF-16 units, as the limits of stored names do. A cut leaves out a letter that it would halve.
int Length(std::string_view text);
std::string_view Left(std::string_view text, int count);
std::string_view Middle(std::string_view text, int start, int count);

bool IsLetter(char32_t letter);
bool IsDigit(char32_t letter);
bool IsLetterOrDigit(char32_t letter);
bool IsSpace(char32_t letter);
bool IsControl(char32_t letter);
bool IsPunctuation(char32_t letter);
bool IsSymbol(char32_t letter);
bool IsMark(char32_t letter);  // an accent or vowel sign that joins the letter before it

// Letter by letter, the same in every locale.
std::string Lower(std::string_view text);
std::string Upper(std::string_view text);

// The one order of names: "A", "b", "c"; letter case counts last. Below, at or above 0.
int Compare(std::string_view a, std::string_view b);
inline bool IsBefore(std::string_view a, std::string_view b) { return Compare(a, b) < 0; }

std::string_view Trim(std::string_view text);
std::vector<std::string> Split(std::string_view text, std::string_view separator);         // keeps empty pieces
std::string Replace(std::string_view text, std::string_view what, std::string_view with);  // everywhere
std::string Unescape(std::string_view text);  // \n, \r, \t, \\ and \uXXXX; any other backslash stays
}  // namespace Unicode
