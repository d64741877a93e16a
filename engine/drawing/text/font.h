#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/math.h"

class Font;
struct LetterPictures;
struct _TTF_Font;

// What is drawn as one: a letter with its marks, or a word of a script whose letters join. Lengths are font sizes.
struct LetterShape {
    enum class EKind : uint8_t {
        Letter,
        Blank,      // a line may break after it, and it takes no room at a line's end
        Dash,       // a line may break after it
        Ideograph,  // a line may break before it
        LineBreak,
    };

    std::string text;
    char32_t first = 0;
    int weight = 0;
    Font* font = nullptr;  // none where there is nothing to draw
    EKind kind = EKind::Letter;
    bool isRightToLeft = false;
    const char* joinedScript = nullptr;  // its four letters: "Arab"
    float advance = 0;
    Rect box;  // from the pen on the baseline

    int kerningIndex = -1;       // among the single letters of the game's own font
    std::vector<float> kerning;  // by the index of the next; NaN: not measured yet
    LetterPictures* pictures = nullptr;
};

// A shape as the font draws it: how much of each pixel it covers, rows from the top.
struct DrawnShape {
    std::vector<uint8_t> pixels;
    int width = 0, height = 0;
    Vector2 pen;  // in pixels from the upper left corner, y down
};

// One font file, through SDL_ttf.
class Font {
public:
    static std::unique_ptr<Font> Open(const std::string& path);  // none where it can't be read
    ~Font();

    bool Has(char32_t character) const;
    void Measure(LetterShape& shape);
    float Kerning(const LetterShape& left, const LetterShape& right);
    DrawnShape Draw(const LetterShape& shape, int pixelSize);

private:
    using Handle = std::unique_ptr<_TTF_Font, void (*)(_TTF_Font*)>;

    struct File;

    explicit Font(const std::string& path);
    Handle OpenAt(int pixelSize) const;

    std::unique_ptr<File> m_File;
    Handle m_Measuring, m_Drawing;
    int m_DrawingSize = 0;
};
