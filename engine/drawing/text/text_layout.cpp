/*
 * Turns text into placed glyphs and finds places in it for a caret. Set reads the glyphs, shrinks
 * the font if asked, breaks the lines and then places them, and this order matters: widths stay in
 * font sizes until a line is placed, so the font size can change without measuring again. Placing
 * turns the advances into units of the box, which the caret and the search for a byte rely on.
 */
#include "engine/drawing/text/text_layout.h"

#include <unicode/ubidi.h>
#include <unicode/uchar.h>

#include <charconv>

#include "engine/drawing/text/typeface.h"

ENUM(ETextAlign, Left, Center, Right, Justified)
ENUM(EVerticalAlign, Top, Middle, Bottom)

namespace {
constexpr float CapitalHeight = 0.705f, ItalicSlant = 0.18f;
constexpr float SmallestShare = 0.5f, ShrinkStep = 0.96f;
constexpr float Slack = 0.001f;  // font sizes: a text must fit into a box of its own measured width
constexpr int BoldWeight = 900;

using EKind = LetterShape::EKind;

bool TakesNoRoomAtTheEnd(const Glyph& glyph) {
    return glyph.shape->kind == EKind::Blank || glyph.shape->kind == EKind::LineBreak;
}

bool MayBreakBetween(const Glyph& left, const Glyph& right) {
    return left.shape->kind == EKind::Blank || left.shape->kind == EKind::Dash || right.shape->kind == EKind::Ideograph;
}

// In a box from 0 to 10, a height of 4 gives 10, 7 or 4. A text that is too high sticks out evenly
// when in the middle.
float TopOf(EVerticalAlign align, const Rect& box, float height) {
    switch (align) {
        case EVerticalAlign::Top: return box.max.y;
        case EVerticalAlign::Middle: return box.Center().y + height / 2;
        default: return box.min.y + height;
    }
}

// One UTF-16 unit that runs the same way.
char16_t StandInFor(const LetterShape& shape) {
    // A character beyond 16 bits would take two units and shift the index of every glyph after it.
    if (shape.first <= 0xffff) return static_cast<char16_t>(shape.first);
    return shape.isRightToLeft ? u'\u05d0' : u'*';
}

// The tags that are open. What is no known tag stays text.
struct Markup {
    // Plain flags, so one closing tag ends the style however often it was opened.
    bool isBold = false, isItalic = false;
    std::vector<Color> colors;

    bool ReadTag(std::string_view text, size_t& at) {
        // No more is looked at than the longest tag needs. Without a closing bracket, find gives
        // npos, npos + 1 is 0, and the empty tag is refused.
        const std::string_view rest = text.substr(at, sizeof("<color=#rrggbbaa>")), tag = rest.substr(0, rest.find('>') + 1);
        if (tag == "<b>" || tag == "</b>") {
            isBold = tag == "<b>";
        } else if (tag == "<i>" || tag == "</i>") {
            isItalic = tag == "<i>";
        } else if (tag == "</color>") {
            // A closing tag with nothing open is swallowed all the same.
            if (!colors.empty()) colors.pop_back();
        } else if (!ReadColor(tag)) {
            return false;
        }
        at += tag.size();
        return true;
    }

    bool ReadColor(std::string_view tag) {
        constexpr std::string_view Opening = "<color=#";
        if (!tag.starts_with(Opening)) return false;
        const std::string_view digits = tag.substr(Opening.size(), tag.size() - Opening.size() - 1);
        uint32_t rgba = 0;
        // Parsing stops at the first character that is no hex digit, so the end is reached only if
        // all of them are. The check of the length then refuses an empty number or one of nine
        // digits.
        if (std::from_chars(digits.begin(), digits.end(), rgba, 16).ptr != digits.end()) return false;
        if (digits.size() != 6 && digits.size() != 8) return false;
        // ff8000 becomes ff8000ff, fully opaque.
        if (digits.size() == 6) rgba = rgba << 8 | 255;
        colors.push_back(Color(rgba >> 24, rgba >> 16 & 255, rgba >> 8 & 255, rgba & 255) * (1.f / 255));
        return true;
    }
};
}  // namespace

