#pragma once

#include <map>
#include <string_view>

#include "engine/drawing/text/font.h"

// The game's font in one weight, with the system's fonts behind it for what it lacks. Each shape is measured once a run.
class Typeface {
public:
    static Typeface& OfWeight(int weight);  // the nearest that there is

    explicit Typeface(int weight);

    // The shape that begins at this byte; moves `at` behind it.
    LetterShape& Next(std::string_view text, size_t& at) {
        const auto byte = static_cast<unsigned char>(text[at]);
        const bool isPlain = byte < 128 && (at + 1 == text.size() || static_cast<unsigned char>(text[at + 1]) < 128);
        if (!isPlain || !m_Ascii[byte]) return NextCluster(text, at);
        ++at;
        return *m_Ascii[byte];
    }
    LetterShape& Letter(char32_t character);

    static float Kerning(LetterShape& left, const LetterShape& right) {
        if (left.font != right.font || left.kerningIndex < 0 || right.kerningIndex < 0) return 0;
        const size_t index = right.kerningIndex;
        if (index >= left.kerning.size()) left.kerning.resize(index + 1, NAN);
        if (std::isnan(left.kerning[index])) left.kerning[index] = left.font->Kerning(left, right);
        return left.kerning[index];
    }

private:
    LetterShape& NextCluster(std::string_view text, size_t& at);
    LetterShape& Find(std::string_view text, char32_t first);
    Font* FontFor(std::string_view text, char32_t first);

    int m_Weight, m_KernedCount = 0;
    std::unique_ptr<Font> m_Font;
    std::map<std::string, LetterShape, std::less<>> m_Shapes;
    std::array<LetterShape*, 128> m_Ascii{};
};
