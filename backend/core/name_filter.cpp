#include "backend/core/name_filter.h"

#include <unicode/locid.h>
#include <unicode/unistr.h>

#include <algorithm>

namespace {
constexpr std::string_view WordDivider = ", ", WhitelistDivider = "..", Blank = " ";

// Without empty ones: a list that ends in its divider must not ban every name.
std::set<std::string> LowerPieces(std::string_view text, std::string_view divider) {
    std::set<std::string> pieces;
    for (size_t begin = 0; begin < text.size();) {
        const size_t end = std::min(text.find(divider, begin), text.size());
        if (end > begin) pieces.insert(NameFilter::Lower(text.substr(begin, end - begin)));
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
    : m_Words(LowerPieces(lists.words, WordDivider)),
      m_Segments(LowerPieces(lists.segments, WordDivider)),
      m_Whitelist(LowerPieces(lists.whitelist, WhitelistDivider)) {}

bool NameFilter::Refuses(std::string_view text) const {
    const std::string lower = Lower(text);
    const auto occurs = [&](const std::string& segment) { return lower.find(segment) != lower.npos; };
    return std::ranges::any_of(m_Segments, occurs) || HoldsBannedWord(text);
}

bool NameFilter::HoldsBannedWord(std::string_view text) const {
    const auto isBanned = [this](const std::string& word) { return m_Words.contains(word) && !m_Whitelist.contains(word); };
    return std::ranges::any_of(LowerPieces(text, Blank), isBanned);
}