void TextLayout::Set(std::string_view text, const TextStyle& style, Rect box) {
    m_TextBytes = text.size();
    m_FontSize = std::max(style.fontSize, 0.f);
    ReadGlyphs(text, style);

    // A box without width neither wraps nor shrinks; its lines are only aligned to it.
    const bool hasRoom = box.Width() > 0 && m_FontSize > 0;
    if (hasRoom && style.shrink) Shrink(style, box.Size());
    // A box of 300 at font size 20 has room for 15 font sizes. With infinite room only line breaks
    // end a line.
    BreakLines(hasRoom && style.wrap ? box.Width() / m_FontSize : INFINITY);

    m_LineHeight = m_FontSize * style.lineSpacing;
    const float height = m_LineHeight * m_Lines.size();
    // An empty text still has one line, for the caret, but no size.
    m_Size = m_Glyphs.empty() ? Vector2() : Vector2(WidestLine() * m_FontSize, height);

    // Puts the capitals in the middle of the line. With font size 100 and a line height of 120,
    // the first baseline is (120 + 70.5) / 2 = 95.25 below the top, which leaves 24.75 above and
    // below the capitals.
    float baseline = TopOf(style.verticalAlign, box, height) - (m_LineHeight + CapitalHeight * m_FontSize) / 2;
    for (Line& line : m_Lines) {
        line.baseline = baseline;
        PlaceLine(line, style.align, box);
        baseline -= m_LineHeight;
    }
}

// Until a line is placed, its glyphs' advances are font sizes.
void TextLayout::ReadGlyphs(std::string_view text, const TextStyle& style) {
    m_Glyphs.clear();
    Markup markup;
    Typeface* typeface = &Typeface::OfWeight(style.weight);
    for (size_t at = 0; at < text.size();) {
        // A tag makes no glyph, so its bytes lie in the gap between the ranges of its neighbours.
        if (style.markup && text[at] == '<' && markup.ReadTag(text, at)) {
            typeface = &Typeface::OfWeight(markup.isBold ? BoldWeight : style.weight);
            continue;
        }
        const size_t begin = at;
        LetterShape& shape = typeface->Next(text, at);
        // Kerning goes to the left glyph, whose advance then leads to where the next one begins.
        if (!m_Glyphs.empty()) m_Glyphs.back().advance += Typeface::Kerning(*m_Glyphs.back().shape, shape);

        Glyph& glyph = m_Glyphs.emplace_back();
        glyph.shape = &shape;
        glyph.begin = begin;
        glyph.end = at;
        glyph.advance = shape.advance;
        glyph.isVisible = shape.box.Width() > 0 && shape.box.Height() > 0;
        glyph.isItalic = style.italic || markup.isItalic;
        glyph.hasOwnColor = !markup.colors.empty();
        if (glyph.hasOwnColor) glyph.color = markup.colors.back();
    }
}

void TextLayout::Shrink(const TextStyle& style, Vector2 room) {
    const float smallest = m_FontSize * SmallestShare;
    if (!style.wrap) {
        BreakLines(INFINITY);
        if (WidestLine() > 0) m_FontSize = Clamp(room.x / WidestLine(), smallest, m_FontSize);
        return;
    }
    // Each size can break the lines differently, so sizes are tried in turn: 40, 38.4, 36.9. The
    // smallest is taken untried, even if the text doesn't fit; Set breaks the lines for it
    // afterwards.
    for (; m_FontSize > smallest; m_FontSize = std::max(m_FontSize * ShrinkStep, smallest)) {
        // A size at which a word had to be cut is refused.
        if (!BreakLines(room.x / m_FontSize)) continue;
        // Without a height any number of lines fits. Otherwise both sides are font sizes: 3 lines
        // at 1.2 need 3.6, and a height of 100 at size 25 offers 4.
        if (room.y <= 0 || m_Lines.size() * style.lineSpacing <= room.y / m_FontSize + Slack) return;
    }
}

