// Which of the two databases holds the player's data: the one that has them already, else the one of the player's country.

#include "game/analytics/analytics_manager.h"
#include "game/backend/account/privacy_consent_pop_up.h"
#include "game/backend/awaited_answer.h"
#include "game/backend/data/server_database_action_manager.h"
#include "game/backend/retry_pause.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/progression/statistics/server_player_statistics.h"

namespace {
constexpr float HeadersWaitSeconds = 3;
constexpr std::string_view CountryHeader = "x-appengine-country", CountryOfEuropeDatabase = "FI";
// The last update takes the rest: 300 children go as 125, 125 and 50.
constexpr size_t ChildrenInAnUpdate = 125;

// The second push starts only when the first no longer occupies the statistics.
Routine PushStatisticsOfDevice() {
    ServerPlayerStatistics& statistics = *ServerPlayerStatistics::Instance();
    statistics.PushPracticeData();
    while (statistics.IsOccupied()) co_await ServiceStep();
    statistics.PushMyCustomSongProgressData();
    while (statistics.IsOccupied()) co_await ServiceStep();
}
}  // namespace

Store* ServerManager::DatabaseDefault() const { return &Client().Default(); }
Store* ServerManager::DatabaseEurope() const { return &Client().Europe(); }

// The path is built from m_UserId at each call, so it follows whoever is signed in and needs a
// user to be known.
DatabaseReference ServerManager::RecordIn(Store* database) const {
    return DatabaseReference{database, pathDatabaseUsers}.Child(m_UserId);
}

DatabaseReference ServerManager::StatisticsIn(Store* database) const {
    return DatabaseReference{database, ServerPlayerStatistics::Instance()->databasePath}.Child(m_UserId);
}

// The search comes first, and only its certain "nowhere" lets PlaceNewPlayer choose. UseDatabase
// then makes the choice known before the next state begins. A search that failed ends the try
// offline, except for an anonymous user whose search failed without timing out.
Routine ServerManager::OnSetupUserCountry() {
    m_IsValidConnection = true;
    m_DatabasePersonalData = nullptr;
    Outcome search = Outcome::Done;
    co_await FindPlayerDatabase(&search);
    const bool isCertain = search == Outcome::Done;
    // A second record in the other database would hide the first from the player's devices.
    if (!isCertain && (!m_IsAnonymousUser || search == Outcome::TimedOut)) {
        Log::Warning("The player's record could not be found");
        co_return ChangeToOfflineMode();
    }
    if (!m_DatabasePersonalData && isCertain) co_await PlaceNewPlayer();
    // Where nothing was chosen the pointer is still null and DatabasePersonalData() yields the
    // default database, which is fixed here as the player's.
    UseDatabase(DatabasePersonalData());
    RefreshUserAge();
    // An anonymous user skips the Database state, since FindPlayerDatabase looks for no record of
    // theirs either.
    SwitchState(m_IsAnonymousUser ? EState::Storage : EState::Database);
}

// It asks for the record itself: the push token in it is deleted when a consent is withdrawn.
Routine ServerManager::FindPlayerDatabase(Outcome* outcome) {
    // TakeRecord relies on this: an empty answer means "gone" after a record was found, but a new
    // player's blank record otherwise.
    m_IsRecordFound = false;
    for (Store* database : {DatabaseDefault(), DatabaseEurope()}) {
        // Statistics alone are enough to settle the database, but they leave m_IsRecordFound
        // false. The first hit ends the search.
        for (const bool isRecord : {true, false}) {
            if (isRecord && m_IsAnonymousUser) continue;
            const AwaitedAnswer exists;
            database->Exists((isRecord ? RecordIn(database) : StatisticsIn(database)).path, exists);
            co_await exists.Arrival();
            *outcome = exists->outcome;
            // An answer that is no Bool counts as a failure, so the value can be dereferenced
            // below.
            if (exists->IsDone() && exists->value.Root().Kind() != Json::EKind::Bool) *outcome = Outcome::Failed;
            // One failed question ends the search, because a "no" from the remaining places would
            // not prove that the player is new.
            if (*outcome != Outcome::Done) co_return;
            if (!*exists->value.Root().AsBool()) continue;
            m_DatabasePersonalData = database;
            m_IsRecordFound = isRecord;
            co_return;
        }
    }
}

// A region preserved for shared devices goes before the country and needs no request. Otherwise
// the pointer stays null, meaning the default database, unless the country is known in time and is
// exactly the one of the Europe database.
Routine ServerManager::PlaceNewPlayer() {
    const SaveManager& save = *SaveManager::Instance();
    if (save.IsMultiAccountEnabled() && save.IsMultiAccountPreserveRegion()) {
        m_DatabasePersonalData = save.IsMultiAccountPreserveRegionUSA() ? DatabaseDefault() : DatabaseEurope();
        co_return;
    }
    RequestServerHeaders();
    // The wait is limited so that a slow answer can't hold up the try. The request itself runs on
    // and still stores the country later, but no longer affects this choice.
    const int64_t deadline = Time::RealUnits() + Time::ToUnits(HeadersWaitSeconds);
    while (!m_AreHeadersKnown && Time::RealUnits() < deadline) co_await ServiceStep();
    if (m_AreHeadersKnown && UserCountryCode() == CountryOfEuropeDatabase) m_DatabasePersonalData = DatabaseEurope();
}

void ServerManager::UseDatabase(Store* database) {
    const ECountryRegion region = database == DatabaseEurope() ? ECountryRegion::EU : ECountryRegion::USA;
    // Set before the calls below, so that whatever asks for DatabasePersonalData() during them
    // gets the new one.
    m_DatabasePersonalData = database;
    m_MyStoragePath = GetAppBucketPath(region);
    RefreshGameScriptDatabases();
    AnalyticsManager::Instance()->SendCountryRegionEvent(region);
}

