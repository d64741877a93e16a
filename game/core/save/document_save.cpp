/*
 * Reads and writes whole texts and flags in the save, each under a fixed key through a short-lived
 * Saved, so no state is held here between calls. Most methods pass the text through unread. The
 * list of replaced songs and the list of consumed messages are taken apart here: the first holds a
 * numbered turn for each song, the second plain ids between commas. Changing either means reading
 * the whole list, editing it and setting it again.
 */
#include "game/core/save/document_save.h"

#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_store.h"
#include "game/core/save/saved.h"
#include "game/outreach/in_app_messages_manager.h"

namespace {
constexpr std::string_view MessageDivider = ",";

// A song is replaced and comes back in turns: "<id>", "<id+2>", "<id+3>". Two lists are united by taking all that either has, and
// the latest turn holds.
std::string EntryOf(std::string_view songId, int64_t turn) {
    return turn == 1 ? Join("<", songId, ">") : Join("<", songId, "+", turn, ">");
}

// Gives the highest turn that the list holds for the song, or 0 if it has none. In "<a><a+3>" the
// plain entry gives 1 and the numbered one raises it to 3. The brackets and the plus belong to the
// search, so song "a" is not found inside "<ab>".
int64_t TurnOf(std::string_view songId, std::string_view list) {
    const std::string later = Join("<", songId, "+");
    int64_t turn = list.find(EntryOf(songId, 1)) != list.npos;
    for (size_t at = list.find(later); at != list.npos; at = list.find(later, at + 1)) {
        const std::string_view number = list.substr(at + later.size());
        // A number that can't be parsed counts as 0 and so never lowers the turn found so far.
        turn = std::max<int64_t>(turn, Numbers::ParseInt(number.substr(0, number.find('>'))).value_or(0));
    }
    return turn;
}

// The latest come first. An earlier turn of a song goes before its later one, which would no longer hold.
std::string Shortened(const std::string& list) {
    constexpr size_t MostLetters = 8000;
    if (list.size() <= MostLetters) return list;
    std::string latest;
    for (const std::string& entry : Unicode::Split(list, ">")) {
        // An entry that no longer fits is passed over, not the end of the loop, so a shorter one
        // further back may still get in. The closing bracket that Split took away is added below,
        // hence >= here.
        if (entry.empty() || latest.size() + entry.size() >= MostLetters) continue;
        // From "<a+3" this takes "a". Without a plus, find gives npos, and substr then takes all
        // that follows the bracket.
        const std::string_view song = std::string_view(entry).substr(1, entry.find('+') - 1);
        if (EntryOf(song, TurnOf(song, list)) == entry + ">") latest += entry + ">";
    }
    return latest;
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
    // Odd turns mean replaced, even ones that the song is back; 0, for a song not in the list, is
    // even too.
    return !songId.empty() && TurnOf(songId, Saved("UserSongsReplaced").Text()) % 2 == 1;
}

void DocumentSave::SetUserSongReplaced(std::string_view songId, bool isReplaced) {
    if (songId.empty() || IsUserSongReplaced(songId) == isReplaced) return;
    const Saved list("UserSongsReplaced");
    // The turn rises by one and the new entry goes to the front, where Shortened looks first.
    // Bringing back "a" from "<a>" puts "<a+2>" there and takes "<a>" out.
    const int64_t turn = TurnOf(songId, list.Text());
    list.Set(Shortened(EntryOf(songId, turn + 1) + Unicode::Replace(list.Text(), EntryOf(songId, turn), "")));
}

std::string DocumentSave::GetInAppMessagesConsumed() const { return Saved("InAppMessagesConsumed").Text(); }

void DocumentSave::AddInAppMessageConsumed(int messageId, bool isImmediateSave) {
    const std::string list = GetInAppMessagesConsumed(), id = Join(messageId);
    // Whole pieces are compared, since a search in the text would find 1 inside "12".
    if (std::ranges::count(Unicode::Split(list, MessageDivider), id) > 0) return;
    Saved("InAppMessagesConsumed").Set(list.empty() ? id : Join(list, MessageDivider, id));
    if (isImmediateSave) SaveStore::Flush();
}

void DocumentSave::ResetInAppMessagesConsumed(bool isForced) {
    const auto messages = InAppMessagesManager::Instance();
    const auto shown = std::ssize(Unicode::Split(GetInAppMessagesConsumed(), MessageDivider));
    // The list stays if the call is unforced, the manager exists and fewer ids are listed than it
    // has messages.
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
