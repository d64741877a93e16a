#include "backend/core/name_filter.h"

#include <unicode/locid.h>
#include <unicode/normalizer2.h>
#include <unicode/unistr.h>

#include <algorithm>

namespace {
constexpr std::string_view WordDivider = ", ", WhitelistDivider = "..", Blank = " ";

// As readers see it: without invisible letters, and a wide letter or blank is the usual one.
std::string Folded(std::string_view text) {
    UErrorCode error = U_ZERO_ERROR;
    std::string folded;
    const icu::Normalizer2* rule = icu::Normalizer2::getNFKCCasefoldInstance(error);
    if (rule) rule->normalize(icu::UnicodeString::fromUTF8(text), error).toUTF8String(folded);
    return U_SUCCESS(error) ? folded : NameFilter::Lower(text);
}

// These two marks show letters in another order than they stand in, which no name needs.
bool HidesItsOrder(std::string_view text) { return text.find("\u202d") != text.npos || text.find("\u202e") != text.npos; }

// Without empty ones: a list that ends in its divider must not ban every name.
std::set<std::string> FoldedPieces(std::string_view whole, std::string_view divider) {
    const std::string text = Folded(whole);
    std::set<std::string> pieces;
    for (size_t begin = 0; begin < text.size();) {
        const size_t end = std::min(text.find(divider, begin), text.size());
        if (end > begin) pieces.insert(text.substr(begin, end - begin));
        begin = end + divider.size();
    }
    return pieces;
}
}  // namespace

std::string NameFilter::Lower(std::string_view text) {
    std::string lower;
    return icu::UnicodeString::fromUTF8(text).toLower(icu::Locale::getRoot()).toUTF8String(lower);
}

NameFilter::NameFilter(const Lists& lists)
    : m_Words(FoldedPieces(lists.words, WordDivider)),
      m_Segments(FoldedPieces(lists.segments, WordDivider)),
      m_Whitelist(FoldedPieces(lists.whitelist, WhitelistDivider)) {}

bool NameFilter::Refuses(std::string_view text) const {
    const std::string folded = Folded(text);
    const auto occurs = [&](const std::string& segment) { return folded.find(segment) != folded.npos; };
    return std::ranges::any_of(m_Segments, occurs) || HoldsBannedWord(text);
}

bool NameFilter::HoldsBannedWord(std::string_view text) const {
    const auto isBanned = [this](const std::string& word) { return m_Words.contains(word) && !m_Whitelist.contains(word); };
    return HidesItsOrder(text) || std::ranges::any_of(FoldedPieces(text, Blank), isBanned);
}
