#pragma once

#include <map>
#include <string>
#include <string_view>

inline constexpr std::string_view PushTokenKey = "RegistrationToken";  // in the record, never in the save

// The backend's copy of a save, as it was read: values by the save's own keys.
class PlayerRecord {
public:
    using Values = std::map<std::string, std::string, std::less<>>;

    std::string userId;  // whose it is
    Values values;

    // Decides between record and save; game/core/save/README.md has the table. Afterwards the save belongs to this account,
    // and is on the disk with all that the record lacks marked as unsent. True where the save has changed.
    bool Reconcile(bool isClassroom) const;
    bool IsEmpty() const;  // a push token, a device id or rubbish is no progress
};

// The songs of two stored lists, told apart by their ids; of one id the first list's version holds.
std::string UniteSongs(std::string_view holding, std::string_view other);
