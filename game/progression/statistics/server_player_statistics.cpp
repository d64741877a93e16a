/*
 * Writes the player's own name, practice runs, song progress and puzzle results to the backend,
 * and reads players' records into maps by player id. The jobs are coroutines that wait while
 * m_IsOccupied is up and then hold it until they end, so they take turns. Rows for loading and
 * reconnection start the pushes. A load passes through LoadPlayers, LoadPlayer and ReadPlayer, and
 * the getters just look up what these left. m_HasAllRuns decides whether a new run can be written
 * alone or the missing ones must be searched for first.
 */
#include "game/progression/statistics/server_player_statistics.h"

#include "engine/data/numbers.h"
#include "game/backend/awaited_answer.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/startup/loading_step.h"
#include "game/library/songs/user_song_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/progression/played_packs.h"
#include "game/progression/statistics/user_analytics_custom_songs_manager.h"

COMPONENT(ServerPlayerStatistics, ServerDatabaseActionManager)

using SongNumbers = ServerPlayerStatistics::SongNumbers;

namespace {
// With these, 120 missing runs go up in updates of 50, 50 and 20, and seven players are read in
// groups of 3, 3 and 1.
constexpr size_t RunsInAnUpdate = 50, ReadsAtOnce = 3;
constexpr const char *DATA_KEY_PLAYER_NAME = "playerName", *DATA_KEY_PRACTICE_RUNS = "practiceRuns";
constexpr const char* DATA_KEY_CUSTOM_SONG_MAP_LEVEL_PROGRESS = "customSongMapLevelProgress";
constexpr const char *DATA_KEY_CUSTOM_SONG_STARS = "customSongStars", *IDENTIFIER_CUSTOM_SONG_PUZZLES = "customSongPuzzles";
// Earlier forms, which are removed.
constexpr const char* DATA_KEY_OLD_CUSTOM_SONG_PROGRESS = "customSongProgress";
constexpr const char* OldPracticeKeys[] = {"practice",    "practice_01", "practice_02", "practice_03",
                                           "practice_04", "practice_05", "practice_06"};

ServerPlayerStatistics& Statistics() { return *ServerPlayerStatistics::Instance(); }

// PushPlayerName is no job and does not raise m_IsOccupied, so that flag alone would not tell of
// it.
bool IsPushing() { return Statistics().IsOccupied() || Statistics().IsBusy(); }
void PushRuns() { Statistics().PushPracticeData(); }
void PushSongs() { Statistics().PushMyCustomSongProgressData(); }

void InitAndPushRuns() {
    Statistics().Init();
    PushRuns();
}

// Whoever has just made an account may join a class with it at once, and the teacher wants to know who that is.
void IntroducePlayer() {
    Statistics().Init();
    // The name goes first, as the runs may take many calls.
    Statistics().PushPlayerName();
    PushRuns();
}

// The start waits for neither: nothing that follows needs them, and a long history takes many calls.
const LoadingStepRow pushRuns({.state = ELoadingState::PlayerStatsPracticeRuns, .start = InitAndPushRuns});
const LoadingStepRow pushSongs({.state = ELoadingState::PlayerStatsCustomSongProgress, .start = PushSongs});

// What was played while the line was gone.
const ReconnectionRow pushLostRuns({.turn = EReconnection::PracticeRuns,
                                    .comeBack = PushRuns,
                                    .refresh = IntroducePlayer,
                                    .isBusy = IsPushing,
                                    .needsSignIn = true});
// The full push covers whatever was missed, so coming back and refreshing need no different steps.
const ReconnectionRow pushLostSongs(
    {.turn = EReconnection::SongProgress, .comeBack = PushSongs, .refresh = PushSongs, .isBusy = IsPushing, .needsSignIn = true});

std::string UserId() { return ServerManager::Instance()->GetUserId().value_or(""); }
// Accepts 0 to 99,999.
bool IsMapSongId(int id) { return id >= 0 && id < ServerPlayerStatistics::MapSongIdCount; }

// Turns an entry such as "7": "12" into numbers[7] = 12. An entry whose key or value is no number,
// or whose id is out of range, is skipped without losing the others.
SongNumbers ReadNumbers(Json node) {
    SongNumbers numbers;
    for (const auto [key, value] : node) {
        const auto id = Numbers::ParseInt(key), number = Numbers::ParseInt(value.AsText().value_or(""));
        if (id && number && IsMapSongId(*id)) numbers[*id] = *number;
    }
    return numbers;
}

const SongNumbers& NumbersOf(const auto& players, std::string_view playerId) {
    // Static, so that the reference returned for an unknown player stays valid after the call.
    static const SongNumbers none;
    const auto found = players.find(playerId);
    return found == players.end() ? none : found->second;
}

// Gives 0 for an unknown pack, which looks the same as a stored 0.
int NumberAt(const SongNumbers& numbers, int mapSongId) {
    const auto found = numbers.find(mapSongId);
    return found == numbers.end() ? 0 : found->second;
}

void SetNumber(SongNumbers& numbers, int mapSongId, int number) {
    if (IsMapSongId(mapSongId)) numbers[mapSongId] = number;
}
}  // namespace

