#pragma once

#include "engine/objects/component.h"
#include "game/backend/backend_client.h"
#include "game/backend/player_record.h"

// The game's connection to the backend: signs in, compares the save with the player's record, and then mirrors it there.
// Without a BackendTransport the game is offline.
class ServerManager : public SingletonComponent<ServerManager> {
public:
    std::string pathDatabaseUsers = "users";
    // How the record's names become keys again: see ValidateLocalKey.
    std::vector<std::string> playerSaveDataKeyDotSwap, playerSaveDataKeyLastDotExceptions;
    bool isReloadGameScreenWithFreshData = false;  // asks the next reconnection for it

    // ---- A try begins with Init, and always ends ready: online or offline.
    void Init();  // does nothing during a try
    void ChangeToOfflineMode();
    void SignOut();
    void RequestBackendHeaders();  // they tell the player's country, for the Tuner
    bool IsReady() const { return m_IsReady; }
    bool IsCheckingDependancy() const { return false; }  // the transport needs nothing installed

    bool IsOnlineConnection() const;
    bool IsValidConnection() const { return IsOnlineConnection() && !m_UserId.empty(); }  // and signed in
    bool IsDatabaseConnection() const { return IsOnlineConnection() && m_IsRecordBound; }
    bool IsAnonymousConnection() const { return m_IsAnonymous; }
    bool IsVerifiedUserConnection() const { return !m_UserId.empty() && !m_IsAnonymous; }
    bool IsMultiAccountDevice() const;
    std::optional<std::string> GetUserId() const;         // with a valid connection
    std::optional<std::string> GetMyValidUserId() const;  // of a player who is not anonymous

    // ---- The player's record, by the save's keys. Without a database connection nothing is sent.
    void SaveToDatabase(std::string_view key, std::string_view value);
    void RemoveFromDatabase(std::string_view key);
    void SendSaveWrites() { m_Client.SendMergedWrites(); }                   // they are collected for a second otherwise
    bool IsSavingToDatabase();                                               // sends them too: whoever asks is waiting
    std::optional<std::string> GetFromDatabase(std::string_view key) const;  // as it was last read

    static std::string ValidateDatabaseKey(std::string_view key);  // a record's names hold "_" for "."
    std::string ValidateLocalKey(std::string_view name) const;

protected:
    void OnCreate() override;

private:
    void OnFrameBegin();
    void OnPause(bool isPaused);
    void OnSignedIn(const Answer& answer);
    void OnRecordRead(const Answer& answer);
    bool MustReadRecord() const;
    void FinishTry();
    std::string RecordPath() const { return Join(pathDatabaseUsers, "/", m_UserId); }

    BackendClient m_Client;
    std::string m_UserId;
    PlayerRecord m_Record;
    std::map<std::string, std::string> m_SentKeys;  // the save's keys by their names in the record
    bool m_IsConnecting = false, m_IsReady = false, m_IsAnonymous = false;
    bool m_IsRecordBound = false;  // it has been compared with the save, and may be written
    bool m_IsCaughtUp = false;     // what was unsent has gone out since the line was last down
    bool m_HasAskedForHeaders = false;
};
