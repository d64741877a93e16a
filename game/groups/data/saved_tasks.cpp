// The ServerGroupManager's lists of what waits on the device.

#include "game/core/context/game_controller.h"
#include "game/groups/data/saved_list.h"
#include "game/groups/data/server_group_manager.h"
#include "game/library/songs/stored_songs.h"
#include "game/library/songs/user_song_manager.h"

namespace {
// Copies that a teacher hasn't handed out yet or a student hasn't handed in. Like the three lists
// after it, this one ties a getter and a setter of ClassroomSave to one kind of entry, and the
// predicates below say which entries a call means.
constexpr SavedList<MusicCollaborationData> SavedCopies{&ClassroomSave::GetSavedCollaborations,
                                                        &ClassroomSave::SetSavedCollaborations, "SavedCollaborations"};
// The teacher's copies of tasks that were handed out. GetCreatedCollaboration falls back on them
// where the loaded group shows no such copy.
constexpr SavedList<MusicCollaborationData> CreatedCopies{&ClassroomSave::GetCreatedCollaborations,
                                                          &ClassroomSave::SetCreatedCollaborations, "CreatedCollaborations"};
constexpr SavedList<TeacherTaskCompleteSongData> SavedSongTasks{&ClassroomSave::GetSavedTeacherTasksCompleteSong,
                                                                &ClassroomSave::SetSavedTeacherTasksCompleteSong,
                                                                "SavedTeacherTasksCompleteSong"};
constexpr SavedList<TeacherTaskPracticeData> SavedPracticeTasks{
    &ClassroomSave::GetSavedTeacherTasksPractice, &ClassroomSave::SetSavedTeacherTasksPractice, "SavedTeacherTasksPractice"};

// The predicates hold views and not strings, so the texts they were built from must outlive them.
// Here each one is built in the very statement that uses it.
auto InGroup(std::string_view groupId) {
    return [=](const auto& task) { return task.groupId == groupId; };
}

// Group, name and type together identify a compose copy: two copies named "Song 1" in one group
// are two entries if their types differ.
auto CopyOf(std::string_view groupId, std::string_view name, std::string_view type) {
    return [=](const auto& copy) { return copy.groupId == groupId && copy.name == name && copy.collaborationType == type; };
}

auto WithSong(std::string_view groupId, int songId) {
    return [=](const auto& task) { return task.groupId == groupId && task.songId == songId; };
}

auto WithId(std::string_view groupId, std::string_view uniqueId) {
    return [=](const auto& task) { return task.groupId == groupId && task.uniqueId == uniqueId; };
}

// Unlike CopyOf this leaves the type out, so it can match more than one copy.
auto WithName(std::string_view groupId, std::string_view name) {
    return [=](const auto& task) { return task.groupId == groupId && task.name == name; };
}
}  // namespace

// ---- Compose tasks

std::vector<CollaborationPtr> ServerGroupManager::GetSavedCollaborations(std::string_view groupId) const {
    return SavedCopies.Where(InGroup(groupId));
}

CollaborationPtr ServerGroupManager::GetSavedCollaboration(std::string_view groupId, std::string_view name) const {
    // The caller gives no type here, so the first match in the list is taken.
    const std::vector<CollaborationPtr> saved = SavedCopies.Where(WithName(groupId, name));
    return saved.empty() ? nullptr : saved.front();
}

void ServerGroupManager::AddSavedCollaboration(const MusicCollaborationData& copy) {
    // Matched by the copy's own group, name and type, so saving the same task again makes no
    // second entry.
    SavedCopies.Put(copy, CopyOf(copy.groupId, copy.name, copy.collaborationType));
}

void ServerGroupManager::RemoveSavedCollaboration(std::string_view groupId, std::string_view name,
                                                  std::string_view collaborationType) {
    SavedCopies.Remove(CopyOf(groupId, name, collaborationType));
}

