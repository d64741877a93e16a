#pragma once

#include "engine/objects/component.h"
#include "engine/objects/recovers.h"
#include "game/backend/database_reference.h"
#include "game/backend/player_record.h"
#include "game/backend/server_files.h"
#include "game/backend/server_settings.h"
#include "game/types/backend_types.h"

class Backend;
class SaveWriter;
class ServerDatabaseActionManager;
struct Answer;
enum class Outcome;

// The game's connection to the backend. A try signs in, finds the player's database, compares the save with the player's
// record and loads what all players share; from then on the save is mirrored there. README.md tells the whole way.
class ServerManager : public SingletonComponent<ServerManager>, public ServerFiles, public ServerSettings, public Recovers {
public:
    // clang-format off
    enum class EState {
        Invalid, SignInMain,
        SignInUsernameTaken, SignInWrongUsername, SignInWrongPassword, SignInRetry,  // the classroom's pop-up is open
        PlayerCountry, Database, Storage, ServerSettings, DailyChallenge, GameVersion, Ready,
    };
    // clang-format on
    enum class ESignInFailure { None, Refused, NoAccount, TooManyTries, NoAnswer };

    std::string serverAddress;             // empty: the backend runs inside the game
    std::string databaseUrlEuropePlayers;  // empty: the same server
    // What a server is told by its own settings: the player's country, and where short links may lead.
    std::string embeddedCountry = "US";
    std::vector<std::string> embeddedLinkSites;
    int splashLoadingSteps = 6;
    std::string pathDatabaseUsers = "users";
    std::string classroomDomain = "pupils.invalid";
    bool isResetInAppMessageCounter = false;  // after an update of the game
    // How the record's names become keys again: see ValidateLocalKey.
    std::vector<std::string> playerSaveDataKeyDotSwap, playerSaveDataKeyLastDotExceptions;

    bool isSaveAnothers = false;    // since this try another player's save lies here, and the screen still shows the last one
    bool isUserEmailError = false;  // this try's sign-in by address failed; SignInFailure tells why
    Event<> onReady;

    ServerManager();
    ~ServerManager() override;

    // ---- A try begins with Init, and always ends ready: online or offline.
    void Init();  // nothing until SetValidConnectionTryout(false) allows the next one
    void SetValidConnectionTryout(bool isTried) { m_IsValidConnectionTryout = isTried; }
    void SwitchState(EState next);  // in the next frame
    void ChangeToOfflineMode();
    void GiveUp();  // a try that gets no further: it ends offline
    void SignOut();
    void RefreshUserId();  // of the analytics
    void EnableAnalytics(bool enable);

    EState State() const { return m_State; }
    bool IsReady() const { return m_State == EState::Ready && !m_IsConnecting; }
    bool IsConnecting() const { return m_IsConnecting; }
    bool IsCheckingDependancy() const { return m_IsCheckingDependancy; }

    bool HasServer() const;  // without one, accounts and groups reach no further than this device
    bool IsOnlineConnection() const;
    bool IsValidConnection() const { return m_IsValidConnection && IsOnlineConnection(); }
    bool IsDatabaseConnection() const { return m_UserDatabaseRef && IsOnlineConnection(); }  // the save is being mirrored
    bool HasSessionEnded() const { return m_HasSessionEnded; }  // by the backend: only a new try helps
    bool IsAnonymousConnection() const { return m_IsAnonymousConnection; }
    bool IsVerifiedUserConnection() const { return !m_UserId.empty() && !m_IsAnonymousUser; }
    std::optional<std::string> GetUserId() const;         // with a valid connection
    std::optional<std::string> GetMyUserId() const;       // whatever the line does
    std::optional<std::string> GetMyValidUserId() const;  // of a player who is not anonymous

    // ---- Who the next try signs in. All of it stays in memory.
    void SetMultiAccountDevice(const std::string& username, const std::string& password);  // or an address
    void SetUserEmailSignIn(const std::string& email, const std::string& password, bool makesAccount = true);
    bool IsMultiAccountDevice() const { return m_IsMultiAccountDevice; }
    const std::string& MultiAccountUsername() const { return m_MultiAccountUsername; }
    bool IsUserEmailSignInRequested() const { return m_IsUserEmailSignIn; }
    const std::string& GetSignInUserEmail() const { return m_UserEmail; }
    // Of a pupil or a study account: what others may see, and what to propose where a name is asked for. An account with an
    // address has none.
    std::string UserName() const;
    bool HasSignInUserPassword() const { return !m_UserPassword.empty(); }
    std::string ClassroomEmail(std::string_view username) const { return Join(username, "@", classroomDomain); }
    std::string SignInAddress(std::string_view typed) const;          // of the account that a user name or an address opens
    std::string UserNameIn(const std::string& address) const;         // empty where it holds none
    ESignInFailure SignInFailure() const { return m_SignInFailure; }  // of the last try, also of a pupil's

