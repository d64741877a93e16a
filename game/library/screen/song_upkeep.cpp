// The SongActions that change what is stored. Each tells the player where the backend has not done as asked.

#include "engine/data/content.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/player_name_pop_ups.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/data/server_assets_loader_manager.h"
#include "game/core/assets/garbage_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/presence.h"
#include "game/core/util/text_utils.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/library/screen/export_custom_song_pack_pop_up.h"
#include "game/library/screen/publish_song_rename_pop_up.h"
#include "game/library/screen/song_actions.h"
#include "game/library/screen/songs_page.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/shared/server_song_template_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "game/ui/popups/loading_faders.h"
#include "game/ui/popups/message_pop_up.h"

namespace {
using Overlay = Shown<FrontLoadingFader>;

UserSongManager& Own() { return *UserSongManager::Instance(); }
ServerPublishedSongsManager& Published() { return *ServerPublishedSongsManager::Instance(); }

// Words("MY_SONG_ITEM_DELETE_MESSAGE") looks up
// "library/LibraryScreen/MY_SONG_ITEM_DELETE_MESSAGE". Tell below does the same with another
// prefix.
std::string Words(std::string_view key) { return Content::Text(Join("library/LibraryScreen/", key)); }
std::string About(std::string_view songName, std::string_view key) { return Join(songName, "\n\n", Words(key)); }
Routine Ask(std::string message) { return ConfirmationPopUp::Instance()->Ask(std::move(message)); }
Routine AskToRemove(std::string message) { return ConfirmationPopUp::Instance()->AskToRemove(std::move(message)); }
// The answer lies in the shared pop-up, so it has to be read after the awaited question and before
// the next one is asked.
bool IsYes() { return ConfirmationPopUp::Instance()->IsAnswerYes(); }
bool IsStoppedByTheLine() { return LostWifiPopUp::Instance()->Show(nullptr, true); }

void Tell(std::string_view key) {
    MessagePopUp::Instance()->ShowPopUp(Content::Text(Join("shared_songs/ServerPublishedSongsManager/", key)));
}

// Where no answer came, nobody knows yet whether it has failed: the list is being loaded anew.
void TellOfFailure(std::string_view key) {
    Tell(ServerAssetsLoaderManager::Instance()->IsPublishedSongsReady() ? key : "No Answer Message");
}
}  // namespace

void SongActions::OnMySongItemLike(const std::string& songId) {
    // Begin comes first, so a tap during another action doesn't bring up the connection pop-up.
    if (Begin() && !IsStoppedByTheLine()) m_Action = Like(songId);
}

void SongActions::OnMySongItemPublish(const std::string& songId) {
    if (!Begin() || IsStoppedByTheLine()) return;
    if (Own().IsMySongEmpty(songId)) return MessagePopUp::Instance()->ShowPopUp(Words("MY_SONG_ITEM_PUBLISH_EMPTY_MESSAGE"));
    m_Action = Publish(songId);
}

void SongActions::OnMySongItemUnpublish(const std::string& songId) {
    // The id is tested before Begin, so a song that isn't the player's own doesn't stop the
    // preview.
    if (Own().IsMySongId(songId) && Begin()) m_Action = Unpublish(songId);
}

void SongActions::OnMySongItemDelete(const std::string& songId) {
    if (Begin()) m_Action = Delete(songId);
}

void SongActions::OnSongTemplateItemDelete(const SongTemplateData& templateData) {
    if (Begin()) m_Action = DeleteTemplate(templateData);
}

// ---- Likes

Routine SongActions::Like(std::string songId) {
    // Read before the push, because success is judged by the change: if it was false and is still
    // false afterwards, the like has failed.
    const bool wasLiked = Published().IsPublishedSongLiked(songId);
    const Overlay overlay;  // the manager gives it its words
    if (!Published().PushSongLikeAction(songId)) co_return;
    co_await Published().WhileOccupiedOrBusy();
    GarbageManager::Instance()->IncreaseSongLike();
    // This goes before the comparison, as a song that has left the list has no like to compare.
    if (!Published().IsExistSongWithId(songId)) co_return Tell("Gone Message");
    if (Published().IsPublishedSongLiked(songId) == wasLiked) TellOfFailure("Not Done Message");
}

// ---- Publishing

Routine SongActions::Publish(std::string songId) {
    // Publishing needs an artist name. If the pop-up is closed and there is still none, the player
    // has backed out and nothing more is said.
    if (Own().GetPlayerArtistName().empty()) {
        PlayerNameIngamePopUp::Instance()->ShowPopUp();
        while (PlayerNameIngamePopUp::Instance()->IsShowing()) co_await ServiceStep();
        if (Own().GetPlayerArtistName().empty()) co_return;
    }
    while (Own().IsPublishing()) co_await ServiceStep();
    co_await Own().WaitPublishedSongs();
    // Without the list neither a taken name nor an already published song could be recognised.
    if (!ServerAssetsLoaderManager::Instance()->IsPublishedSongsReady()) co_return Tell("Not Published Message");
    if (Own().IsMySongPublishedWithId(songId)) co_return;  // the row couldn't know yet

    // The list is as old as this run, so the backend may turn out to have a song of that name by now.
    do {
        // One round finds a name, asks and publishes. Say "Dawn" looked free but the backend
        // refused it: if the list now holds a "Dawn", the loop goes round and the rename pop-up
        // reports the duplicate. If it doesn't, the cause was another one and the failure is told
        // below the loop.
        bool hasName = false;
        co_await FindFreeName(songId, &hasName);
        if (!hasName) co_return;
        // The name is read again here, since FindFreeName may have changed it.
        co_await Ask(About(Own().GetMyOrSharedSongNameWithId(songId), "MY_SONG_ITEM_PUBLISH_MESSAGE"));
        if (!IsYes()) co_return;

        // Declared inside the loop, so it is gone before another round opens the rename pop-up.
        const Overlay overlay(Words("MY_SONG_ITEM_PUBLISH_ACTION_MESSAGE"));
        const RoutineHandle publishing = Own().PublishUserSong(songId);  // which ends also if this screen is closed
        co_await publishing;
        if (Own().IsMySongPublishedWithId(songId))
            co_return AnalyticsManager::Instance()->SendMySongPublishEvent(Own().GetMyOrSharedSongNameWithId(songId));
    } while (Own().IsSongPublishedWithName(Own().GetMyOrSharedSongNameWithId(songId)));
    TellOfFailure("Not Published Message");
}

