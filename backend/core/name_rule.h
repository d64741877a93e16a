#pragma once

#include <mutex>
#include <vector>

#include "backend/core/name_filter.h"

namespace BackendParts {

// For every text that one player writes as a name and others read.
class NameRule {
public:
    explicit NameRule(std::vector<std::string> contentFolders) : m_ContentFolders(std::move(contentFolders)) {}

    // 1 to 40 characters, one of them visible, none a control character, and the game's own filter lets it pass.
    bool Allows(std::string_view name) const;
    // For groups, whose texts speak of the bass: whole words only.
    bool HasBannedWord(std::string_view text) const { return Filter().HoldsBannedWord(text); }

    static bool IsDefaultName(std::string_view name) { return NameFilter::Lower(name) == "guest"; }
    static std::string GroupKey(std::string_view name);   // the node of a group of this name
    static std::string PlayerKey(std::string_view name);  // of an artist's name as it is seen, whatever invisible letters it has
    static size_t Length(std::string_view text);          // in characters

    // What counts of a name that somebody signs in with: "J. Kim" is "J Kim". Vowel signs do, or Kiran would be Karan in Hindi.
    static std::string UserName(std::string_view typed);
    static std::string AddressKey(std::string_view address);  // the same, however a keyboard puts marks and letters together

private:
    const NameFilter& Filter() const;  // read when it is first needed

    std::vector<std::string> m_ContentFolders;
    mutable std::once_flag m_IsRead;
    mutable NameFilter m_Filter;
};

}  // namespace BackendParts
