/*
 * Finds the shape for each piece of a text, a letter with its marks or a whole joined word, and
 * picks the font that can show it. Text goes from Next to NextCluster, which decides where a piece
 * ends, then to Find, which looks in m_Shapes and on a miss asks FontFor and has the font measure
 * the shape. Plain ASCII skips most of this through the pointers that Letter leaves in m_Ascii.
 * The opened system fonts and the typefaces are shared by the whole run.
 */
#include "engine/drawing/text/typeface.h"

#include <unicode/uchar.h>
#include <unicode/uscript.h>

#include <filesystem>

#include "engine/data/content.h"
#include "engine/data/unicode.h"

namespace {
constexpr int Weights[] = {700, 800, 900};
constexpr char32_t Replacement = 0xfffd;
constexpr int MostInCluster = 4, MostInWord = 24;  // characters; a hostile name must still fit into the atlas

// Behind the font that is named after a script: symbols and most alphabets, then Chinese, Japanese and Korean.
constexpr const char* WideFonts[] = {"DejaVuSans-Bold.ttf", "wqy-microhei.ttc", "NotoSansCJK-Regular.ttc", "NotoSans-Bold.ttf"};
constexpr const char* SystemFolders[] = {"/usr/share/fonts", "/usr/local/share/fonts", "/system/fonts"};

constexpr UScriptCode UnjoinedScripts[] = {USCRIPT_COMMON,   USCRIPT_INHERITED, USCRIPT_UNKNOWN,  USCRIPT_LATIN, USCRIPT_GREEK,
                                           USCRIPT_CYRILLIC, USCRIPT_ARMENIAN,  USCRIPT_GEORGIAN, USCRIPT_HAN,   USCRIPT_HIRAGANA,
                                           USCRIPT_KATAKANA, USCRIPT_HANGUL,    USCRIPT_BOPOMOFO};

// Searched and opened only when a text needs them.
class SystemFonts {
public:
    // The entry goes in before the file is looked for, so a font that is missing or can't be
    // opened stays as null and isn't tried again. A file in the content's fonts folder takes the
    // place of the system's of the same name.
    Font* Named(const std::string& file) {
        const auto [entry, isNew] = m_Opened.try_emplace(file);
        if (!isNew) return entry->second.get();
        if (m_Paths.empty()) ListFiles();
        if (const auto path = Content::Locate("fonts/" + file)) m_Paths[file] = *path;
        if (m_Paths.contains(file)) entry->second = Font::Open(m_Paths[file]);
        return entry->second.get();
    }

    bool hasWarned = false;

private:
    void ListFiles() {
        namespace fs = std::filesystem;
        for (const char* folder : SystemFolders) {
            std::error_code error;
            fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error);
            // emplace keeps the first path of a name, so earlier folders win. A folder that
            // doesn't exist sets the error and is passed over.
            for (; !error && entry != end(entry); entry.increment(error))
                m_Paths.emplace(entry->path().filename(), entry->path());
        }
    }

    std::map<std::string, std::string> m_Paths;
    std::map<std::string, std::unique_ptr<Font>> m_Opened;
};

PerRun<SystemFonts> systemFonts;
PerRun<std::array<std::unique_ptr<Typeface>, std::size(Weights)>> typefaces;

UScriptCode ScriptOf(char32_t character) {
    UErrorCode error = U_ZERO_ERROR;
    return uscript_getScript(character, &error);
}

