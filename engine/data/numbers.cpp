/*
 * Turns numbers into text with std::to_chars and back with std::from_chars, which take no notice
 * of the locale. Written does the work for Shortest, General and Fixed, and Parse for the four
 * number parsers, after WithoutBlanks has trimmed the text. Nothing is kept between calls.
 */
#include "engine/data/numbers.h"

#include <charconv>

namespace {
// Bounds the buffer in Written: a sign, 309 digits, the point and 17 decimals make 328 characters.
constexpr int MostDecimals = 17;

template <class Number, class... Format>
std::string Written(Number value, Format... format) {
    char text[352];  // the longest double in full, with its decimals
    // The comparison also holds for -0.0, so that it is written without a sign.
    return {text, std::to_chars(text, std::end(text), value == 0 ? 0 : value, format...).ptr};
}

std::string_view WithoutBlanks(std::string_view text) {
    constexpr std::string_view blanks = " \t\n\v\f\r";
    // A text of blanks alone finds npos: min() then removes all of it, and below npos + 1 wraps to
    // 0.
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

template <class Number>
std::optional<Number> Parse(std::string_view text) {
    text = WithoutBlanks(text);
    // from_chars takes no plus. "+-5" keeps its plus and is refused for it, instead of passing as
    // -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The end must be reached, so "12px" gives none, as does "3.5" for an int. from_chars accepts
    // "inf" and "nan", hence isfinite.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) return {};
    return number;
}
}  // namespace

std::string Numbers::Shortest(float value) { return Written(value, std::chars_format::fixed); }
std::string Numbers::Shortest(double value) { return Written(value, std::chars_format::fixed); }

std::string Numbers::General(double value, int digits) {
    std::string text = Written(value, std::chars_format::general, Clamp(digits, 1, MostDecimals));
    std::ranges::replace(text, 'e', 'E');
    return text;
}

std::string Numbers::Fixed(double value, int decimals) {
    const std::string text = Written(value, std::chars_format::fixed, Clamp(decimals, 0, MostDecimals));
    // Fixed(-0.001, 2) comes out as "-0.00" and loses its sign here.
    return text.starts_with('-') && text.find_first_not_of("-0.") == std::string::npos ? text.substr(1) : text;
}

std::string Numbers::Padded(int64_t value, int digits) {
    std::string text = std::to_string(value);
    // The minus isn't counted as a digit: Padded(-7, 2) misses 1 and gives "-07".
    const int sign = value < 0, missing = digits + sign - static_cast<int>(text.size());
    return text.insert(sign, std::max(missing, 0), '0');
}

std::optional<int> Numbers::ParseInt(std::string_view text) { return Parse<int>(text); }
std::optional<int64_t> Numbers::ParseInt64(std::string_view text) { return Parse<int64_t>(text); }
std::optional<float> Numbers::ParseFloat(std::string_view text) { return Parse<float>(text); }
std::optional<double> Numbers::ParseDouble(std::string_view text) { return Parse<double>(text); }

std::optional<bool> Numbers::ParseBool(std::string_view text) {
    const auto is = [word = WithoutBlanks(text)](std::string_view smallLetters) {
        // Setting bit 0x20 makes a capital small: 'T' 0x54 becomes 't' 0x74.
        return std::ranges::equal(word, smallLetters, [](char a, char b) { return (a | 0x20) == b; });
    };
    if (is("true")) return true;
    if (is("false")) return false;
    return {};
}

double Numbers::Round(double value, int decimals) {
    const double scale = std::pow(10.0, decimals);
    // In the default rounding mode Round(0.125, 2) goes from 12.5 to 12 and gives 0.12.
    return std::nearbyint(value * scale) / scale;
}
