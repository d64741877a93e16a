#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

// Lengths count as Unicode::Length does. To split a text: Unicode::Split.
namespace TextUtils {
// Puts the parameter in for every "%U"; then, if asked, turns "\n" and the like into what they stand for.
std::string SetParameter(std::string_view text, std::string_view parameter, bool isUnescapeChars = false);
std::string SetParameter(std::string_view text, int parameter);
// Fills "%U1", "%U2" … in the order in which they stand, whatever their digits. Too few parameters are a fault.
std::string SetParameters(std::string_view text, std::span<const std::string> parameters);
std::string SetParameters(std::string_view text, std::initializer_list<std::string> parameters);

// "01:02:03" and "02:03", which drops whole hours. With isMilliseconds the hundredths follow: ":46".
std::string GetHoursMinutesSecondsFromSeconds(float exactSeconds, bool isMilliseconds = false);
std::string GetMinutesSecondsFromSeconds(float exactSeconds, bool isMilliseconds = false);
bool IsHoursInSeconds(float exactSeconds);
std::string GetNumberValueText(int number);  // "07"
std::string GetRankText(int rank);           // "#1.234"

// Only the blank counts as a space. The second leaves a text of nothing but blanks as it is.
std::string RemoveEmptySpaces(std::string_view input);
std::string RemoveEmptySpaceFromEnd(std::string_view input);
std::string CutTextByMaxLength(std::string_view text, int maxLength, bool isThreeDots);  // the dots come on top

std::string TablePath(std::string_view folder, std::string_view name);  // with ".txt", unless the name has it

// For numbers stored under any locale: the last "," or "." becomes the point, the others go.
std::string SanitizeDecimalNumber(std::string_view value);

// For signing in with an identity provider.
std::string GenerateRandomString(int length);
std::string GenerateSHA256NonceFromRawNonce(std::string_view rawNonce);
}  // namespace TextUtils