// Gives an empty reference without a connection, which callers test like a null. Jobs ask for it
// again after waiting, as the connection may have gone meanwhile.
DatabaseReference ServerPlayerStatistics::OwnNode() const {
    return IsConnected() ? m_MainDatabaseRef.Child(UserId()) : DatabaseReference();
}

// ---- Name and puzzles

void ServerPlayerStatistics::PushPlayerName() {
    if (!IsConnected()) return;
    // Creates the own record if there is none and otherwise changes just its id and name, so runs
    // already loaded stay. The name is kept before the backend has answered, and
    // PushCustomSongPuzzlesData compares with it to avoid sending the same name again.
    PlayerStatsData& own = m_PlayerStatsData[UserId()];
    own.playerId = UserId();
    own.playerName = UserSongManager::Instance()->FindPlayerArtistName();
    PushData(OwnNode(), {{DATA_KEY_PLAYER_NAME, own.playerName}});
}

// The name has an update of its own: one that the backend refuses must not take the results with it.
void ServerPlayerStatistics::PushCustomSongPuzzlesData(const PuzzleTexts& songs, Reply reply) {
    const DatabaseReference own = OwnNode();
    // The reply is called at once here; otherwise it is handed to the update.
    if (!own) return reply({Outcome::Offline});
    StoreChanges changes;
    // Song 12 goes under customSongPuzzles_12; ReadPlayer finds such keys by their common part.
    for (const auto& [mapSongId, json] : songs) changes[Join(IDENTIFIER_CUSTOM_SONG_PUZZLES, "_", mapSongId)] = json;
    own.store->Update(own.path, changes, std::move(reply));

    const std::string name = UserSongManager::Instance()->FindPlayerArtistName();
    const PlayerStatsData* known = GetPlayerData(UserId());
    const bool isNew = !known || known->playerName != name;
    if (isNew && name != Tuner::Instance()->playerUserNameDefault) PushPlayerName();
}

// ---- Practice. Runs go up oldest first and stop at a failure, so the newest one there vouches for all before it.

void ServerPlayerStatistics::PushPracticeData() {
    // Lowered even without a connection, so the next single run leads to a full search.
    m_HasAllRuns = false;
    if (IsConnected()) PushMissingRuns();
}

void ServerPlayerStatistics::PushPracticeData(const PlayerPracticeRunData& run, int index) {
    // A run may go up alone only if the backend has those before it. Otherwise it would leave a
    // gap, and as the newest one there it would vouch for runs that are missing.
    if (!m_HasAllRuns || !IsConnected()) return PushPracticeData();
    PushRun(run.Json(), index);
}

// The text is taken by value because the coroutine outlives the call: a reference could dangle
// after the first wait.
Routine ServerPlayerStatistics::PushRun(std::string json, int index) {
    // Down until the answer has come, so a run that ends meanwhile takes the full search.
    m_HasAllRuns = false;
    // Taken before the wait, so the run goes to the player who was signed in when it was handed
    // over.
    const DatabaseReference runs = OwnNode().Child(DATA_KEY_PRACTICE_RUNS);
    while (m_IsOccupied) co_await ServiceStep();
    // Stays up until the coroutine ends, by whichever exit, so a failure does not block the next
    // job. Nothing may be awaited between the loop and this line, or two waiting jobs could both
    // pass.
    const RaisedFlag occupied(m_IsOccupied);
    const AwaitedAnswer written;
    if (!runs || !IsConnected()) co_return;
    runs.store->Set(runs.Child(Join(index)).path, json, written);
    co_await written.Arrival();
    m_HasAllRuns = written->IsDone();
}

