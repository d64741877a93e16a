#include "game/library/shortened_text.h"

#include "engine/data/unicode.h"
#include "engine/interface/rect_transform.h"
#include "engine/interface/text.h"

namespace {
constexpr float LeastShare = 0.7f;  // of the font's size, on a label that shrinks
constexpr int LongestLine = 160;    // letters; no label holds more
constexpr size_t LongestEnding = 6;

// The copies of a song differ in this alone: " 02", "_1", and " 02_1" where two devices have copied it.
std::string_view NumbersAtEnd(std::string_view text) {
    size_t start = text.size();
    while (start > 0) {
        const size_t border = text.find_last_not_of("0123456789", start - 1);
        const bool isNumber = border != text.npos && border + 1 < start && (text[border] == ' ' || text[border] == '_');
        if (!isNumber || text.size() - border > LongestEnding) break;
        start = border;
    }
    return text.substr(start);
}
}  // namespace

void SetShortenedText(Text& label, const std::string& words) {
    std::string text(Unicode::Left(words, LongestLine));
    std::ranges::replace(text, '\n', ' ');
    label.SetText(text);
    const float room = label.Rectangle().Width() / (label.Style().shrink ? LeastShare : 1);
    const std::string_view numbers = NumbersAtEnd(text);
    int length = Unicode::Length(text) - static_cast<int>(numbers.size());
    while (--length > 0 && label.PreferredSize().x > room) label.SetText(Join(Unicode::Left(text, length), "…", numbers));
}
