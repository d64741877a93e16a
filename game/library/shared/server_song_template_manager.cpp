/*
 * Keeps the composer's templates in one sorted list, filled from the backend or, where that can't
 * be read, from files of the content. A loading step and a reconnection both ask for the read, and
 * its success or failure handler then fills the list or falls back. Records from either source go
 * through FromRecord and AddTemplateItem, which parses, replaces and sorts. The administrators'
 * routines hold m_IsOccupied while they wait for the backend, and touch the list only once it has
 * reported success.
 */
#include "game/library/shared/server_song_template_manager.h"

#include "engine/data/content.h"
#include "engine/data/unicode.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/text_utils.h"
#include "game/library/songs/user_song_data.h"

COMPONENT(ServerSongTemplateManager, ServerDatabaseActionManager, descriptionBeats, descriptionBasslines,
          descriptionChordProgression, descriptionMelodies, offlineTemplates)

namespace {
void StartLoading() {
    // Whether a read has started can only be asked after ReadDatabase; where none has, the offline
    // copies fill the list at once.
    ServerSongTemplateManager& templates = *ServerSongTemplateManager::Instance();
    templates.ReadDatabase();
    if (!templates.IsDatabaseReadStarted()) templates.ReadOfflineData();
}

const LoadingStepRow load({.state = ELoadingState::DatabaseSongTemplates, .start = StartLoading, .isBusy = [] {
                               return ServerSongTemplateManager::Instance()->IsBusy();
                           }});

// The two sources name these two keys differently, so the caller passes them in. A category that
// names none becomes MaxCount, which AddTemplateItem then refuses.
SongTemplateData FromRecord(Json record, std::string_view nameKey, std::string_view categoryKey) {
    return {.name = record[nameKey].AsText().value_or(""),
            .category = ServerSongTemplateManager::GetTemplateCategory(record[categoryKey].Text()),
            .jsonMainData = std::string(record["jsonMainData"].Text()),
            .jsonTracksData = std::string(record["jsonTracksData"].Text())};
}

// The order that m_Templates keeps; the insertion in AddTemplateItem relies on it.
bool IsListedBefore(const SongTemplateData& first, const SongTemplateData& second) {
    if (first.category != second.category) return first.category < second.category;
    return Unicode::IsBefore(first.name, second.name);
}

const ReconnectionRow reconnection({.turn = EReconnection::SongTemplates,
                                    .refresh = [] { ServerSongTemplateManager::Instance()->ReadDatabase(); },
                                    .isBusy = [] { return ServerSongTemplateManager::Instance()->IsBusy(); },
                                    .needsSignIn = true});
}  // namespace

void ServerSongTemplateManager::OnReadDatabaseSuccess() {
    if (!m_MainDataSnapshot->Root().IsObject()) return;  // the copies of an offline start stay
    // Cleared only after the check above, so templates that the backend no longer has vanish, yet
    // an answer without records costs nothing.
    m_Templates.clear();
    for (const JsonMember entry : m_MainDataSnapshot->Root()) AddTemplateItem(FromRecord(entry.value, "name", "category"));
}

void ServerSongTemplateManager::OnReadDatabaseFailure() {
    // A failed refresh keeps what an earlier read has brought.
    if (m_Templates.empty()) ReadOfflineData();
    RestartDatabaseRead();  // the next reconnection asks again
}

void ServerSongTemplateManager::ReadOfflineData() {
    m_Templates.clear();
    for (const std::string& file : offlineTemplates) {
        const JsonDocument copy = Content::ReadJson(file);
        for (const JsonMember entry : copy.Root()["array"]) AddTemplateItem(FromRecord(entry.value, "myName", "myCategory"));
    }
}

void ServerSongTemplateManager::AddTemplateItem(SongTemplateData templateData) {
    // Load also sets serverPath, so it must succeed before the keys are compared below.
    if (templateData.category == ESongTemplateCategory::MaxCount || !templateData.Load()) {
        return Log::Warning("songTemplates: passed over one without a category or a song");
    }
    // The old one goes first, as its name may differ from the new one's and so sort elsewhere.
    std::erase_if(m_Templates, [&](const SongTemplateData& old) { return old.serverPath == templateData.serverPath; });
    const auto place = std::ranges::upper_bound(m_Templates, templateData, IsListedBefore);
    m_Templates.insert(place, std::move(templateData));
}

const SongTemplateData* ServerSongTemplateManager::GetTemplateData(std::string_view name, ESongTemplateCategory category) const {
    const auto found = std::ranges::find_if(
        m_Templates, [&](const SongTemplateData& each) { return each.name == name && each.category == category; });
    return found == m_Templates.end() ? nullptr : &*found;
}

std::string ServerSongTemplateManager::GetCategoryDescription(ESongTemplateCategory category) const {
    switch (category) {
        case ESongTemplateCategory::Beats: return descriptionBeats;
        case ESongTemplateCategory::Basslines: return descriptionBasslines;
        case ESongTemplateCategory::ChordProgression: return descriptionChordProgression;
        case ESongTemplateCategory::Melodies: return descriptionMelodies;
        default: return "";
    }
}

ESongTemplateCategory ServerSongTemplateManager::GetTemplateCategory(std::string_view name) {
    return Enum::Parse<ESongTemplateCategory>(name);
}

// The category leads the key, so one name can stand in two categories without a clash.
std::string ServerSongTemplateManager::GetServerPath(std::string_view name, ESongTemplateCategory category) {
    return Join(Enum::Name(category), "_", TextUtils::RemoveEmptySpaces(name));
}

// ---- For administrators

void ServerSongTemplateManager::CheckServerDataExist(std::string_view name, ESongTemplateCategory category) {
    Init();
    IsExistDatabaseChildPath(m_MainDatabaseRef, GetServerPath(name, category));
}

Routine ServerSongTemplateManager::PushTemplate(UserSongData song, std::string name, ESongTemplateCategory category) {
    // Lives in the coroutine's frame, so the flag stays up across the wait and each co_return ends
    // it.
    const RaisedFlag occupied(m_IsOccupied);
    Init();
    name = TextUtils::RemoveEmptySpaceFromEnd(name);
    // Without this, a song with empty texts would return with the result of an earlier action.
    m_ReturnBoolean = false;
    if (song.jsonMainData.empty() || song.jsonTracksData.empty()) co_return;
    StoreChanges record;
    record["name"] = name;
    record["category"] = Enum::Name(category);
    record["jsonMainData"] = song.jsonMainData;
    record["jsonTracksData"] = song.jsonTracksData;
    PushData(m_MainDatabaseRef, GetServerPath(name, category), std::move(record));
    co_await WhileBusy();
    if (!ReturnBoolean()) co_return;
    AddTemplateItem(
        {.name = name, .category = category, .jsonMainData = song.jsonMainData, .jsonTracksData = song.jsonTracksData});
}

// Takes its template by value: the list may change during the wait, and erase_if moves its
// elements while the key is still being compared.
Routine ServerSongTemplateManager::RemoveTemplate(SongTemplateData templateData) {
    const RaisedFlag occupied(m_IsOccupied);
    Init();
    co_await OnRemoveData(templateData.serverPath);
    if (!ReturnBoolean()) co_return;
    std::erase_if(m_Templates, [&](const SongTemplateData& each) { return each.serverPath == templateData.serverPath; });
}