Routine ServerPlayerStatistics::PushMissingRuns() {
    while (m_IsOccupied) co_await ServiceStep();
    const RaisedFlag occupied(m_IsOccupied);
    const DatabaseReference own = OwnNode();
    if (!own) co_return;
    co_await SendMissingRuns(own.Child(DATA_KEY_PRACTICE_RUNS));
    for (const char* key : OldPracticeKeys) RemoveData(own, key);
    // Holds the flag until the removals are through, so that the next job does not start among
    // them.
    co_await WhileBusy();
}

// The list of runs is asked for anew after each wait: a run may be added, or another player's loaded.
Routine ServerPlayerStatistics::SendMissingRuns(DatabaseReference runs) {
    // Kept to notice a change of player during the waits.
    const std::string userId = UserId();
    const auto& records = PracticeModeManager::Instance()->GetPlayerPracticeRunData();
    const size_t count = records.size();
    // Goes on only after a successful answer, for the same player, and with a list no shorter than
    // at the start, as the loops index up to count. A longer list is fine: the added runs lie
    // beyond count.
    const auto mayGoOn = [&](const Answer& answer) { return answer.IsDone() && UserId() == userId && records.size() >= count; };

    size_t next = count;  // the first that is missing
    // Asks for the oldest run, then from the newest backwards. With five runs of which the backend
    // has the first three, it asks for 0 (there), 4 and 3 (missing) and 2 (there), and stops with
    // next = 3. If the oldest is missing, next becomes 0 and the whole list goes up.
    for (bool isAnyThere = false; next > 0; isAnyThere = true) {
        const size_t asked = isAnyThere ? next - 1 : 0;  // the oldest first: without it there are none
        const AwaitedAnswer exists;
        runs.store->Exists(runs.Child(Join(records[asked].storageIndex)).path, exists);
        co_await exists.Arrival();
        if (!mayGoOn(*exists)) co_return;
        // An answer that is no boolean counts as not there.
        const bool isThere = exists->value.Root().AsBool() == true;
        if (isThere && isAnyThere) break;
        if (!isThere) next = asked;
    }
    while (next < count) {
        StoreChanges chunk;
        // The keys are storage indices, not positions in the list, and match those asked for
        // above.
        for (; next < count && chunk.size() < RunsInAnUpdate; ++next)
            chunk[Join(records[next].storageIndex)] = records[next].Json();
        const AwaitedAnswer written;
        runs.store->Update(runs.path, chunk, written);
        co_await written.Arrival();
        // Chunks already written stay, so a later push finds them and resumes behind them.
        if (!mayGoOn(*written)) co_return;
    }
    // A run added during the waits was not sent, so the flag stays down and the next push searches
    // again.
    m_HasAllRuns = records.size() == count;
}

// ---- Song packs

void ServerPlayerStatistics::PushMyCustomSongProgressData() {
    if (IsConnected()) PushProgress({});
}

void ServerPlayerStatistics::PushMyCustomSongProgressData(int mapSongId) {
    if (IsConnected()) PushProgress(mapSongId);
}

Routine ServerPlayerStatistics::PushProgress(std::optional<int> mapSongId) {
    while (m_IsOccupied) co_await ServiceStep();
    const RaisedFlag occupied(m_IsOccupied);
    StoreChanges changes;
    for (const PlayedPack& played : PlayedPack::All()) {
        const int id = played.MapSongId();
        // Without an id, value_or(id) equals id and no pack is left out by it; with 7, only pack 7
        // passes.
        if (played.IsTutorial() || id != mapSongId.value_or(id)) continue;
        const int level = played.HighestLevel();
        if (level < 1) continue;
        // The slash makes the song a child of the progress node, the shape that ReadNumbers takes
        // apart.
        changes[Join(DATA_KEY_CUSTOM_SONG_MAP_LEVEL_PROGRESS, "/", id)] = Join(level);
        changes[Join(DATA_KEY_CUSTOM_SONG_STARS, "/", id)] = played.Medal();
        // A full push leaves the local numbers alone; a push of one pack updates them at once, so
        // the getters show the new level without a load.
        if (!mapSongId) continue;
        SetNumber(m_Levels[UserId()], id, level);
        SetNumber(m_Medals[UserId()], id, played.Medal());
    }
    if (!changes.empty()) PushData(OwnNode(), std::move(changes));
    if (!mapSongId) {
        RemoveData(OwnNode(), DATA_KEY_OLD_CUSTOM_SONG_PROGRESS);
        UserAnalyticsCustomSongsManager::Instance()->PushPlayerCustomSongsPuzzleData();
    }
    co_await WhileBusy();
}

