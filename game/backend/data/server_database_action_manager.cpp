#include "game/backend/data/server_database_action_manager.h"

#include "game/backend/server_manager.h"

ENUM(EDatabasePathType, MyTeacherTasks, CustomSongDifficulty, UserEmailsApple, UserEmailsFacebook, UserEmailsGoogle,
     UserEmailsCustom, StudyTaskTemplates)
RECORD(ExtraDatabasePath, pathString, pathType, isForceDefaultDatabase)
COMPONENT(ServerDatabaseActionManager, Component, isPersonalPlayerData, databasePath, extraDatabasePath)

bool ServerDatabaseActionManager::IsConnected() { return ServerManager::Instance()->IsValidConnection(); }

// ---- Places

void ServerDatabaseActionManager::Init() {
    if (m_IsInitialized) return;
    m_IsInitialized = IsConnected();
    if (m_IsInitialized) SetDatabaseReference();
    SetHelperStrings();
}

void ServerDatabaseActionManager::SetMyDatabase() {
    m_MyDatabase = isPersonalPlayerData ? ServerManager::Instance()->DatabasePersonalData() : nullptr;
    m_MainDatabaseRef = {};
    SetDatabaseReference();
}

void ServerDatabaseActionManager::SetDatabaseReference() {
    if (!m_MainDatabaseRef && !databasePath.empty()) m_MainDatabaseRef = {GetMyDatabase(), databasePath};
}

Store* ServerDatabaseActionManager::GetMyDatabase() const {
    return m_MyDatabase ? m_MyDatabase : ServerManager::Instance()->DatabaseDefault();
}

DatabaseReference ServerDatabaseActionManager::GetExtraDatabaseReference(EDatabasePathType pathType) const {
    const auto extra = std::ranges::find(extraDatabasePath, pathType, &ExtraDatabasePath::pathType);
    if (extra == extraDatabasePath.end() || extra->pathString.empty() || !IsConnected()) return {};
    return {extra->isForceDefaultDatabase ? ServerManager::Instance()->DatabaseDefault() : GetMyDatabase(), extra->pathString};
}

// ---- Reading

void ServerDatabaseActionManager::ReadDatabase() {
    Init();
    if (!m_MainDatabaseRef || !IsConnected() || std::exchange(m_IsDatabaseReadStarted, true)) return;
    Read(m_MainDatabaseRef, [this](const Answer& answer) {
        m_IsDatabaseReadDone = true;
        if (!answer.IsDone()) return OnReadDatabaseFailure();
        m_MainDataSnapshot = answer.value;
        OnReadDatabaseSuccess();
    });
}

void ServerDatabaseActionManager::OnReadDatabase(const DatabaseReference& reference) {
    m_ReturnBoolean = false;
    Read(reference, [this](const Answer& answer) {
        m_ReturnBoolean = answer.IsDone();
        if (answer.IsDone()) m_ExtraDataSnapshot = answer.value;
    });
}

void ServerDatabaseActionManager::FetchData(std::string_view childPath) {
    m_ReturnValue.reset();
    Read(m_MainDatabaseRef.Child(childPath),
         [this](const Answer& answer) { m_ReturnValue = answer.IsDone() ? answer.value.Root().AsText() : std::nullopt; });
}

void ServerDatabaseActionManager::IsExistDatabaseChildPath(const DatabaseReference& reference, std::string_view childPath) {
    m_ReturnBoolean = false;
    const bool hasName = childPath.find_first_not_of(' ') != childPath.npos;
    Ask(hasName ? reference.Child(childPath) : DatabaseReference(), &Store::Exists,
        [this](const Answer& answer) { m_ReturnBoolean = answer.IsDone() && answer.value.Root().AsBool() == true; });
}

// ---- Writing

void ServerDatabaseActionManager::PushData(const DatabaseReference& reference, StoreChanges childUpdates) {
    Write(reference, [changes = std::move(childUpdates)](Store& store, std::string_view path, Reply reply) {
        store.Update(path, changes, std::move(reply));
    });
}

void ServerDatabaseActionManager::SetDataValue(const DatabaseReference& reference, std::string_view childPath,
                                               std::string value) {
    Write(reference.Child(childPath),
          [value](Store& store, std::string_view path, Reply reply) { store.Set(path, value, std::move(reply)); });
}

void ServerDatabaseActionManager::RemoveData(const DatabaseReference& reference, std::string_view childPath) {
    Write(reference.Child(childPath), &Store::Remove);
}

Routine ServerDatabaseActionManager::OnRemoveData(std::string childPath) {
    RemoveData(m_MainDatabaseRef, childPath);
    co_await WhileBusy();
}

void ServerDatabaseActionManager::SetMutableDataValue(std::string_view childPath, std::string value) {
    ChangeData(childPath, [value](Json) { return StoreValue(value); });
}

void ServerDatabaseActionManager::ChangeData(std::string_view childPath, std::function<StoreValue(Json)> change) {
    const auto transact = [change](Store& store, std::string_view path, Reply reply) {
        store.Transact(path, change, std::move(reply));
    };
    Ask(m_MainDatabaseRef.Child(childPath), transact,
        [this](const Answer& answer) { m_ReturnValue = answer.IsDone() ? answer.value.Root().AsText() : std::nullopt; });
}

void ServerDatabaseActionManager::IncrementSongLikeDataValue(std::string_view childPath, const std::string& uniqueId,
                                                             bool isUnlike) {
    const auto add = [isUnlike](Store& store, std::string_view path, Reply reply) {
        store.Add(path, isUnlike ? -1 : 1, std::move(reply));
    };
    Ask(m_MainDatabaseRef.Child(childPath), add, [this, uniqueId, isUnlike](const Answer& answer) {
        if (!answer.IsDone()) return FailureSongLikeAction(uniqueId, isUnlike);
        SuccessSongLikeAction(uniqueId, isUnlike);
    });
}

// ---- The queue

Routine ServerDatabaseActionManager::WhileBusy() {
    while (IsBusy()) co_await ServiceStep();
}

Routine ServerDatabaseActionManager::WhileOccupiedOrBusy() {
    while (IsOccupied() || IsBusy()) co_await ServiceStep();
}

void ServerDatabaseActionManager::Write(const DatabaseReference& place, Operation operation) {
    m_ReturnBoolean = false;
    Ask(place, std::move(operation), [this](const Answer& answer) { m_ReturnBoolean = answer.IsDone(); });
}

// It is sent at once, so under the account that asks; but its answer waits for those of earlier operations.
void ServerDatabaseActionManager::Ask(const DatabaseReference& place, Operation operation, Reply::Handler onAnswer) {
    if (!place || !IsConnected()) {
        m_LastOutcome = IsConnected() ? Outcome::Failed : Outcome::Offline;
        return onAnswer({m_LastOutcome});
    }
    Request& request = m_Requests.emplace_back(Request{std::move(onAnswer)});
    operation(*place.store, place.path, {*this, [this, &request](const Answer& answer) {
                                             request.answer = answer;
                                             FinishAnswered();
                                         }});
}

void ServerDatabaseActionManager::FinishAnswered() {
    while (!m_Requests.empty() && m_Requests.front().answer) {
        const Request& request = m_Requests.front();
        const ScopeGuard leave([this] { m_Requests.pop_front(); });  // also past a hook that throws
        m_LastOutcome = request.answer->outcome;
        request.onAnswer(*request.answer);
    }
}