    // ---- The backend itself, and where this player's data lie in it
    Backend& Client() const;  // for its functions
    Store* DatabaseDefault() const;
    Store* DatabaseEurope() const;
    Store* DatabasePersonalData() const { return m_DatabasePersonalData ? m_DatabasePersonalData : DatabaseDefault(); }
    const std::string& UserCountryCode() const;
    static std::string ParseHeaderValue(std::string_view headers, std::string_view key);
    void RequestServerHeaders();  // they tell the player's country
    void RefreshGameScriptDatabases();
    void RefreshUserAge();
    // Moves record and statistics to the other database. It has worked if DatabasePersonalData() is that one afterwards.
    void ChangePlayerServerRegion(EUserCountry targetRegion);
    bool IsChangePlayerServerRegion() const { return m_IsChangePlayerServerRegion; }
    void RefreshPersonalDatabase(EUserCountry targetRegion);

    // ---- The player's record, by the save's keys. What the save marks as unsent goes there by itself: these two are for the
    // rest. Without a database connection nothing is sent.
    void SaveToDatabase(std::string_view key, std::string_view value);
    void RemoveFromDatabase(std::string_view key);
    void SendSaveWrites();      // they are collected for a second otherwise
    void SettleSave();          // and waits until they are there: no frame may follow
    bool IsSavingToDatabase();  // sends them too: whoever asks is waiting
    std::optional<std::string> GetFromDatabase(std::string_view key) const;  // as it was last read
    static std::string ValidateDatabaseKey(std::string_view key);            // a record's names hold "_" for "."
    std::string ValidateLocalKey(std::string_view name) const;

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnRoutineFailed(std::string_view routine) override;  // the try ends offline

private:
    // server_manager.cpp
    void OpenLine();
    void Enter(EState state);
    Routine OpenRecord();
    Routine LoadServerSettings();
    Routine LoadDailyChallenge();
    void GoOnUnlessSilent(const ServerDatabaseActionManager& reader, EState next);
    Routine CheckGameVersion();
    void FinishTry();
    void OnPause(bool isPaused);
    void AwaitNewTry();

    // server_sign_in.cpp
    void SignIn();
    void CheckGameUpdateToNewSignInDesign();
    Routine SignInPupil();
    Routine SignInRequestedEmail();
    Routine SignInUserWithEmail(std::string email, std::string password);
    Routine CreateUserWithEmail(std::string email, std::string password);
    Routine SignInWithCredential(ESocialLogin provider);
    Routine SignInAnonymously();
    bool KeepUser(const Answer& answer);  // false, with the reason kept, where nobody was signed in
    void AskPupilAgain(EState state);
    void TakeBackSignIn();

    // server_region.cpp
    Routine OnSetupUserCountry();
    Routine FindPlayerDatabase(Outcome* outcome);
    Routine PlaceNewPlayer();
    Routine OnRequestServerHeaders();
    Routine MovePlayer(EUserCountry targetRegion);
    Routine OnTransferPlayerData(DatabaseReference from, DatabaseReference to, bool* isDone);
    void UseDatabase(Store* database);
    Store* DatabaseOf(EUserCountry region) const;
    DatabaseReference RecordIn(Store* database) const;
    DatabaseReference StatisticsIn(Store* database) const;

    // server_mirror.cpp
    enum class ERecord { Read, Gone, NoAnswer };
    Routine ReadDatabase(ERecord* outcome);
    ERecord TakeRecord(const Answer& read);
    Routine UniteWithOthers();
    void Unite();
    void CloneServerPlayerDataAsLocal();
    void TakeUpSave(int ageBefore);
    std::pair<std::string, std::string> SignInByPassword() const;  // address and password
    void LockOwnAccount();
    void SendPushToken();
    void BindRecord();
    void DropRecord();

    std::unique_ptr<Backend> m_Backend;
    std::unique_ptr<SaveWriter> m_SaveWriter;
    EState m_State = EState::Invalid;
    std::optional<EState> m_PendingState;
    RoutineHandle m_StateRoutine;
    bool m_IsCheckingDependancy = true;  // until its first frame: the backend needs nothing installed
    bool m_IsValidConnectionTryout = false, m_IsConnecting = false, m_IsValidConnection = false, m_IsAnonymousConnection = false;

    std::string m_UserId;
    bool m_IsAnonymousUser = false;
    ESignInFailure m_SignInFailure = ESignInFailure::None;
    std::string m_SignInError;
    bool m_IsMultiAccountDevice = false, m_IsUserEmailSignIn = false, m_MakesAccount = true;
    std::string m_MultiAccountUsername, m_MultiAccountPassword, m_UserEmail, m_UserPassword;
    std::string m_CreatedPupil;     // the address whose account was made in this run
    std::string m_UnansweredPupil;  // and that whose account may have been
    std::string m_AcceptedToken;    // of the provider, where the kept session was begun with one
    std::string m_PlayingPupil;     // whose save has been put on the device in this run, until somebody is asked anew

    Store* m_DatabasePersonalData = nullptr;
    RoutineHandle m_HeadersRequest, m_Uniting;
    bool m_IsRecordFound = false;  // by this try's search for the player's database
    bool m_AreHeadersKnown = false, m_IsChangePlayerServerRegion = false;

    DatabaseReference m_UserDatabaseRef;  // only once the record has been compared with the save
    PlayerRecord m_Record;
    bool m_HasSessionEnded = false;
};
