/*
 * Reads, measures, cuts and changes UTF-8 text letter by letter, with ICU's macros and tables.
 * Next is the base of most of it: it moves a byte offset past one whole letter, so the cuts made
 * with it fall between letters. Bytes that are no UTF-8 turn into U+FFFD once a text is decoded
 * and encoded again, while the functions that give views leave them as they are.
 */
#include "engine/data/unicode.h"

#include <unicode/coll.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <charconv>

namespace {
constexpr char32_t Replacement = 0xfffd;

// ICU turns the letter's one category into a single bit, so several categories can be asked for at
// once, joined with |.
bool IsIn(char32_t letter, uint32_t categories) { return U_GET_GC_MASK(static_cast<UChar32>(letter)) & categories; }

// One letter gives exactly one letter: "ß" stays as it is in Upper and doesn't become "SS".
std::string Mapped(std::string_view text, UChar32 (*map)(UChar32)) {
    std::u32string letters = Unicode::Decode(text);
    for (char32_t& letter : letters) letter = map(static_cast<UChar32>(letter));
    return Unicode::Encode(letters);
}

// Takes the "\uXXXX" that the text begins with.
std::optional<char16_t> TakeEscapedUnit(std::string_view& text) {
    uint16_t unit = 0;
    if (!text.starts_with("\\u") || text.size() < 6) return {};
    if (std::from_chars(text.data() + 2, text.data() + 6, unit, 16).ptr != text.data() + 6) return {};
    text.remove_prefix(6);
    return unit;
}
}  // namespace

// The offset must be below the text's size. It moves on by at least one byte, also over broken
// ones, so the loops built on it end.
char32_t Unicode::Next(std::string_view text, size_t& offset) {
    UChar32 letter;
    U8_NEXT_OR_FFFD(text.data(), offset, text.size(), letter);
    return letter;
}

std::u32string Unicode::Decode(std::string_view text) {
    std::u32string letters;
    for (size_t offset = 0; offset < text.size();) letters += Next(text, offset);
    return letters;
}

std::string Unicode::Encode(char32_t letter) {
    // The macro below checks nothing, and a surrogate or a value above 0x10FFFF would give bytes
    // that are no UTF-8.
    if (letter > UCHAR_MAX_VALUE || U_IS_SURROGATE(letter)) letter = Replacement;
    char bytes[U8_MAX_LENGTH];
    size_t count = 0;
    U8_APPEND_UNSAFE(bytes, count, letter);
    return {bytes, count};
}

std::string Unicode::Encode(std::u32string_view letters) {
    std::string text;
    for (const char32_t letter : letters) text += Encode(letter);
    return text;
}

// Letters above U+FFFF count as two: "a" and U+1F600 make 3.
int Unicode::Length(std::string_view text) {
    int units = 0;
    for (size_t offset = 0; offset < text.size();) units += U16_LENGTH(Next(text, offset));
    return units;
}

std::string_view Unicode::Left(std::string_view text, int count) {
    size_t end = 0;
    for (size_t offset = 0; offset < text.size() && count > 0;) {
        count -= U16_LENGTH(Next(text, offset));
        // A letter that takes the count below 0 doesn't fit whole. Of "a" and U+1F600, 2 units
        // give "a": the count goes from 2 to 1, then to -1, and end stays at 1.
        if (count >= 0) end = offset;
    }
    return text.substr(0, end);
}

std::string_view Unicode::Middle(std::string_view text, int start, int count) {
    size_t offset = 0;
    while (offset < text.size() && start > 0) start -= U16_LENGTH(Next(text, offset));
    // Where start falls inside a letter, the letter is skipped whole and its second unit is taken
    // off the count. For U+1F600 and "bc" with start 1 and count 2, start ends at -1, and Left
    // takes 1 unit: "b".
    return Left(text.substr(offset), count + std::min(start, 0));
}

bool Unicode::IsLetter(char32_t letter) { return IsIn(letter, U_GC_L_MASK); }
bool Unicode::IsDigit(char32_t letter) { return IsIn(letter, U_GC_ND_MASK); }
bool Unicode::IsLetterOrDigit(char32_t letter) { return IsIn(letter, U_GC_L_MASK | U_GC_ND_MASK); }
bool Unicode::IsSpace(char32_t letter) { return u_isUWhiteSpace(static_cast<UChar32>(letter)); }
bool Unicode::IsControl(char32_t letter) { return IsIn(letter, U_GC_CC_MASK); }
bool Unicode::IsPunctuation(char32_t letter) { return IsIn(letter, U_GC_P_MASK); }
bool Unicode::IsSymbol(char32_t letter) { return IsIn(letter, U_GC_S_MASK); }
bool Unicode::IsMark(char32_t letter) { return IsIn(letter, U_GC_M_MASK); }

std::string Unicode::Lower(std::string_view text) { return Mapped(text, u_tolower); }
std::string Unicode::Upper(std::string_view text) { return Mapped(text, u_toupper); }

// Uses the root locale's collation, with one collator made at the first call. If ICU can't make
// it, names are ordered by their bytes.
int Unicode::Compare(std::string_view a, std::string_view b) {
    UErrorCode error = U_ZERO_ERROR;
    static const std::unique_ptr<const icu::Collator> collator(icu::Collator::createInstance(icu::Locale::getRoot(), error));
    return collator ? collator->compareUTF8(a, b, error) : a.compare(b);
}

std::string_view Unicode::Trim(std::string_view text) {
    size_t begin = 0, end = 0;
    for (size_t offset = 0; offset < text.size();) {
        if (!IsSpace(Next(text, offset))) end = offset;
        // begin follows the offset until the first letter that is no space; end stays behind the
        // last such letter. "  ab " gives begin 2 and end 4. With nothing but spaces end stays 0,
        // and the result is empty.
        if (end == 0) begin = offset;
    }
    return text.substr(begin, end == 0 ? 0 : end - begin);
}

// There is one piece more than separators, so an empty text gives one empty piece. An empty
// separator gives the whole text as one piece.
std::vector<std::string> Unicode::Split(std::string_view text, std::string_view separator) {
    std::vector<std::string> pieces;
    for (size_t end; !separator.empty() && (end = text.find(separator)) != text.npos;) {
        pieces.emplace_back(text.substr(0, end));
        text.remove_prefix(end + separator.size());
    }
    pieces.emplace_back(text);
    return pieces;
}

std::string Unicode::Replace(std::string_view text, std::string_view what, std::string_view with) {
    std::string result;
    for (const std::string& piece : Split(text, what)) result.append(piece).append(with);
    // The loop puts the replacement after the last piece too, and this takes it off: "a-b" becomes
    // "a+b+", then "a+b".
    return result.erase(result.size() - with.size());
}

// Works in one pass, and what an escape gave isn't read again: two backslashes and an n become one
// backslash and an n, not a newline.
std::string Unicode::Unescape(std::string_view text) {
    constexpr std::string_view escapes = "nrt\\", meanings = "\n\r\t\\";
    std::string result;
    while (!text.empty()) {
        icu::UnicodeString units;  // a run of them, since two may make one letter
        while (const auto unit = TakeEscapedUnit(text)) units += *unit;
        if (!units.isEmpty()) {
            units.toUTF8String(result);
            continue;
        }
        const size_t escape = text.size() > 1 && text[0] == '\\' ? escapes.find(text[1]) : escapes.npos;
        result += escape == escapes.npos ? text[0] : meanings[escape];
        text.remove_prefix(escape == escapes.npos ? 1 : 2);
    }
    return result;
}