bool Joins(char32_t character) { return u_isalpha(character) && !std::ranges::count(UnjoinedScripts, ScriptOf(character)); }
bool IsUnseen(char32_t character) {
    return u_charType(character) == U_CONTROL_CHAR || u_hasBinaryProperty(character, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

// The two joiners are no letters, yet they steer how their neighbours join, so they stay inside
// the word. uscript_hasScript also accepts letters that several scripts share.
bool ContinuesWord(char32_t character, UScriptCode script) {
    const bool isJoiner = character == 0x200c || character == 0x200d;
    return isJoiner || Unicode::IsMark(character) || (u_isalpha(character) && uscript_hasScript(character, script));
}

// A cut before it would show: before a vowel sign, or the second of two letters that are written as one.
bool ClingsTo(char32_t before, char32_t character) {
    constexpr int Virama = 9;
    const bool isSign = u_getIntPropertyValue(character, UCHAR_GRAPHEME_CLUSTER_BREAK) == U_GCB_SPACING_MARK;
    return isSign || Unicode::IsMark(character) || u_getCombiningClass(before) == Virama;
}

LetterShape::EKind KindOf(char32_t character) {
    switch (u_getIntPropertyValue(character, UCHAR_LINE_BREAK)) {
        case U_LB_LINE_FEED:
        case U_LB_MANDATORY_BREAK: return LetterShape::EKind::LineBreak;
        case U_LB_SPACE:
        case U_LB_ZWSPACE: return LetterShape::EKind::Blank;
        case U_LB_HYPHEN: return LetterShape::EKind::Dash;
        // This class holds tabs as well as dashes: a tab counts as a space and becomes a Blank, an
        // en dash becomes a Dash.
        case U_LB_BREAK_AFTER: return u_isspace(character) ? LetterShape::EKind::Blank : LetterShape::EKind::Dash;
        case U_LB_IDEOGRAPHIC: return LetterShape::EKind::Ideograph;
        default: return LetterShape::EKind::Letter;
    }
}
}  // namespace

Typeface& Typeface::OfWeight(int weight) {
    // Each bound that is reached adds one: 700 gives 0, 790 gives 1 and 900 gives 2.
    const size_t index = (weight >= 750) + (weight >= 850);
    auto& typeface = (*typefaces)[index];
    if (!typeface) typeface = std::make_unique<Typeface>(Weights[index]);
    return *typeface;
}

Typeface::Typeface(int weight) : m_Weight(weight) {
    const std::string file = Join("fonts/nunito_", weight, ".ttf");
    if (const auto path = Content::Locate(file)) m_Font = Font::Open(*path);
    // m_Font then stays null, and FontFor goes on to the system's fonts.
    if (!m_Font) Log::Fault(file, " can't be read: tools/make makes it");
}

LetterShape& Typeface::Letter(char32_t character) {
    LetterShape& shape = Find(Unicode::Encode(character), character);
    // std::map never moves its entries, so this pointer and the references handed out hold while
    // more shapes are added.
    if (character < m_Ascii.size()) m_Ascii[character] = &shape;
    return shape;
}

// `next` reads ahead and `at` follows only once a character is accepted, so `at` ends right behind
// the piece. What is neither letter nor digit stands alone.
LetterShape& Typeface::NextCluster(std::string_view text, size_t& at) {
    const size_t begin = at;
    const char32_t first = Unicode::Next(text, at);
    if (!u_isalnum(first)) return Letter(first);

    const bool joins = Joins(first);
    int count = 1;
    char32_t last = first;
    for (size_t next = at; next < text.size(); at = next, ++count) {
        const char32_t before = std::exchange(last, Unicode::Next(text, next));
        if (joins && !ContinuesWord(last, ScriptOf(first))) break;
        const bool clings = joins ? ClingsTo(before, last) : Unicode::IsMark(last) && !IsUnseen(last);
        // A letter that doesn't join takes only marks, up to 4 characters in all. A joined word
        // ends at 24, or runs on to 28 at most while the next character clings to the one before.
        if (count >= (joins ? MostInWord : 0) + (clings ? MostInCluster : 0)) break;
    }
    return count == 1 ? Letter(first) : Find(text.substr(begin, at - begin), first);
}

LetterShape& Typeface::Find(std::string_view text, char32_t first) {
    if (const auto known = m_Shapes.find(text); known != m_Shapes.end()) return known->second;

    LetterShape& shape = m_Shapes[std::string(text)];
    shape = {.text = std::string(text), .first = first, .weight = m_Weight, .kind = KindOf(first)};
    // A tab is a control character and leaves at the next line without a font, so it borrows the
    // advance of a blank here.
    if (first == '\t') shape.advance = Letter(' ').advance;
    if (IsUnseen(first) || Unicode::IsMark(first) || shape.kind == LetterShape::EKind::LineBreak) return shape;

    shape.font = FontFor(text, first);
    if (!shape.font) {  // one sign for all that can't be shown
        // An unknown letter becomes U+FFFD, or '?' where Letter found no font for that sign
        // either. The map's key stays the original text, so the next search finds this shape at
        // once.
        shape.first = first == Replacement ? '?' : Letter(Replacement).first;
        shape.text = Unicode::Encode(shape.first);
        shape.font = FontFor(shape.text, shape.first);
    }
    if (!shape.font) return shape;

    const UCharDirection direction = u_charDirection(shape.first);
    shape.isRightToLeft = direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
    if (Joins(shape.first)) shape.joinedScript = uscript_getShortName(ScriptOf(first));
    // Only a single character in the game's own font gets a number. Kerning uses it as a place in
    // the left shape's table, so counting in the order of first use keeps those tables short.
    if (shape.font == m_Font.get() && text == Unicode::Encode(first)) shape.kerningIndex = m_KernedCount++;
    shape.font->Measure(shape);
    return shape;
}

Font* Typeface::FontFor(std::string_view text, char32_t first) {
    // A shape has a single font, which must therefore hold the whole piece. Characters that show
    // nothing may be lacking.
    const auto hasAll = [text](const Font* font) {
        for (size_t at = 0; font && at < text.size();) {
            const char32_t character = Unicode::Next(text, at);
            if (!font->Has(character) && !IsUnseen(character)) return false;
        }
        return font != nullptr;
    };
    if (hasAll(m_Font.get())) return m_Font.get();

    // Arabic, for example, asks for NotoSansArabic-Bold.ttf, then NotoSansArabic-Regular.ttf,
    // before the wide fonts get their turn.
    const std::string ofScript = Join("NotoSans", uscript_getName(ScriptOf(first)));
    for (const char* ending : {"-Bold.ttf", "-Regular.ttf"}) {
        if (Font* font = systemFonts->Named(ofScript + ending); hasAll(font)) return font;
    }
    for (const char* file : WideFonts) {
        if (Font* font = systemFonts->Named(file); hasAll(font)) return font;
    }
    if (!std::exchange(systemFonts->hasWarned, true)) Log::Warning("a text has letters for which no font is installed");
    return nullptr;
}