void ServerGroupManager::KeepSongsOfGoneTasks(std::string_view groupId) {
    if (GameController::Instance()->IsStudyTaskActive()) return;
    // Not while a guest waits for the account's new password. The members' own ids are those of the server that was there then.
    if (SaveManager::Instance()->GetPreviousServerUserId() != MyId()) return;
    // An empty groupId asks for the copies of all groups, as OnReadDatabaseSuccess does after the
    // full read.
    const auto isAsked = [groupId](const auto& copy) { return groupId.empty() || copy.groupId == groupId; };
    // Where hands back a vector of its own, so removing entries from the saved list inside the
    // loop doesn't disturb the walk.
    for (const CollaborationPtr& saved : SavedCopies.Where(isAsked)) {
        // A copy without a member is the teacher's own. It may still wait to be handed out, so its
        // absence from the group doesn't mean that the task is gone.
        const bool isGone = saved->HasMember() && !IsCollaborationExistWithName(saved->groupId, saved->name);
        if (!isGone || !saved->Song()) continue;
        // Stored first and removed second, so that there is no moment at which the song is in
        // neither place.
        StoreBesideOthers(saved->name, *saved->Song());
        RemoveSavedCollaboration(saved->groupId, saved->name, saved->collaborationType);
    }
}

void ServerGroupManager::KeepDisplacedSong(const MusicCollaborationData& copy) {
    // Read before StoreDisplacedSong runs, so that TidyStoredSongs is given the songs as they
    // stood before it.
    const std::string ownSongs = SaveManager::Instance()->GetUserSongDataNew();
    // Without a song, or where it wasn't stored, there is nothing to tidy or to reload.
    if (!copy.Song() || !StoreDisplacedSong(copy.name, *copy.Song())) return;
    TidyStoredSongs(ownSongs, ownSongs);  // there may be one of its name
    UserSongManager::Instance()->ReloadMyNewSongs();
}

CollaborationPtr ServerGroupManager::GetCreatedCollaboration(std::string_view groupId, std::string_view name,
                                                             std::string_view collaborationType) const {
    if (const GroupPtr group = GetGroupData(groupId)) {
        // The group looks the copy up by name and may come up with a student's. One that has a
        // member is passed over, and the device's list decides.
        if (const CollaborationPtr copy = group->GetCollaborationWithName(name); copy && !copy->HasMember()) return copy;
    }
    const std::vector<CollaborationPtr> created = CreatedCopies.Where(CopyOf(groupId, name, collaborationType));
    return created.empty() ? nullptr : created.front();
}

void ServerGroupManager::AddCreatedCollaboration(const MusicCollaborationData& copy) {
    CreatedCopies.Put(copy, CopyOf(copy.groupId, copy.name, copy.collaborationType));
}

void ServerGroupManager::RemoveCreatedCollaboration(std::string_view groupId, std::string_view name,
                                                    std::string_view collaborationType) {
    CreatedCopies.Remove(CopyOf(groupId, name, collaborationType));
}

// For a deleted group: its copies go whatever their name and type, since nothing could ask for
// them by group again.
void ServerGroupManager::RemoveCreatedCollaborations(std::string_view groupId) { CreatedCopies.Remove(InGroup(groupId)); }

// ---- Song tasks

std::vector<SongTaskPtr> ServerGroupManager::GetSavedTeacherTaskCompleteSong(std::string_view groupId) const {
    return SavedSongTasks.Where(InGroup(groupId));
}

void ServerGroupManager::AddSavedTeacherTaskCompleteSong(const TeacherTaskCompleteSongData& task) {
    // One entry for a song in a group: saving song 7 again with another description replaces the
    // first, while another group may have its own song 7.
    SavedSongTasks.Put(task, WithSong(task.groupId, task.songId));
}

void ServerGroupManager::RemoveSavedTeacherTaskCompleteSong(std::string_view groupId, int songId) {
    SavedSongTasks.Remove(WithSong(groupId, songId));
}

// ---- Practice tasks

std::vector<PracticeTaskPtr> ServerGroupManager::GetSavedTeacherTaskPractice(std::string_view groupId) const {
    return SavedPracticeTasks.Where(InGroup(groupId));
}

void ServerGroupManager::AddSavedTeacherTaskPractice(const TeacherTaskPracticeData& task) {
    // Matched by id and not by name, so two waiting tasks may share a name as long as their ids
    // differ.
    SavedPracticeTasks.Put(task, WithId(task.groupId, task.uniqueId));
}

void ServerGroupManager::RemoveSavedTeacherTaskPracticeWithId(std::string_view groupId, std::string_view uniqueId) {
    SavedPracticeTasks.Remove(WithId(groupId, uniqueId));
}
