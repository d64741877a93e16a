#pragma once

#include "game/backend/data/server_database_action_manager.h"
#include "game/types/backend_types.h"
#include "game/types/music_types.h"

// What anybody may know of another player. The empty one has the level -1.
struct UserProfileData {
    std::string userId, playerName;  // whichever it was looked up by
    int playerLevel = -1;
    std::string instrumentId, instrumentName;
    EWorldType genreType = EWorldType::MaxCount;
    std::string genreName;
};

// The registry of taken names, the players' public profiles, and the records of who has signed in.
// One job at a time: wait with WhileOccupiedOrBusy before it and after it, then read its result and LastOutcome().
class ServerPlayerSocialStatsManager : public SingletonComponent<ServerPlayerSocialStatsManager, ServerDatabaseActionManager> {
public:
    std::string usersDatabasePath = "users", playerSocialStatsDatabasePath = "playerSocial";
    std::string multiUserAccountsDatabasePath = "classroom";

    // A name's key: without the characters that no key holds. Letter case and blanks count.
    static std::string SanitizeServerPath(std::string_view name);
    static std::string GetPlayerNameServerPath();

    // ---- Names
    void SavePlayerName(const std::string& playerName) { SavePlayerNames({playerName}); }
    void SavePlayerNames(const std::vector<std::string>& playerNames);  // Denied where another player holds one
    void SaveOwnName();                                                 // the one in the save, unless it is a guest's default
    DatabaseReference PlayerNamesReference() const;
    DatabaseReference UsersReference() const { return {GetMyDatabase(), usersDatabasePath}; }

    // ---- Profiles. Those that were found are kept for the run.
    void StorePlayerIdentification();
    void GetPlayerIdentificationId(const std::string& playerName);  // TempServerValue: who stored that name first
    const std::optional<std::string>& TempServerValue() const { return m_TempServerValue; }
    void LoadPlayerSocialDataFromUsersDatabase(const std::string& userId);
    void LoadPlayerSocialDataFromSocialStatsDatabase(const std::string& playerName);
    UserProfileData GetUserProfileData(std::string_view userId, std::string_view playerName) const;  // either may be empty

    // ---- Sign-ins
    void SaveMultiUserAccountLogin(const std::string& userName);
    void SendSignIn(ESocialLogin provider, const std::string& email, std::function<void()> onStored);

private:
    friend class NameRegistryTools;

    DatabaseReference IdentificationOf(const std::string& key) const;
    Routine StayOccupied();  // until the operation that was just begun has ended
    Routine StoreIdentification(DatabaseReference record, std::string userId);
    Routine ReadIdentificationId(DatabaseReference record);
    Routine LoadProfile(DatabaseReference record, UserProfileData profile);
    Routine ReadText(DatabaseReference place, std::optional<std::string>* text);

    std::vector<UserProfileData> m_ListUserProfileData;
    std::optional<std::string> m_TempServerValue;
};