// Fills each line as far as it goes and returns false if a word had to be cut. It leaves at least
// one line, on which WidestLine and the caret depend.
bool TextLayout::BreakLines(float room) {
    m_Lines.clear();
    bool areWordsWhole = true;
    // The last chance is the index of a glyph that could begin the next line. It counts only while
    // it lies after first, so it needs no reset with a new line.
    uint32_t first = 0, lastChance = 0;
    float width = 0;
    for (uint32_t index = 0; index < m_Glyphs.size();) {
        const Glyph& glyph = m_Glyphs[index];
        const bool hasInk = !TakesNoRoomAtTheEnd(glyph);
        if (hasInk && index > first && MayBreakBetween(m_Glyphs[index - 1], glyph)) lastChance = index;

        // Blanks never fill a line but hang over its end. The first glyph is taken however wide it
        // is, or the loop would not move on.
        const bool isFull = hasInk && index > first && width + glyph.advance > room + Slack;
        if (!isFull) {
            width += glyph.advance;
            ++index;
            if (glyph.shape->kind != EKind::LineBreak) continue;
        } else if (lastChance > first) {
            // Goes back to the start of the unfinished word, whose glyphs are then measured again
            // on the next line.
            index = lastChance;
        } else {
            areWordsWhole = false;
        }
        AddLine(first, index, isFull);
        first = index;
        width = 0;
    }
    // Also when nothing is left: a text that ends in a line break gets an empty last line.
    AddLine(first, m_Glyphs.size(), false);
    return areWordsWhole;
}

void TextLayout::AddLine(uint32_t first, uint32_t end, bool isWrapped) {
    // The line keeps its trailing blanks for the caret, but its width and alignment end with the
    // ink.
    Line line{.first = first, .end = end, .inkEnd = end, .isWrapped = isWrapped};
    while (line.inkEnd > first && TakesNoRoomAtTheEnd(m_Glyphs[line.inkEnd - 1])) --line.inkEnd;
    for (uint32_t index = first; index < line.inkEnd; ++index) {
        line.width += m_Glyphs[index].advance;
        line.hasRightToLeft |= m_Glyphs[index].shape->isRightToLeft;
    }
    m_Lines.push_back(line);
}

float TextLayout::WidestLine() const { return std::ranges::max(m_Lines, {}, &Line::width).width; }

void TextLayout::PlaceLine(Line& line, ETextAlign align, Rect box) {
    // Negative where the line is wider than the box; centred, it then sticks out on both sides.
    const float spare = box.Width() - line.width * m_FontSize;
    line.left = box.min.x;
    if (align == ETextAlign::Center) line.left += spare / 2;
    if (align == ETextAlign::Right) line.left += spare;

    const auto isBlank = [](const Glyph& glyph) { return glyph.shape->kind == EKind::Blank; };
    float stretch = 0;
    if (align == ETextAlign::Justified && line.isWrapped) {
        // A spare of 30 over three blanks widens each by 10. A line without blanks stays as it is,
        // as do the last line and those ended by a line break.
        stretch = DivideOrZero(spare, std::count_if(m_Glyphs.begin() + line.first, m_Glyphs.begin() + line.inkEnd, isBlank));
    }

    const std::vector<int32_t> order = line.hasRightToLeft ? ShownOrder(line) : std::vector<int32_t>();
    float x = line.left;
    for (uint32_t place = 0; place < line.end - line.first; ++place) {
        // The order covers the glyphs up to the end of the ink; trailing blanks follow in reading
        // order. If the order could not be found it is empty, and the whole line does so.
        Glyph& glyph = m_Glyphs[line.first + (place < order.size() ? order[place] : place)];
        // From font sizes to units of the box, so a line may be placed only once after the glyphs
        // are read.
        glyph.advance = glyph.advance * m_FontSize + (isBlank(glyph) ? stretch : 0);
        PlaceGlyph(glyph, x, line.baseline);
        x += glyph.advance;
    }
}

// From left to right, counted from the line's first glyph. Turns the brackets that are read from the right.
std::vector<int32_t> TextLayout::ShownOrder(const Line& line) {
    std::u16string standIns;  // one for each glyph
    for (uint32_t index = line.first; index < line.inkEnd; ++index) {
        standIns += StandInFor(*m_Glyphs[index].shape);
    }
    std::vector<int32_t> order(standIns.size());
    UErrorCode error = U_ZERO_ERROR;
    const icu::LocalUBiDiPointer bidi(ubidi_open());
    // The line's main direction is that of its first character with a clear one, or left to right
    // if there is none.
    ubidi_setPara(bidi.getAlias(), standIns.data(), standIns.size(), UBIDI_DEFAULT_LTR, nullptr, &error);
    // At each place from the left, the map names the glyph shown there.
    ubidi_getVisualMap(bidi.getAlias(), order.data(), &error);
    if (U_FAILURE(error)) return {};

    for (const int32_t index : order) {
        Glyph& glyph = m_Glyphs[line.first + index];
        // Odd levels run from right to left.
        glyph.isRightToLeft = ubidi_getLevelAt(bidi.getAlias(), index) % 2;
        if (!glyph.isRightToLeft || !u_isMirrored(glyph.shape->first)) continue;
        glyph.shape = &Typeface::OfWeight(glyph.shape->weight).Letter(u_charMirror(glyph.shape->first));
    }
    return order;
}

