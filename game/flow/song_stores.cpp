// Joins the composer's song to the features that keep songs.
#include "game/music/song/song_stores.h"

#include "game/core/context/game_controller.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/pop_ups/create_music_collaboration_pop_up.h"
#include "game/groups/pop_ups/edit_music_collaboration_pop_up.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/shared/server_song_template_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/practice/practice_mode_manager.h"

namespace {
UserSongManager& MySongs() { return *UserSongManager::Instance(); }

// A null song becomes an empty Found, so a lookup that fails needs no check of its own in the
// table below. The scale type is asked only of a song that exists.
SongStores::Found Find(const auto* song) {
    if (!song) return {};
    return {song, song->SongInfoScaleType()};
}

// The copy that a teacher has chosen among a task's results; without a choice the teacher's own.
CollaborationPtr ChosenCopy() {
    // Only the way back to a task's results can name a copy; from elsewhere there is none.
    const WayBack& way = GameController::Instance()->wayBack;
    if (way.to != EWayBack::ComposeResults) return nullptr;
    const ServerGroupManager& groups = *ServerStudyGroupManager::Instance();
    if (!way.copyId.empty()) return groups.GetGroupCollaboration(way.groupId, way.copyId);
    return groups.GetCreatedCollaboration(way.groupId, way.taskName, Enum::Name(EMusicCollaborationType::StudyComposeTask));
}

// The teacher's pop-up is asked first, then the student's, then the choice among the results. An
// open pop-up settles it even when it holds no song: the answer is then none, and the later places
// aren't tried. The song is returned as a copy, so it doesn't depend on the record it was read
// from.
std::optional<SequencerSong> CollaborationSong() {
    const auto copyOf = [](const SequencerSong* song) { return song ? std::optional(*song) : std::nullopt; };
    if (const auto popUp = CreateMusicCollaborationPopUp::Instance(); popUp && popUp->IsActive()) return copyOf(popUp->Song());
    if (const auto popUp = EditMusicCollaborationPopUp::Instance(); popUp && popUp->IsActive()) return copyOf(popUp->Song());
    const CollaborationPtr chosen = ChosenCopy();
    return chosen ? copyOf(chosen->Song()) : std::nullopt;
}

// Unlike CollaborationSong, this doesn't ask whether a pop-up is active: each one that exists is
// told, the teacher's first.
void KeepCollaboration() {
    if (const auto teachers = CreateMusicCollaborationPopUp::Instance()) teachers->KeepFromComposer();
    if (const auto students = EditMusicCollaborationPopUp::Instance()) students->KeepFromComposer();
}

// Each entry fetches its manager when it is called, not when this table is built. The name given
// to wholeSongNamed must belong to a song that exists, because the lookup's result is used at
// once.
const TableRow<SongStores> stores({
    .mySongNames = [] { return MySongs().GetMySongNames(); },
    .mySong = [](std::string_view id) { return Find(MySongs().GetMySongDataWithId(id)); },
    .mySongNamed = [](std::string_view name) { return Find(MySongs().GetMySongDataWithName(name)); },
    .wholeSongNamed = [](std::string_view name) { return MySongs().GetMySongDataWithName(name)->WholeSong(); },
    .sharedSong = [](std::string_view id) { return Find(ServerPublishedSongsManager::Instance()->GetPublishedSongData(id)); },
    .backendPack = [](int id) { return Find(ServerCustomSongPackManager::Instance()->GetSongPack(id)); },
    .songTemplate = [](std::string_view name, ESongTemplateCategory category) -> const SequencerSong* {
        // A pointer to the manager's own template, not a copy.
        return ServerSongTemplateManager::Instance()->GetTemplateData(name, category);
    },
    .collaboration = CollaborationSong,
    .keepCollaboration = KeepCollaboration,
    .practiceRun = [] { return PracticeModeManager::Instance()->PracticeSong(); },
});
}  // namespace
