#pragma once

#include <deque>

#include "engine/objects/component.h"
#include "game/backend/database_reference.h"
#include "game/backend/transport/backend.h"

enum class EDatabasePathType {
    MyTeacherTasks,
    CustomSongDifficulty,
    UserEmailsApple,
    UserEmailsFacebook,
    UserEmailsGoogle,
    UserEmailsCustom,
    StudyTaskTemplates,
};

struct ExtraDatabasePath {
    std::string pathString;  // from the root
    EDatabasePathType pathType = EDatabasePathType::MyTeacherTasks;
    bool isForceDefaultDatabase = false;
};

// The base of whatever keeps data on the backend:  class Packs : public SingletonComponent<Packs, ServerDatabaseActionManager>
// An operation returns nothing and throws nothing. Its caller waits, and then reads the result:
//     IsExistDatabaseChildPath(m_MainDatabaseRef, name);
//     co_await WhileBusy();
//     if (LastOutcome() == Outcome::Done && !ReturnBoolean()) …   // "failed" is not "absent"
// Without a valid connection, or with a reference that is none, it has ended when the call returns. Operations that overlap
// end in the order of their calls, and the result is that of the last.
class ServerDatabaseActionManager : public Component {
public:
    bool isPersonalPlayerData = false;  // it lies in the player's regional database
    std::string databasePath;           // of the main place; empty for none
    std::vector<ExtraDatabasePath> extraDatabasePath;

    virtual void Init();  // until it has once been called with a connection
    virtual void SetMyDatabase();
    virtual void ReadDatabase();  // the whole main place, once until RestartDatabaseRead
    virtual void CreateDatabaseResults() { m_IsDatabaseResultsDone = true; }
    void RestartDatabaseRead() { m_IsDatabaseReadStarted = m_IsDatabaseReadDone = m_IsDatabaseResultsDone = false; }

    bool IsInitialized() const { return m_IsInitialized; }
    bool IsBusy() const { return !m_Requests.empty(); }
    bool IsOccupied() const { return m_IsOccupied; }  // with a job of several operations
    bool IsDatabaseReadStarted() const { return m_IsDatabaseReadStarted; }
    bool IsDatabaseReadDone() const { return m_IsDatabaseReadDone; }  // well or not
    bool IsDatabaseResultsDone() const { return m_IsDatabaseResultsDone; }
    bool IsDataSnapshot() const { return m_MainDataSnapshot.has_value(); }
    bool ReturnBoolean() const { return m_ReturnBoolean; }
    const std::optional<std::string>& ReturnValue() const { return m_ReturnValue; }
    Outcome LastOutcome() const { return m_LastOutcome; }
    Routine WhileBusy();            // to be awaited
    Routine WhileOccupiedOrBusy();  // the same, for others than the job itself

    // ---- Reading
    void OnReadDatabase(const DatabaseReference& reference);  // into m_ExtraDataSnapshot
    void OnReadDatabase(const DatabaseReference& reference, std::string_view childPath) {
        OnReadDatabase(reference.Child(childPath));
    }
    void FetchData(std::string_view childPath);  // a text, into ReturnValue
    void IsExistDatabaseChildPath(const DatabaseReference& reference, std::string_view childPath);

    // ---- Writing
    void PushData(const DatabaseReference& reference, StoreChanges childUpdates);  // all of them or none
    void PushData(const DatabaseReference& reference, std::string_view childPath, StoreChanges childUpdates) {
        PushData(reference.Child(childPath), std::move(childUpdates));
    }
    void SetDataValue(const DatabaseReference& reference, std::string_view childPath, std::string value);
    void RemoveData(const DatabaseReference& reference, std::string_view childPath);
    Routine OnRemoveData(std::string childPath);
    void SetMutableDataValue(std::string_view childPath, std::string value);                      // leaves ReturnBoolean alone
    void ChangeData(std::string_view childPath, std::function<StoreValue(Json present)> change);  // its result: ReturnValue
    void IncrementSongLikeDataValue(std::string_view childPath, const std::string& uniqueId, bool isUnlike);

    Store* GetMyDatabase() const;
    DatabaseReference GetExtraDatabaseReference(EDatabasePathType pathType) const;  // none without a connection

protected:
    virtual void SetHelperStrings() {}
    virtual void SetDatabaseReference();
    // The manager is busy until these have returned.
    virtual void OnReadDatabaseSuccess() {}
    virtual void OnReadDatabaseFailure() {}
    virtual void SuccessSongLikeAction(const std::string& /*uniqueId*/, bool /*isUnlike*/) {}
    virtual void FailureSongLikeAction(const std::string& /*uniqueId*/, bool /*isUnlike*/) {}
    static bool IsConnected();

    DatabaseReference m_MainDatabaseRef;
    std::optional<JsonDocument> m_MainDataSnapshot;  // none until a read has worked; without a root for a missing node
    JsonDocument m_ExtraDataSnapshot;
    std::optional<std::string> m_ReturnValue;
    bool m_ReturnBoolean = false;
    bool m_IsOccupied = false;  // a job holds it with a RaisedFlag
    bool m_IsDatabaseReadStarted = false, m_IsDatabaseReadDone = false, m_IsDatabaseResultsDone = false;

private:
    using Operation = std::function<void(Store&, std::string_view path, Reply)>;
    struct Request {
        Reply::Handler onAnswer;
        std::optional<Answer> answer;
    };

    void Read(const DatabaseReference& place, Reply::Handler onAnswer) { Ask(place, &Store::Read, std::move(onAnswer)); }
    void Write(const DatabaseReference& place, Operation operation);
    void Ask(const DatabaseReference& place, Operation operation, Reply::Handler onAnswer);
    void FinishAnswered();

    Store* m_MyDatabase = nullptr;
    std::deque<Request> m_Requests;
    Outcome m_LastOutcome = Outcome::Done;
    bool m_IsInitialized = false;
};