// ---- Reading

void ServerPlayerStatistics::LoadPlayerData(std::vector<std::string> playerIds) { LoadPlayers(std::move(playerIds)); }

Routine ServerPlayerStatistics::LoadPlayers(std::vector<std::string> playerIds) {
    while (m_IsOccupied) co_await ServiceStep();
    const RaisedFlag occupied(m_IsOccupied);
    // Set when the load gets its turn, so until then IsLastLoadWhole still speaks of the one
    // before.
    m_IsLastLoadWhole = true;
    std::erase(playerIds, "");
    for (size_t first = 0; first < playerIds.size(); first += ReadsAtOnce) {
        // Asked before each group: a line lost halfway ends the load, and the players read so far
        // stay.
        if (!OwnNode()) {
            m_IsLastLoadWhole = false;
            co_return;
        }
        std::vector<RoutineHandle> reads(std::min(ReadsAtOnce, playerIds.size() - first));
        // The reads of a group are started together and then awaited, so a group takes as long as
        // its slowest read.
        for (size_t at = 0; at < reads.size(); ++at) reads[at] = LoadPlayer(playerIds[first + at]);
        for (const RoutineHandle& read : reads) co_await read;
    }
}

// A class may have members in both regions.
Routine ServerPlayerStatistics::LoadPlayer(std::string playerId) {
    const ServerManager& server = *ServerManager::Instance();
    const DatabaseReference place = m_MainDatabaseRef.Child(playerId);
    // Whichever region the main reference uses is asked first, and this is the other one.
    Store* const otherRegion = place.store == server.DatabaseEurope() ? server.DatabaseDefault() : server.DatabaseEurope();
    const std::array regions{place.store, otherRegion};
    for (Store* region : regions) {
        const AwaitedAnswer read;
        region->Read(place.path, read);
        co_await read.Arrival();
        // A failed read ends the search without asking the other region, and what was known of the
        // player holds.
        if (!read->IsDone()) {
            m_IsLastLoadWhole = false;
            co_return;
        }
        // No object here means no record in this region, so the next is tried. A player found in
        // neither changes nothing, and the load still counts as whole.
        if (read->value.Root().IsObject()) co_return ReadPlayer(playerId, read->value.Root());
    }
}

void ServerPlayerStatistics::ReadPlayer(const std::string& playerId, Json node) {
    // Emptied first, or a second load would add the same runs again. The record is overwritten in
    // place and std::map does not move its nodes, so pointers from GetPlayerData stay valid.
    PlayerStatsData& player = m_PlayerStatsData[playerId] = {};
    player.playerId = playerId;
    player.playerName = node[DATA_KEY_PLAYER_NAME].AsText().value_or("");
    m_Levels[playerId] = ReadNumbers(node[DATA_KEY_CUSTOM_SONG_MAP_LEVEL_PROGRESS]);
    m_Medals[playerId] = ReadNumbers(node[DATA_KEY_CUSTOM_SONG_STARS]);
    // Only stores the texts; PlayerStatsData parses them when asked.
    for (const auto [index, run] : node[DATA_KEY_PRACTICE_RUNS]) player.AddPracticeRunData(run.Text());
    for (const auto [key, value] : node) {
        if (key.find(IDENTIFIER_CUSTOM_SONG_PUZZLES) != key.npos) player.AddCustomSongPuzzleData(value.Text());
    }
}

const PlayerStatsData* ServerPlayerStatistics::GetPlayerData(std::string_view playerId) const {
    const auto found = m_PlayerStatsData.find(playerId);
    return found == m_PlayerStatsData.end() ? nullptr : &found->second;
}

const SongNumbers& ServerPlayerStatistics::GetPlayerCustomSongCompletedMapLevels(std::string_view playerId) const {
    return NumbersOf(m_Levels, playerId);
}

const SongNumbers& ServerPlayerStatistics::GetPlayerCustomSongStars(std::string_view playerId) const {
    return NumbersOf(m_Medals, playerId);
}

int ServerPlayerStatistics::GetPlayerCustomSongCompletedMapLevelTotal(std::string_view playerId, int mapSongId) const {
    return NumberAt(NumbersOf(m_Levels, playerId), mapSongId);
}

int ServerPlayerStatistics::GetPlayerCustomSongStars(std::string_view playerId, int mapSongId) const {
    return NumberAt(NumbersOf(m_Medals, playerId), mapSongId);
}
