#pragma once

#include "backend/core/backend_settings.h"
#include "backend/core/tree.h"

namespace BackendParts {

class NameRule;

// Whose session a call belongs to.
struct Caller {
    std::string userId;
    std::vector<std::string> ownIds;  // with the user id
    bool isAnonymous = true;
    std::string administratorName;  // empty for a player
    bool isBackendItself = false;   // seeds and commands: nothing is checked

    bool IsAdministrator() const { return isBackendItself || !administratorName.empty(); }
    bool Owns(std::string_view id) const { return std::ranges::find(ownIds, id) != ownIds.end(); }
};

// One call inside its transaction.
struct Visit {
    Rows& rows;
    const BackendSettings& settings;
    const NameRule& names;
    Caller caller = {.isBackendItself = true};
    EDatabase database = EDatabase::Default;
    std::string network;                             // the hash of the caller's address there
    mutable std::map<std::string, bool> classmates;  // whether the caller is one, of whom that was asked

    Tree Nodes() const { return {rows, database}; }
    Tree Nodes(EDatabase of) const { return {rows, of}; }
    int64_t Now() const { return rows.Now(); }

    // Counts what a limit is about; false, and nothing counted, where it would be passed.
    bool Spend(const std::string& counter, RateLimit limit, int64_t amount = 1) const;
    void Refund(const std::string& counter) const;
    void SpendRoom() const;  // for what this call adds to the database
};

// The rows beside the tree, which no client sees.
namespace SideRow {
inline std::string Key(const auto&... parts) {
    std::string key;
    (key.append("/").append(parts), ...);
    return key.erase(0, 1);
}

inline constexpr std::string_view Accounts = "accounts";        // user id
inline constexpr std::string_view SignInNames = "signInNames";  // hash of an address, or of a provider's subject → user id
inline constexpr std::string_view Sessions = "sessions";        // hash of the renewal token
inline constexpr std::string_view SessionsOf = "sessionsOf";    // user id / session
inline constexpr std::string_view Homes = "homes";        // user id / mark of a device or network that it has signed in from
inline constexpr std::string_view Answered = "answered";  // session / id of a write → its answer
inline constexpr std::string_view Tries = "tries";        // what a RateLimit counts
inline constexpr std::string_view NameHolders = "nameHolders";  // NameRule::PlayerKey → user id
inline constexpr std::string_view GroupCodes = "groupCodes";    // code → group
inline constexpr std::string_view FreeCodes = "freeCodes";      // user id / code that isCodeFree has confirmed
inline constexpr std::string_view GroupsOf = "groupsOf";        // user id / group, for its owner and its members
inline constexpr std::string_view CodeHolders = "codeHolders";  // user id / group → code
inline constexpr std::string_view TaskCopies = "taskCopies";    // group / hash of a task and a member / copy
inline constexpr std::string_view GroupBytes = "groupBytes";    // user id of the owner / group / user id whose work it is
inline constexpr std::string_view SongIds = "songIds";  // unique id → where it is published, or its likes while it isn't
inline constexpr std::string_view SongsBy = "songsBy";  // user id / song
inline constexpr std::string_view LikedBy = "likedBy";  // user id / song
inline constexpr std::string_view CountedLikes = "countedLikes";  // unique id / user id
inline constexpr std::string_view SongsByLikes = "songsByLikes";  // rank / song
inline constexpr std::string_view SongsByTime = "songsByTime";    // rank / song
inline constexpr std::string_view RemovedSongs = "removedSongs";  // song → when
inline constexpr std::string_view Files = "files";                // bucket / path → name in the folder
inline constexpr std::string_view BytesOfFiles = "bytesOfFiles";  // in the folder
inline constexpr std::string_view Links = "links";                // id
inline constexpr std::string_view Seeds = "seeds";                // root → hash and names of what was seeded

inline constexpr int64_t AnswerLife = 10 * Ticks::Minute;
}  // namespace SideRow

}  // namespace BackendParts
