#include "game/core/save/document_save.h"

#include "engine/data/unicode.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_store.h"
#include "game/core/save/saved.h"
#include "game/outreach/in_app_messages_manager.h"

namespace {
constexpr std::string_view MessageDivider = ",";

// A song is replaced and comes back in turns: "<id>", "<id+>", "<id++>". Two lists are united by taking all that either has, so
// no entry is taken away again, and the latest turn holds.
size_t TurnsOf(std::string_view songId, std::string_view list) {
    const std::string beginning = Join("<", songId);
    size_t turns = 0;
    for (size_t at = list.find(beginning); at != list.npos; at = list.find(beginning, at + 1)) {
        const std::string_view rest = list.substr(at + beginning.size());
        const size_t returns = std::min(rest.find_first_not_of('+'), rest.size());
        if (rest.substr(returns).starts_with('>')) turns = std::max(turns, returns + 1);
    }
    return turns;
}
}  // namespace

std::string DocumentSave::GetUserSongDataNew() const { return Saved("UserSongDataNew").Text(); }
void DocumentSave::SetUserSongDataNew(std::string_view json) { Saved("UserSongDataNew").Set(json); }
std::string DocumentSave::GetUserSongData() const { return Saved("UserSongData").Text(); }
void DocumentSave::SetUserSongData(std::string_view json) { Saved("UserSongData").Set(json); }
bool DocumentSave::IsTransferOldSongs() const { return Saved("IsTransferOldSongs").Flag(); }
void DocumentSave::SetTransferOldSongs(bool enabled) { Saved("IsTransferOldSongs").Set(enabled); }

void DocumentSave::KeepUnreadableUserSong(std::string_view text) {
    const Saved kept("UserSongsUnreadable");
    if (kept.Text().find(text) == std::string::npos) kept.Set(Join(kept.Text(), text, "\n"));
}

bool DocumentSave::IsUserSongReplaced(std::string_view songId) const {
    return !songId.empty() && TurnsOf(songId, Saved("UserSongsReplaced").Text()) % 2 == 1;
}

void DocumentSave::SetUserSongReplaced(std::string_view songId, bool isReplaced) {
    constexpr size_t MostLetters = 8000;
    if (songId.empty() || IsUserSongReplaced(songId) == isReplaced) return;
    const Saved list("UserSongsReplaced");
    const std::string turns(TurnsOf(songId, list.Text()), '+');
    std::string ids = Join("<", songId, turns, ">", list.Text());
    if (ids.size() > MostLetters) ids.resize(ids.rfind('>', MostLetters) + 1);
    list.Set(ids);
}

std::string DocumentSave::GetInAppMessagesConsumed() const { return Saved("InAppMessagesConsumed").Text(); }

void DocumentSave::AddInAppMessageConsumed(int messageId, bool isImmediateSave) {
    const std::string list = GetInAppMessagesConsumed(), id = Join(messageId);
    if (std::ranges::count(Unicode::Split(list, MessageDivider), id) > 0) return;
    Saved("InAppMessagesConsumed").Set(list.empty() ? id : Join(list, MessageDivider, id));
    if (isImmediateSave) SaveStore::Flush();
}

void DocumentSave::ResetInAppMessagesConsumed(bool isForced) {
    const auto messages = InAppMessagesManager::Instance();
    const auto shown = std::ssize(Unicode::Split(GetInAppMessagesConsumed(), MessageDivider));
    if (!isForced && messages && shown < messages->messageListCount) return;
    Saved("InAppMessagesConsumed").Set("");
    SaveStore::Flush();
}

std::string DocumentSave::GetTrophyRoadMilestoneData() const { return Saved("TrophyRoadMilestones").Text(); }
void DocumentSave::SetTrophyRoadMilestoneData(std::string_view json) { Saved("TrophyRoadMilestones").Set(json); }

std::string DocumentSave::GetSongsLiked() const { return Saved("SongsLiked").Text(); }

void DocumentSave::DeleteOldSongsLiked() {
    const Saved likes("SongsLiked");
    SaveStore::Write(likes.Key(), "", SaveStore::EMirror::Never);
    if (const auto server = ServerManager::Instance()) server->RemoveFromDatabase(likes.Key());
}

void DocumentSave::SetSongDataForceUpdate(bool enable) { Saved("SongDataForceUpdate").Set(enable); }
