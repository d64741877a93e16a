#include "game/library/shortened_text.h"

#include "engine/data/unicode.h"
#include "engine/interface/rect_transform.h"
#include "engine/interface/text.h"

namespace {
constexpr float LeastShare = 0.7f;  // of the font's size, on a label that shrinks
constexpr int LongestLine = 160;    // letters; no label holds more

// The copies of a song differ in this alone: " 02", "_1".
std::string_view NumberAtEnd(std::string_view text) {
    const size_t border = text.find_last_not_of("0123456789");
    const bool isNumber = border != text.npos && (text[border] == ' ' || text[border] == '_');
    const size_t length = isNumber ? text.size() - border : 0;
    return length > 1 && length <= 4 ? text.substr(border) : "";
}
}  // namespace

void SetShortenedText(Text& label, const std::string& words) {
    std::string text(Unicode::Left(words, LongestLine));
    std::ranges::replace(text, '\n', ' ');
    label.SetText(text);
    const float room = label.Rectangle().Width() / (label.Style().shrink ? LeastShare : 1);
    const std::string_view number = NumberAtEnd(text);
    int length = Unicode::Length(text) - static_cast<int>(number.size());
    while (--length > 0 && label.PreferredSize().x > room) label.SetText(Join(Unicode::Left(text, length), "…", number));
}
