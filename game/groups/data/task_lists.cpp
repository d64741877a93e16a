/*
 * Merges the task lists of two copies of a save, entry by entry. Each list is split into entries
 * of an identity and their raw text. CountChanges compares a list before and after a change and
 * counts what differs in the DeviceCounts beside it. UniteWith relies on those counts to tell a
 * newer entry from an older one, and a removed task from one that is new to this device, so a
 * change that isn't counted can be lost in a merge. Compose tasks get extra care, because a
 * student's song is in them.
 */
#include "game/groups/data/task_lists.h"

#include <vector>

#include "engine/data/json.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/save_store.h"
#include "game/groups/data/music_collaboration_data.h"
#include "game/library/songs/stored_songs.h"

namespace {
using EAge = DeviceCounts::EAge;

constexpr std::string_view ComposeTasks = "SavedCollaborations";

struct Task {
    std::string name;  // within its list
    std::string text;
};

// A task is known by its group and its name or song.
std::vector<Task> TasksIn(std::string_view list) {
    std::vector<Task> tasks;
    const JsonDocument document(list);
    for (const auto [unused, task] : document.Root()["array"]) {
        // The first of name, songId and uniqueId that is there identifies the task. Song 12 of
        // group "g1" becomes "g1/12".
        const Json name = task["name"] ? task["name"] : task["songId"];
        const std::string id = (name ? name : task["uniqueId"]).AsText().value_or("");
        // The whole entry is kept as text, so it can be compared and written back without
        // knowledge of its fields.
        tasks.push_back({Join(task["groupId"].Text(), "/", id), task.Serialized()});
    }
    return tasks;
}

// The pointer leads into the vector and holds only as long as that isn't changed.
const Task* Find(const std::vector<Task>& tasks, std::string_view name) {
    const auto task = std::ranges::find(tasks, name, &Task::name);
    return task == tasks.end() ? nullptr : &*task;
}

std::string TextOf(const std::vector<Task>& tasks) {
    JsonWriter list;
    list.BeginList();
    for (const Task& task : tasks) list.Raw(task.text);
    list.EndList();
    return Join(R"({"array":)", list.Take(), "}");
}

MusicCollaborationData CopyOf(const Task& task) {
    MusicCollaborationData copy;
    copy.ReadTexts(JsonDocument(task.text).Root());
    return copy;
}

void KeepAsOwnSong(const Task& task) {
    const MusicCollaborationData copy = CopyOf(task);
    // A task without a song leaves nothing to keep.
    if (const SequencerSong* song = copy.Song()) StoreDisplacedSong(copy.name, *song);
}

void NoteGoneOnWith(const Task* sent, const Task& newer) {
    const MusicCollaborationData before = sent ? CopyOf(*sent) : MusicCollaborationData(), now = CopyOf(newer);
    if (now.Song()) ::NoteGoneOnWith(before.Song(), *now.Song());
}
}  // namespace

void TaskLists::CountChanges(std::string_view key, std::string_view before, std::string_view after) {
    const std::vector<Task> oldTasks = TasksIn(before), newTasks = TasksIn(after);
    DeviceCounts changes = DeviceCounts::Beside(key);
    for (const Task& task : newTasks) {
        const Task* old = Find(oldTasks, task.name);
        // An entry with the same text hasn't changed, wherever it now stands in the list.
        if (old && old->text == task.text) continue;
        changes.Add(task.name);
        // The old version counts as a starting point only if this list was sent. Otherwise the new
        // song is compared with none.
        if (key == ComposeTasks) NoteGoneOnWith(SaveStore::WasSent(key) ? old : nullptr, task);
    }
    // Removals are counted too. Without that, UniteWith would take the task for one that is new
    // here and bring it back.
    for (const Task& task : oldTasks) {
        if (!Find(newTasks, task.name)) changes.Add(task.name);
    }
    changes.KeepBeside(key);
}

void TaskLists::UniteWith(std::string_view key, std::string_view list, const DeviceCounts& counts) {
    SaveManager& save = *SaveManager::Instance();
    const std::string ownList = save.FetchData(key);
    const std::vector<Task> ownTasks = TasksIn(ownList), otherTasks = TasksIn(list);
    DeviceCounts changes = DeviceCounts::Beside(key);
    std::vector<Task> united;
    for (const Task& own : ownTasks) {
        const Task* other = Find(otherTasks, own.name);
        const EAge age = changes.AgeBeside(counts, own.name);
        const bool isOthers = age == EAge::Older;
        // Versions that have gone apart but have the same text are no conflict.
        const bool haveBothGoneOn = age == EAge::Apart && other && other->text != own.text;
        if (!isOthers) united.push_back(own);
        if (isOthers && other) united.push_back(*other);  // else it was removed there
        if (haveBothGoneOn && key == ComposeTasks) KeepAsOwnSong(*other);
        // The version that stays counts as one more change here, so the decision is itself in the
        // counts.
        if (haveBothGoneOn) changes.Add(own.name);
    }
    for (const Task& other : otherTasks) {
        // Newer counts here for a task that this list lacks mean that it was removed here.
        const bool isRemovedHere = changes.AgeBeside(counts, other.name) == EAge::Newer;
        if (!Find(ownTasks, other.name) && !isRemovedHere) united.push_back(other);
    }
    // Only after both loops, as the ages above need the two sets of counts apart.
    changes.Unite(counts);
    changes.KeepBeside(key);
    // A merge that changes nothing doesn't write to the save.
    if (const std::string text = TextOf(united); text != ownList) save.SaveData(key, text);
}