// Hands its result back through isFound, which points into Publish's own frame. That holds because
// Publish awaits this routine before it goes on.
Routine SongActions::FindFreeName(std::string songId, bool* isFound) {
    const std::string stored = Own().GetMyOrSharedSongNameWithId(songId);
    const std::string name = TextUtils::RemoveEmptySpaceFromEnd(stored);
    const bool isTaken = Own().IsSongPublishedWithName(name);
    if (!isTaken && !PublishSongRenamePopUp::IsRefused(name)) {
        // The trimmed name is stored, so the name that gets published is the one that was checked:
        // "Dawn " becomes "Dawn".
        if (name != stored) Own().RenameMySongWithId(songId, name);
        *isFound = true;
        co_return;
    }
    PublishSongRenamePopUp& rename = *PublishSongRenamePopUp::Instance();
    // A name that isn't taken got here by being refused, hence the negation. A name that is both
    // taken and refused is shown as a duplicate.
    rename.ShowPopUp(songId, !isTaken);
    while (rename.IsShowing()) co_await ServiceStep();
    *isFound = rename.IsValidSongName();
}

// ---- Taking back and deleting

Routine SongActions::Unpublish(std::string songId) {
    co_await Ask(About(Own().GetMyOrSharedSongNameWithId(songId), "MY_SONG_ITEM_UNPUBLISH_MESSAGE"));
    if (IsYes()) co_await TakeBack(songId);
}

// Serves both Unpublish and Delete. It tells of a failure itself and returns no result, so a
// caller that needs the outcome asks IsMySongPublishedWithId again.
Routine SongActions::TakeBack(std::string songId) {
    const Overlay overlay(Words("MY_SONG_ITEM_UNPUBLISH_ACTION_MESSAGE"));
    const RoutineHandle removing = Own().RemovePublishedSong(songId);
    // Whether it worked is read from the published state, not from the routine.
    co_await removing;
    if (Own().IsMySongPublishedWithId(songId)) co_return TellOfFailure("Not Done Message");
    AnalyticsManager::Instance()->SendMySongUnpublishEvent(Own().GetMyOrSharedSongNameWithId(songId));
}

// A song that is still out stays on the device too, or its author could never take it back. So does one that might be.
Routine SongActions::Delete(std::string songId) {
    co_await Own().WaitPublishedSongs();
    // Until the list is ready nobody can say whether the song is out, so nothing is deleted.
    if (!ServerAssetsLoaderManager::Instance()->IsPublishedSongsReady()) co_return Tell("Not Done Message");
    // Another device may have published it since the start. Where a slow line tells that too late, the song is here again at
    // the next one.
    Published().ReadSongAgain(songId);
    // This value picks the wording of the question. The state is asked again after the answer, as
    // it may change while the player decides.
    const bool isPublished = Own().IsMySongPublishedWithId(songId);
    co_await AskToRemove(About(Own().GetMyOrSharedSongNameWithId(songId),
                               isPublished ? "MY_SONG_ITEM_DELETE_PUBLISHED_MESSAGE" : "MY_SONG_ITEM_DELETE_MESSAGE"));
    if (!IsYes()) co_return;
    if (Own().IsMySongPublishedWithId(songId)) co_await TakeBack(songId);
    // Still out means that taking it back has failed. TakeBack has told the player, so the song
    // simply stays.
    if (Own().IsMySongPublishedWithId(songId)) co_return;
    Own().RemoveMySongWithId(songId);
    // The preview is stored under its own key and has to be removed separately from the song.
    SongPreviewManager::Instance()->Remove(PreviewKey::MySong(songId));
    SaveManager& save = *SaveManager::Instance();
    // Checked after the removal, so an unnamed song that was just deleted no longer counts as the
    // player's own and the composer's entry is cleared.
    if (!Own().IsMySongId(save.UnnamedSequencerSong())) save.SetMySequencerSong("");  // what is unsaved stays on the desk
}

Routine SongActions::DeleteTemplate(SongTemplateData templateData) {
    co_await AskToRemove(About(templateData.name, "TEMPLATE_ITEM_DELETE_MESSAGE"));
    if (!IsYes()) co_return;
    ServerSongTemplateManager& templates = *ServerSongTemplateManager::Instance();
    const Overlay overlay;
    co_await templates.RemoveTemplate(templateData);
    // ReturnBoolean holds the outcome of the removal awaited above. On a refusal the preview and
    // the row stay.
    if (!templates.ReturnBoolean()) co_return ExportCustomSongPackPopUp::TellOfRefusal(templates);
    SongPreviewManager::Instance()->Remove(PreviewKey::SongTemplate(templateData.serverPath));
    // The page listens for changes of the own and the published songs, not of the templates, so it
    // has to be told.
    SongsPage::Instance()->Refresh();
}