void TextLayout::PlaceGlyph(Glyph& glyph, float x, float baseline) const {
    const Vector2 low = glyph.shape->box.min * m_FontSize, high = glyph.shape->box.max * m_FontSize;
    const float slant = glyph.isItalic ? ItalicSlant : 0, middle = CapitalHeight * m_FontSize / 2;
    // Leans around half the height of the capitals, so that italics stay centred: at font size
    // 100, their top moves 6.3 to the right and the baseline 6.3 to the left.
    const float lowX = x + (low.y - middle) * slant, highX = x + (high.y - middle) * slant;
    glyph.x = x;
    glyph.baseline = baseline;
    glyph.corners = {{{lowX + low.x, baseline + low.y},
                      {highX + low.x, baseline + high.y},
                      {highX + high.x, baseline + high.y},
                      {lowX + high.x, baseline + low.y}}};
}

Rect TextLayout::Bounds() const {
    // Begins inside out, so the first corner sets all sides; without a visible glyph it stays so
    // and an empty box is returned.
    Rect bounds{{INFINITY, INFINITY}, {-INFINITY, -INFINITY}};
    for (const Glyph& glyph : m_Glyphs) {
        if (!glyph.isVisible) continue;
        for (const Vector2 corner : glyph.corners) {
            bounds.min = {std::min(bounds.min.x, corner.x), std::min(bounds.min.y, corner.y)};
            bounds.max = {std::max(bounds.max.x, corner.x), std::max(bounds.max.y, corner.y)};
        }
    }
    return bounds.min.x <= bounds.max.x ? bounds : Rect();
}

Rect TextLayout::CaretAt(size_t byte) const {
    if (m_Lines.empty()) return {};
    // The first glyph that ends after the byte, so a byte within a tag leads to the glyph behind
    // it. At the end of the text the index is one past the last glyph.
    const size_t index = std::ranges::upper_bound(m_Glyphs, byte, {}, &Glyph::end) - m_Glyphs.begin();
    // The first line begins at glyph 0, so there is always a line before the one found.
    const Line& line = *std::prev(std::ranges::upper_bound(m_Lines, index, {}, &Line::first));

    float x = line.left;
    if (line.first < line.end) {
        const Glyph& glyph = m_Glyphs[std::min<size_t>(index, line.end - 1)];
        const float share = InverseLerp(glyph.begin, glyph.end, std::min(byte, m_TextBytes));  // inside a joined word
        // Byte 6 of a glyph with bytes 4 to 12 stands a quarter of the way in, counted from the
        // right edge if it is read from there.
        x = glyph.x + glyph.advance * (glyph.isRightToLeft ? 1 - share : share);
    }
    return Rect::Around({x, line.baseline + CapitalHeight * m_FontSize / 2}, {0, m_LineHeight});
}

size_t TextLayout::ByteAt(Vector2 point) const {
    if (m_Lines.empty()) return 0;
    const float middle = point.y - CapitalHeight * m_FontSize / 2;
    const Line& line =
        *std::ranges::min_element(m_Lines, {}, [middle](const Line& one) { return std::abs(one.baseline - middle); });

    const auto distance = [&](size_t byte) { return std::abs(CaretAt(byte).min.x - point.x); };
    // Only the last line offers the end of the text. On the others, the byte after the last glyph
    // would put the caret on the next line.
    size_t nearest = &line == &m_Lines.back() ? m_TextBytes : m_Glyphs[line.first].begin;
    for (uint32_t index = line.first; index < line.end; ++index) {
        // Only the beginnings of glyphs are tried, so a point within a joined word leads to one of
        // its ends.
        if (distance(m_Glyphs[index].begin) < distance(nearest)) nearest = m_Glyphs[index].begin;
    }
    return nearest;
}
