/*
 * Collects player names from the backend into numbered text files, and registers the names of such
 * files one at a time. A loading step starts the tools and stays busy until their routine ends.
 * The writers run before the pusher, so one run can register what it has just collected. Reads of
 * the backend leave their result in one snapshot of the social stats manager, so each must be
 * awaited and used before the next.
 */
#include "game/backend/account/name_registry_tools.h"

#include <set>

#include "engine/data/files.h"
#include "engine/data/unicode.h"
#include "game/backend/account/server_player_social_stats_manager.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/startup/loading_step.h"
#include "game/library/shared/server_published_songs_manager.h"

COMPONENT(NameRegistryTools, Component, isDeveloperWriteListNames, isDeveloperWriteUserNames, isDeveloperPushNameFiles,
          developerPathPlayerNameList, developerPathPlayerNameUsers, localNameFileMax, developerOldPlayerNames)

namespace {
constexpr size_t NamesInAFile = 100;

// Loading waits on isBusy, so the names are written or pushed before it goes on.
const LoadingStepRow runTools({.state = ELoadingState::DatabaseDevTools,
                               .start = [] { NameRegistryTools::Instance()->ActivateDeveloperTools(); },
                               .isBusy = [] { return NameRegistryTools::Instance()->IsActiveDeveloperTool(); }});

std::string NameFile(const std::string& folder, int number) { return Join(folder, "Names_", number, ".txt"); }

// Without a child's suffix, blanks and repeats.
std::vector<std::string> Distinct(const std::vector<std::string>& names) {
    // An empty suffix means there is nothing to strip, and the names are taken as they are.
    const std::string& suffix = Tuner::Instance()->underageUsernamePrefix;
    std::vector<std::string> distinct;
    std::set<std::string> seen;
    for (const std::string& name : names) {
        const std::string bare = suffix.empty() ? name : Unicode::Replace(name, suffix, "");
        // Trim serves the test alone: a name of blanks is dropped, but one that is kept keeps its
        // outer spaces, so "Ann" and "Ann " count as two. The set finds repeats, while the vector
        // keeps the order of first appearance.
        if (!Unicode::Trim(bare).empty() && seen.insert(bare).second) distinct.push_back(bare);
    }
    return distinct;
}

// Two names give {"array":[{"n":"Ann"},{"n":"Bob"}]}. ReadNameFiles looks for these same keys, so
// change both together.
std::string FileText(std::span<const std::string> names) {
    JsonWriter json;
    json.BeginObject();
    json.Key("array");
    json.BeginList();
    for (const std::string& name : names) {
        json.BeginObject();
        json.Key("n");
        json.Text(name);
        json.EndObject();
    }
    json.EndList();
    json.EndObject();
    return json.Take();
}
}  // namespace

void NameRegistryTools::ActivateDeveloperTools() {
    // Without a connection the routine isn't started, and so the loading step doesn't find it
    // busy.
    if (ServerManager::Instance()->IsValidConnection()) m_Tools = RunTools();
}

Routine NameRegistryTools::RunTools() {
    if (isDeveloperWriteListNames) co_await WriteListNames();
    if (isDeveloperWriteUserNames) co_await WriteUserNames();
    if (!isDeveloperPushNameFiles) co_return;
    co_await PushNames(ReadNameFiles(developerPathPlayerNameUsers));
    co_await PushNames(ReadNameFiles(developerPathPlayerNameList));
    std::vector<std::string> oldNames;
    // {"userName":"Ann"}..{"userName":"Bob"} is split into two records, each parsed as a document
    // of its own.
    for (const std::string& record : Unicode::Split(developerOldPlayerNames, "..")) {
        oldNames.emplace_back(JsonDocument(record).Root()["userName"].Text());
    }
    co_await PushNames(Distinct(oldNames));
}

Routine NameRegistryTools::WriteListNames() {
    ServerPlayerSocialStatsManager& registry = *ServerPlayerSocialStatsManager::Instance();
    registry.OnReadDatabase(registry.PlayerNamesReference());
    co_await registry.WhileBusy();
    // After a failed read the files of an earlier run stay as they were.
    if (!registry.ReturnBoolean()) co_return;
    std::vector<std::string> names;
    // The names are the keys of the registry's entries; the values aren't needed.
    for (const JsonMember entry : registry.m_ExtraDataSnapshot.Root()) names.emplace_back(entry.key);
    WriteNameFiles(developerPathPlayerNameList, Distinct(names));
}

Routine NameRegistryTools::WriteUserNames() {
    ServerPlayerSocialStatsManager& registry = *ServerPlayerSocialStatsManager::Instance();
    ServerPublishedSongsManager& songs = *ServerPublishedSongsManager::Instance();
    while (songs.IsBusy()) co_await ServiceStep();
    // A snapshot may have arrived without being turned into results yet; that is done here before
    // the user names are asked for.
    if (songs.IsDataSnapshot() && !songs.IsDatabaseResultsDone()) songs.CreateDatabaseResults();
    std::vector<std::string> names = songs.GetPublishedSongUserNames();
    registry.OnReadDatabase(registry.UsersReference());
    co_await registry.WhileBusy();
    // A failed read gives up the songs' names too, so the files don't end up with half of the
    // sources.
    if (!registry.ReturnBoolean()) co_return;
    for (const JsonMember user : registry.m_ExtraDataSnapshot.Root()) names.emplace_back(user.value["PlayerSocialName"].Text());
    WriteNameFiles(developerPathPlayerNameUsers, Distinct(names));
}

// One by one: a name that is held already would make the backend refuse all that go with it.
Routine NameRegistryTools::PushNames(std::vector<std::string> names) {
    ServerPlayerSocialStatsManager& registry = *ServerPlayerSocialStatsManager::Instance();
    for (const std::string& name : names) {
        registry.SavePlayerName(name);
        // Waits for each name to be dealt with before the next is sent, since all of them go
        // through the same manager.
        co_await registry.WhileOccupiedOrBusy();
    }
}

void NameRegistryTools::WriteNameFiles(const std::string& folder, const std::vector<std::string>& names) const {
    // Nothing to write leaves the old files alone, rather than deleting them below.
    if (names.empty()) return;
    for (int number = 1; number <= localNameFileMax; ++number) {
        const std::string file = NameFile(folder, number);
        // With 250 names, file 1 starts at 0, file 2 at 100 and file 3 at 200 with the last 50.
        // File 4 would start at 300, so it is only deleted. The default of 50 files holds 5000
        // names.
        const size_t first = size_t(number - 1) * NamesInAFile;
        // Deleted even where nothing follows: a file left over from a longer list would be read
        // along with the new ones.
        Files::Delete(file);
        if (first >= names.size()) continue;
        Files::Write(file, FileText(std::span(names).subspan(first, std::min(NamesInAFile, names.size() - first))));
        Log::Info("startIndex: ", first, " endIndex: ", first + NamesInAFile - 1, " ", file);
    }
}

std::vector<std::string> NameRegistryTools::ReadNameFiles(const std::string& folder) const {
    std::vector<std::string> names;
    for (int number = 1; number <= localNameFileMax; ++number) {
        const std::optional<std::string> text = Files::Read(NameFile(folder, number));
        // The files are numbered without gaps, so the first one missing ends the list.
        if (!text) break;
        const JsonDocument file(*text);
        for (const JsonMember entry : file.Root()["array"]) names.emplace_back(entry.value["n"].Text());
    }
    return names;
}
