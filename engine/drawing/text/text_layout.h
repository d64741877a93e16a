#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "engine/data/math.h"

struct LetterShape;

enum class ETextAlign { Left, Center, Right, Justified };
// Top: the first line begins at the box's top. Middle: the middle of the capitals lies on the box's middle.
enum class EVerticalAlign { Top, Middle, Bottom };

struct TextStyle {
    float fontSize = 36;  // in the units of the box; capitals are 0.705 of it
    int weight = 800;     // 700, 800 or 900
    ETextAlign align = ETextAlign::Center;
    EVerticalAlign verticalAlign = EVerticalAlign::Middle;
    float lineSpacing = 1.25f;  // from baseline to baseline, × the font size
    bool italic = false;
    bool wrap = false;    // at the box's width: between words, and inside one that is too long
    bool shrink = false;  // smaller, down to half, until it fits the box's width; a wrapped text also its height
    bool markup = false;  // <b>, <i> and <color=#rrggbb>; never for what a player wrote

    bool operator==(const TextStyle&) const = default;
};

// One character as it is drawn. In scripts whose letters join it is a whole word.
struct Glyph {
    std::array<Vector2, 4> corners;  // lower left, upper left, upper right, lower right
    float baseline = 0;
    bool isVisible = false;  // not a blank or a line break
    bool hasOwnColor = false, isItalic = false, isRightToLeft = false;
    Color color;                  // from markup
    uint32_t begin = 0, end = 0;  // its bytes in the text
    float x = 0, advance = 0;     // the room that it takes on its line
    LetterShape* shape = nullptr;
};

// Where the letters of a text stand in a box, y up. Needs no display. Bytes that are no UTF-8 show as U+FFFD.
class TextLayout {
public:
    // A box without a width neither wraps nor shrinks: the text is aligned on that point.
    void Set(std::string_view text, const TextStyle& style, Rect box);

    Vector2 Size() const { return m_Size; }  // the widest line, and all lines' height; 0 for an empty text
    int LineCount() const { return static_cast<int>(m_Lines.size()); }
    float FontSize() const { return m_FontSize; }  // after shrinking
    Rect Bounds() const;                           // around the corners of the visible glyphs, as they are now

    // In the text's order. Corners and visibility may be changed, and stay so until the next Set.
    std::span<Glyph> Glyphs() { return m_Glyphs; }
    std::span<const Glyph> Glyphs() const { return m_Glyphs; }

    Rect CaretAt(size_t byte) const;     // before that byte of the text: no width, one line high
    size_t ByteAt(Vector2 point) const;  // the nearest place for a caret

private:
    struct Line {
        uint32_t first = 0, end = 0;  // glyphs, with the blanks and the break that end it
        uint32_t inkEnd = 0;          // without those
        float width = 0;              // up to there, in font sizes
        bool isWrapped = false, hasRightToLeft = false;
        float left = 0, baseline = 0;
    };

    void ReadGlyphs(std::string_view text, const TextStyle& style);
    bool BreakLines(float room);  // false where it had to break inside a word
    void AddLine(uint32_t first, uint32_t end, bool isWrapped);
    void Shrink(const TextStyle& style, Vector2 room);
    float WidestLine() const;
    void PlaceLine(Line& line, ETextAlign align, Rect box);
    std::vector<int32_t> ShownOrder(const Line& line);
    void PlaceGlyph(Glyph& glyph, float x, float baseline) const;

    std::vector<Glyph> m_Glyphs;
    std::vector<Line> m_Lines;
    Vector2 m_Size;
    float m_FontSize = 0, m_LineHeight = 0;
    size_t m_TextBytes = 0;
};