void ServerManager::RefreshGameScriptDatabases() {
    for (auto* manager : Object::FindAll<ServerDatabaseActionManager>(EFind::AlsoInactive)) manager->SetMyDatabase();
}

void ServerManager::RefreshUserAge() {
    const SaveManager& save = *SaveManager::Instance();
    // Study mode counts as age 0, whatever age the save holds.
    const int age = save.IsStudyModeEnabled() ? 0 : save.PlayerAge();
    PrivacyConsentPopUp::SetPlayerFullAge(age >= Tuner::Instance()->ParentAgeLimit());
}

// ---- The country

const std::string& ServerManager::UserCountryCode() const { return Tuner::Instance()->userCountryCode; }

std::string ServerManager::ParseHeaderValue(std::string_view headers, std::string_view key) {
    // The headers are expected as the text of a JSON object with one member for each header, not
    // as raw header lines.
    return std::string(JsonDocument(headers).Root()[key].Text());
}

void ServerManager::RequestServerHeaders() {
    // Repeated calls are harmless: one request runs at a time, and none once the headers are
    // known.
    if (!m_AreHeadersKnown && !m_HeadersRequest.IsRunning()) m_HeadersRequest = OnRequestServerHeaders();
}

Routine ServerManager::OnRequestServerHeaders() {
    std::optional<std::string> headers;
    // It tries until an answer comes, with a pause after each failure chosen by the number of
    // failures before it: 0, then 1, then 2.
    for (int failures = 0;; ++failures) {
        co_await GetFunction(urlServerFunctionRequestHeaders, &headers);
        if (headers) break;
        co_await RealSeconds(RetryPauseSeconds(failures));
    }
    Tuner::Instance()->userCountryCode = ParseHeaderValue(*headers, CountryHeader);
    m_AreHeadersKnown = true;
}

// ---- Moving house

void ServerManager::ChangePlayerServerRegion(EUserCountry targetRegion) {
    const bool isBusy = m_IsConnecting || m_IsChangePlayerServerRegion || m_Uniting.IsRunning();
    // A refusal is silent. Asia is turned away here because DatabaseOf would take it for the
    // default database.
    if (targetRegion == EUserCountry::Asia || !IsValidConnection() || isBusy) return;
    if (DatabaseOf(targetRegion) != DatabasePersonalData()) m_StateRoutine = MovePlayer(targetRegion);
}

Store* ServerManager::DatabaseOf(EUserCountry region) const {
    return region == EUserCountry::Europe ? DatabaseEurope() : DatabaseDefault();
}

// Copy, switch, then delete: the source is removed only after both copies have succeeded, so a
// failure at any point before leaves the player's data whole where they were.
Routine ServerManager::MovePlayer(EUserCountry targetRegion) {
    const RaisedFlag moving(m_IsChangePlayerServerRegion);
    Store *const source = DatabasePersonalData(), *const target = DatabaseOf(targetRegion);
    // Must be read before DropRecord, which clears the reference.
    const bool hasRecord = static_cast<bool>(m_UserDatabaseRef);
    DropRecord();  // what is saved meanwhile waits, marked as unsent
    bool isCopied = true;
    if (hasRecord) co_await OnTransferPlayerData(RecordIn(source), RecordIn(target), &isCopied);
    if (isCopied) co_await OnTransferPlayerData(StatisticsIn(source), StatisticsIn(target), &isCopied);

    // DropRecord has emptied m_UserDatabaseRef, so this call switches the database without
    // starting to unite; the next line does that.
    if (isCopied) RefreshPersonalDatabase(targetRegion);
    // Needed after a failed copy too: the writer was unbound above, and uniting binds it again, to
    // the target or to the old source.
    if (hasRecord) m_Uniting = UniteWithOthers();
    if (isCopied) co_await PushStatisticsOfDevice();

    Store* const left = isCopied ? source : target;  // half a copy must not be found at the next start
    for (const DatabaseReference& place : {RecordIn(left), StatisticsIn(left)}) {
        const AwaitedAnswer removed;
        left->Remove(place.path, removed);
        co_await removed.Arrival();
    }
}

// An empty source counts as done without a write. A failed update stops the loop and leaves the
// earlier ones in the target, which MovePlayer then removes.
Routine ServerManager::OnTransferPlayerData(DatabaseReference from, DatabaseReference to, bool* isDone) {
    const AwaitedAnswer read;
    from.store->Read(from.path, read);
    co_await read.Arrival();
    const Json children = read->value.Root();
    *isDone = read->IsDone();
    for (size_t next = 0; *isDone && next < children.Size();) {
        StoreChanges changes;
        // The inner loop advances the same index as the outer one, so each update begins where the
        // last one ended.
        for (; next < children.Size() && changes.size() < ChildrenInAnUpdate; ++next) {
            changes.emplace(children.Member(next).key, children.Member(next).value);
        }
        changes.erase(std::string(WriterKey));  // nobody has written there yet
        const AwaitedAnswer written;
        to.store->Update(to.path, changes, written);
        co_await written.Arrival();
        *isDone = written->IsDone();
    }
}

void ServerManager::RefreshPersonalDatabase(EUserCountry targetRegion) {
    UseDatabase(DatabaseOf(targetRegion));
    // With a record bound, the save is compared with the record in the new database before it is
    // mirrored there; UniteWithOthers clears the old reference first.
    if (m_UserDatabaseRef) m_Uniting = UniteWithOthers();
}
