#pragma once

#include <optional>
#include <vector>

#include "game/backend/united_save.h"

// In the record, never in the save
inline constexpr std::string_view PushTokenKey = "RegistrationToken";
inline constexpr std::string_view WriterKey = "Writer";  // the last writing, "/", and the one that its writer had read

// The backend's copy of a save, as it was read.
class PlayerRecord {
public:
    std::string userId;                 // whose it is
    std::vector<std::string> otherIds;  // the same player's, at other backends
    SaveValues values;

    // Unites record and save; game/core/save/README.md tells how. Afterwards the save belongs to this account, and is on the disk
    // with all that the record lacks marked as unsent. Where the save has changed, it gives the age that this player had in it.
    std::optional<int> Reconcile(bool isClassroom) const;
    bool IsEmpty() const;  // a push token, a device id or rubbish is no progress

private:
    SaveValues ValuesForSave(bool isClassroom) const;
    std::string TextOf(std::string_view key) const;
};
