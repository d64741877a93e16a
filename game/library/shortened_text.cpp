#include "game/library/shortened_text.h"

#include "engine/data/unicode.h"
#include "engine/interface/rect_transform.h"
#include "engine/interface/text.h"

namespace {
constexpr float LeastShare = 0.7f;  // of the font's size, on a label that shrinks
constexpr int LongestLine = 160;    // letters; no label holds more
}  // namespace

void SetShortenedText(Text& label, const std::string& words) {
    std::string text(Unicode::Left(words, LongestLine));
    std::ranges::replace(text, '\n', ' ');
    label.SetText(text);
    const float room = label.Rectangle().Width() / (label.Style().shrink ? LeastShare : 1);
    for (int length = Unicode::Length(text) - 1; length > 0 && label.PreferredSize().x > room; --length) {
        label.SetText(Join(Unicode::Left(text, length), "…"));
    }
}
