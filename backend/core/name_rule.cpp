/*
 * Judges names that players type and reduces them to the texts they are compared or stored by.
 * UTF-8 comes in, is decoded to ICU's UTF-16 strings, filtered letter by letter and encoded again.
 * The functions that make keys are static and need no setup. Allows also asks the word filter,
 * which is built from the content folders at its first use and is then shared by all calls on the
 * same object.
 */
#include "backend/core/name_rule.h"

#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include "backend/core/content_files.h"

namespace BackendParts {

namespace {
constexpr size_t LongestName = 40;
// Each sign here fits one UTF-16 unit, so both key functions can look a unit up directly. "*" is
// missing on purpose of the lookups: GroupKey turns it into "_", and PlayerKey drops it by a test
// of its own.
constexpr std::u16string_view DroppedFromKeys = u"!\"#¤%&/=?`@£$€{[]}()\\,.'¨^~+:|";

icu::UnicodeString Decoded(std::string_view text) { return icu::UnicodeString::fromUTF8(text); }

std::string Encoded(const icu::UnicodeString& text) {
    std::string bytes;
    return text.toUTF8String(bytes);
}

bool IsInvisible(UChar32 letter) { return u_hasBinaryProperty(letter, UCHAR_DEFAULT_IGNORABLE_CODE_POINT); }

// Vowels that Hebrew and Arabic writers set or leave out.
bool IsOptional(UChar32 letter) {
    constexpr int First = 10, Last = 36;  // of the classes of such marks
    // Other marks lie outside the range and stay: the acute accent U+0301 has class 230, and the
    // vowel signs of Hindi have class 0.
    return u_getCombiningClass(letter) >= First && u_getCombiningClass(letter) <= Last;
}

icu::UnicodeString Only(const icu::UnicodeString& text, const auto& counts) {
    icu::UnicodeString kept;
    // A letter beyond U+FFFF takes two units, and char32At gives the whole letter at either of
    // them. Steps of one unit would therefore keep such a letter twice.
    for (int32_t index = 0; index < text.length(); index = text.moveIndex32(index, 1)) {
        if (const UChar32 letter = text.char32At(index); counts(letter)) kept += letter;
    }
    return kept;
}
}  // namespace

bool NameRule::Allows(std::string_view name) const {
    if (Length(name) > LongestName) return false;
    const icu::UnicodeString text = Decoded(name);
    bool isVisible = false;
    for (int32_t index = 0; index < text.length(); index = text.moveIndex32(index, 1)) {
        const UChar32 letter = text.char32At(index);
        if (u_charType(letter) == U_CONTROL_CHAR) return false;
        // Both tests are needed: the Hangul filler U+3164 counts as a letter, so u_isgraph accepts
        // it, yet it shows nothing. An empty name leaves isVisible false and is refused.
        isVisible |= u_isgraph(letter) && !IsInvisible(letter);
    }
    // The filter comes last, so a name that fails the simple tests doesn't cause the word lists to
    // be read.
    return isVisible && !Filter().Refuses(name);
}

std::string NameRule::GroupKey(std::string_view name) {
    const icu::UnicodeString text = Decoded(name);
    icu::UnicodeString kept;
    for (int32_t index = 0; index < text.length(); ++index) {
        const char16_t unit = text[index] == u'*' ? u'_' : text[index];
        // Compares with what was kept, not with the unit before: "a**b" and "a_!_b" both become
        // "a_b".
        const bool isRepeat = unit == u'_' && kept.endsWith(u"_", 1);
        if (!isRepeat && DroppedFromKeys.find(unit) == DroppedFromKeys.npos) kept += unit;
    }
    std::string key = Encoded(kept);
    // Blanks are trimmed after the signs are gone, so "! Bass" gives "Bass". Where nothing but
    // blanks is left, npos + 1 is 0 and the whole key is erased.
    key.erase(key.find_last_not_of(' ') + 1);
    return key.erase(0, key.find_first_not_of(' '));
}

std::string NameRule::PlayerKey(std::string_view name) {
    UErrorCode error = U_ZERO_ERROR;
    icu::UnicodeString text = Decoded(name);
    const icu::Normalizer2* rule = icu::Normalizer2::getNFKCInstance(error);
    // Compatibility forms are folded before anything is dropped, so a full-width "!" (U+FF01)
    // becomes the plain one and goes with it. Without the normalizer the text is used as it was
    // typed.
    if (rule) text = rule->normalize(text, error);
    const icu::UnicodeString kept = Only(text, [](UChar32 letter) {
        // The search takes a 16-bit unit. Without the BMP test U+10021 would be cut to 0x21 and
        // dropped as "!".
        const bool isDropped = letter == '*' || (U_IS_BMP(letter) && DroppedFromKeys.find(letter) != DroppedFromKeys.npos);
        return !isDropped && !IsInvisible(letter);
    });
    return Encoded(rule ? rule->normalize(kept, error) : kept);  // an accent may have stood behind what was dropped
}

std::string NameRule::UserName(std::string_view typed) {
    return Encoded(Only(Decoded(typed), [](UChar32 letter) {
        // Being a letter or mark isn't enough: the variation selector U+FE0F is a mark, and
        // IsInvisible takes it out.
        const bool isLetter = U_GET_GC_MASK(letter) & (U_GC_L_MASK | U_GC_M_MASK | U_GC_ND_MASK);
        return (isLetter && !IsInvisible(letter)) || letter == ' ' || letter == '_' || letter == '-';
    }));
}

std::string NameRule::AddressKey(std::string_view address) {
    UErrorCode error = U_ZERO_ERROR;
    const icu::UnicodeString kept =
        Only(Decoded(address), [](UChar32 letter) { return !IsOptional(letter) && !IsInvisible(letter); });
    const icu::Normalizer2* rule = icu::Normalizer2::getNFCInstance(error);
    // Composing has to follow the dropping: in "e", U+200D, U+0301 the joiner keeps letter and
    // accent apart, and once it is gone they become one "é".
    return NameFilter::Lower(Encoded(rule ? rule->normalize(kept, error) : kept));
}

// Counts code points: a letter of four bytes is 1, but "e" with a separate accent is 2.
size_t NameRule::Length(std::string_view text) { return Decoded(text).countChar32(); }

const NameFilter& NameRule::Filter() const {
    // Threads that come at once wait for a single reading. If a list is missing, value() throws,
    // the flag stays unset and the next call tries again. After success m_Filter isn't written any
    // more, so it is read without a lock.
    std::call_once(m_IsRead, [this] {
        const auto list = [this](const std::string& name) {
            return ContentFiles::Read(m_ContentFolders, "Banned_Words/" + name + ".txt").value();  // no list, no names
        };
        m_Filter = NameFilter(
            {.words = list("banned_words"), .segments = list("banned_segments"), .whitelist = list("profanity_whitelist")});
    });
    return m_Filter;
}

}  // namespace BackendParts
