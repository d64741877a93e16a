/*
 * Fills placeholders in texts and formats times, ranks, numbers and paths. No state is kept
 * between calls. Times pass through WholeSeconds before NumberUtils splits them, and their parts
 * through GetNumberValueText, which pads them to two digits. Random text is left to
 * RandomCodeManager and hashing to Crypto.
 */
#include "game/core/util/text_utils.h"

#include "engine/data/crypto.h"
#include "engine/data/log.h"
#include "engine/data/math.h"
#include "engine/data/unicode.h"
#include "game/core/util/number_utils.h"
#include "game/core/util/random_code_manager.h"

namespace {
constexpr std::string_view NonceAlphabet = "0123456789ABCDEFGHIJKLMNOPQRSTUVXYZabcdefghijklmnopqrstuvwxyz-._";

// Times come from saves and servers too, so they may be anything.
int WholeSeconds(float seconds) { return std::isfinite(seconds) ? static_cast<int>(Clamp(seconds, -2e9f, 2e9f)) : 0; }
}  // namespace

std::string TextUtils::SetParameter(std::string_view text, std::string_view parameter, bool isUnescapeChars) {
    // The parameter goes in before the unescaping, so escapes within the parameter are turned as
    // well.
    std::string filled = Unicode::Replace(text, "%U", parameter);
    return isUnescapeChars ? Unicode::Unescape(filled) : filled;
}

std::string TextUtils::SetParameter(std::string_view text, int parameter) { return SetParameter(text, Join(parameter)); }

// Walks the template once and never scans what it has put in, so a "%U" inside a parameter stays
// as it is. "%U2 of %U1" with "a" and "b" gives "a of b", since the digit is checked but not used.
std::string TextUtils::SetParameters(std::string_view text, std::span<const std::string> parameters) {
    std::string filled;
    size_t used = 0;
    for (size_t at = 0; at < text.size();) {
        // A "%U" at the very end has no character after it; it is copied as plain text and is no
        // fault.
        const bool isPlaceholder = text.substr(at).starts_with("%U") && at + 2 < text.size();
        if (!isPlaceholder) {
            // "%%U1" thus stays "%%U1": both percent signs are copied together, and the "U" after
            // them starts no placeholder.
            const size_t count = text[at] == '%' ? 2 : 1;  // "%" hides the character after it
            filled += text.substr(at, count);
            at += count;
        } else if (text[at + 2] >= '0' && text[at + 2] <= '9' && used < parameters.size()) {
            filled += parameters[used++];
            at += 3;
        } else {
            // One bad placeholder gives up the whole text, also when its digit is missing, as in
            // "%Ux". Parameters left over at the end are no fault.
            Log::Fault("\"", text, "\" can't be filled with ", parameters.size(), " parameters");
            return "";
        }
    }
    return filled;
}

std::string TextUtils::SetParameters(std::string_view text, std::initializer_list<std::string> parameters) {
    return SetParameters(text, std::span(parameters.begin(), parameters.size()));
}

std::string TextUtils::GetHoursMinutesSecondsFromSeconds(float exactSeconds, bool isMilliseconds) {
    return Join(GetNumberValueText(NumberUtils::GetHours(WholeSeconds(exactSeconds))), ':',
                GetMinutesSecondsFromSeconds(exactSeconds, isMilliseconds));
}

std::string TextUtils::GetMinutesSecondsFromSeconds(float exactSeconds, bool isMilliseconds) {
    // NaN and infinity count as 0, and huge values are clamped to two billion either way, which
    // keeps the cast within an int.
    const int whole = WholeSeconds(exactSeconds);
    std::string text =
        Join(GetNumberValueText(NumberUtils::GetMinutes(whole)), ':', GetNumberValueText(NumberUtils::GetSeconds(whole)));
    // For 3.456 the fraction times 100 is 45.6, which rounds to 46.
    if (isMilliseconds) text += ':' + GetNumberValueText(RoundToInt(100 * (exactSeconds - std::trunc(exactSeconds))));
    return text;
}

bool TextUtils::IsHoursInSeconds(float exactSeconds) { return NumberUtils::GetHours(WholeSeconds(exactSeconds)) > 0; }

// Pads but never cuts: 123 stays "123".
std::string TextUtils::GetNumberValueText(int number) { return Join(number > 9 ? "" : "0", number); }

std::string TextUtils::GetRankText(int rank) { return '#' + NumberUtils::GetSeparatedValue(rank); }

std::string TextUtils::RemoveEmptySpaces(std::string_view input) { return Unicode::Replace(input, " ", ""); }

std::string TextUtils::RemoveEmptySpaceFromEnd(std::string_view input) {
    // Finds nothing in an empty text or one of blanks alone. Without the test for npos below, last
    // + 1 would wrap to 0.
    const size_t last = input.find_last_not_of(' ');
    return std::string(last == input.npos ? input : input.substr(0, last + 1));
}

std::string TextUtils::CutTextByMaxLength(std::string_view text, int maxLength, bool isThreeDots) {
    if (Unicode::Length(text) <= maxLength) return std::string(text);
    return Join(Unicode::Left(text, maxLength), isThreeDots ? "..." : "");
}

std::string TextUtils::SanitizeDecimalNumber(std::string_view value) {
    // "1.234,56" has its last mark at the comma and becomes "1234.56", while "1,000" becomes
    // "1.000". Without any mark point is npos, which the loop never reaches.
    const size_t point = value.find_last_of(",.");
    std::string number;
    for (size_t at = 0; at < value.size(); ++at) {
        if (at == point) number += '.';
        if (value[at] != ',' && value[at] != '.') number += value[at];
    }
    return number;
}

std::string TextUtils::GenerateRandomString(int length) {
    if (length < 1) Log::Fault("Expected nonce to have positive length");
    // For a length below 1 the draw gives an empty text.
    return RandomCodeManager::Draw(NonceAlphabet, length);
}

std::string TextUtils::GenerateSHA256NonceFromRawNonce(std::string_view rawNonce) { return Crypto::Sha256(rawNonce); }

std::string TextUtils::TablePath(std::string_view folder, std::string_view name) {
    return Join(folder, "/", name, name.ends_with(".txt") ? "" : ".txt");
}
