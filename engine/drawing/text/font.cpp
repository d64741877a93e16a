/*
 * Measures letter shapes and draws them as coverage pixels, from one font file that stays mapped
 * into memory. One handle is fixed at a large size and gives lengths, which are divided into font
 * sizes; the other is opened at the first drawing and resized whenever another pixel size is asked
 * for. Both read straight from the mapping, so it must outlive them. Script and direction are
 * state of a handle and are set anew before a shape is measured or drawn.
 */
#include "engine/drawing/text/font.h"

#include <SDL_ttf.h>

#include <boost/interprocess/file_mapping.hpp>
#include <boost/interprocess/mapped_region.hpp>

#include "engine/data/unicode.h"

namespace {
constexpr int MeasuringSize = 1000;  // SDL_ttf answers in whole pixels

void SetScript(TTF_Font* font, const LetterShape& shape) {
    TTF_SetFontScriptName(font, shape.joinedScript ? shape.joinedScript : "Latn");
    TTF_SetFontDirection(font, shape.isRightToLeft ? TTF_DIRECTION_RTL : TTF_DIRECTION_LTR);
}

int WidthOf(TTF_Font* font, const std::string& text) {
    int width = 0;
    TTF_SizeUTF8(font, text.c_str(), &width, nullptr);
    return width;
}

// SDL_ttf counts ink that hangs over either end into a width, and shifts the picture by it. Between blanks none does.
std::string BetweenBlanks(const std::string& text) { return "  " + text + "  "; }
// If the text between its blanks is 1840 wide and the four blanks alone are 1000, the advance is
// 840.
int AdvanceOf(TTF_Font* font, const std::string& text) {
    return WidthOf(font, BetweenBlanks(text)) - WidthOf(font, BetweenBlanks(""));
}

struct Metrics {
    int left = 0, right = 0, bottom = 0, top = 0, advance = 0;

    Metrics(TTF_Font* font, char32_t character) { TTF_GlyphMetrics32(font, character, &left, &right, &bottom, &top, &advance); }
};

// False for a letter with combining marks, whose text is longer than its first character, and for
// a joined word.
bool IsOneCharacter(const LetterShape& shape) { return !shape.joinedScript && shape.text == Unicode::Encode(shape.first); }
}  // namespace

// From a file the library would read each letter anew, with a call to the system.
struct Font::File : boost::interprocess::mapped_region {
    explicit File(const std::string& path)
        : mapped_region(boost::interprocess::file_mapping(path.c_str(), boost::interprocess::read_only),
                        boost::interprocess::read_only) {}
};

// The measuring handle is opened from the mapping, so m_File must stay declared before the
// handles: it is then made first and destroyed last.
Font::Font(const std::string& path)
    : m_File(std::make_unique<File>(path)), m_Measuring(OpenAt(MeasuringSize)), m_Drawing(nullptr, TTF_CloseFont) {}

Font::~Font() = default;

std::unique_ptr<Font> Font::Open(const std::string& path) {
    try {
        std::unique_ptr<Font> font(new Font(path));
        // A file that can be mapped but is no font ends here with an empty handle; one that can't
        // be mapped throws.
        if (font->m_Measuring) return font;
    } catch (const boost::interprocess::interprocess_exception&) {
    }
    return nullptr;
}

Font::Handle Font::OpenAt(int pixelSize) const {
    if (!TTF_WasInit()) TTF_Init();
    // The bytes are not copied. The true below hands this reader to the library, which closes it
    // even when opening fails.
    SDL_RWops* bytes = SDL_RWFromConstMem(m_File->get_address(), static_cast<int>(m_File->get_size()));
    Handle font(TTF_OpenFontRW(bytes, true, pixelSize), TTF_CloseFont);
    if (font) TTF_SetFontHinting(font.get(), TTF_HINTING_NONE);  // every size must show the same shape
    return font;
}

bool Font::Has(char32_t character) const { return TTF_GlyphIsProvided32(m_Measuring.get(), character); }

void Font::Measure(LetterShape& shape) {
    TTF_Font* font = m_Measuring.get();
    SetScript(font, shape);
    if (IsOneCharacter(shape)) {
        const Metrics metrics(font, shape.first);
        shape.advance = metrics.advance;
        shape.box = {Vector2(metrics.left, metrics.bottom), Vector2(metrics.right, metrics.top)};
    } else {
        shape.advance = AdvanceOf(font, shape.text);
        // The ink of a mark or a joined word isn't known here, so the box takes the font's full
        // height; the descent is negative, below the baseline.
        shape.box = {Vector2(0, TTF_FontDescent(font)), Vector2(shape.advance, TTF_FontAscent(font))};
    }
    shape.advance /= MeasuringSize;
    shape.box = {shape.box.min / MeasuringSize, shape.box.max / MeasuringSize};
}

// The library's own kerning call knows only the old table, which this font doesn't have.
float Font::Kerning(const LetterShape& left, const LetterShape& right) {
    TTF_Font* font = m_Measuring.get();
    SetScript(font, left);
    const auto width = [font](const std::string& text) { return WidthOf(font, "|" + text + "|"); };
    // The bars cancel out. With bars of 200, letters of 660 and a pair drawn 70 closer: 1650 -
    // 1060 - 1060 + 400 = -70, or -0.07 font sizes.
    const int kerning = width(left.text + right.text) - width(left.text) - width(right.text) + width("");
    return static_cast<float>(kerning) / MeasuringSize;
}

DrawnShape Font::Draw(const LetterShape& shape, int pixelSize) {
    if (!m_Drawing) m_Drawing = OpenAt(pixelSize);
    TTF_Font* font = m_Drawing.get();
    if (!font) return {};
    if (std::exchange(m_DrawingSize, pixelSize) != pixelSize) TTF_SetFontSize(font, pixelSize);
    SetScript(font, shape);

    const bool isAlone = IsOneCharacter(shape);
    const std::string text = isAlone ? shape.text : BetweenBlanks(shape.text);
    const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
        TTF_RenderUTF8_Blended(font, text.c_str(), {255, 255, 255, 255}), SDL_FreeSurface);
    if (!surface) return {};

    const Metrics metrics(font, shape.first);
    // A lone letter that reaches 3 pixels left of the pen has its picture shifted by 3, so the pen
    // is at 3. Otherwise the pen stands after the two leading blanks, half of the four.
    const int penX = isAlone ? std::max(0, -metrics.left) : WidthOf(font, BetweenBlanks("")) / 2;
    DrawnShape drawn{{}, surface->w, surface->h, Vector2(penX, std::max(TTF_FontAscent(font), metrics.top))};
    drawn.pixels.reserve(surface->w * surface->h);
    for (int y = 0; y < surface->h; ++y) {
        // Rows may be padded, so each is found by the pitch. The text is drawn in white, and the
        // top byte of a pixel is its coverage.
        const auto* row = reinterpret_cast<const uint32_t*>(static_cast<const char*>(surface->pixels) + y * surface->pitch);
        for (int x = 0; x < surface->w; ++x) drawn.pixels.push_back(row[x] >> 24);
    }
    return drawn;
}
