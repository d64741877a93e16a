#pragma once

#include <set>
#include <string>
#include <string_view>

// Tells whether a text may be shown to other players. Game and server run this same code on the same three lists.
// Letter case, invisible letters and full width are ignored. Without lists it accepts everything but a hidden order of letters.
class NameFilter {
public:
    // The texts of the three files.
    struct Lists {
        std::string words, segments;  // separated by ", "
        std::string whitelist;        // separated by ".."
    };

    NameFilter() = default;
    explicit NameFilter(const Lists& lists);

    // A banned segment anywhere, even inside an allowed word, or a banned word.
    bool Refuses(std::string_view text) const;
    // Only whole words between blanks, unless the whitelist allows them.
    bool HoldsBannedWord(std::string_view text) const;

    static std::string Lower(std::string_view text);

private:
    std::set<std::string> m_Words, m_Segments, m_Whitelist;
};
