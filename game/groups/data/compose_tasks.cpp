// The ServerGroupManager's work on the copies of compose tasks.

#include "game/core/util/random_code_manager.h"
#include "game/groups/data/server_group_manager.h"

using enum EGroupResult;

namespace {
using Copies = std::vector<MusicCollaborationData>;

// 3 << 20 is 3,145,728 bytes.
constexpr size_t MostCopiesAtOnce = 500, MostSongBytesAtOnce = 3 << 20;  // well within one write of the backend

std::string PathOf(const MusicCollaborationData& copy) { return "collaboration/" + copy.uniqueId; }

// Draws ids until one is free in this group. An empty memberId makes the teacher's copy, which
// names nobody; otherwise the copy ends up with exactly one member.
MusicCollaborationData CopyFor(const std::string& memberId, MusicCollaborationData copy, const UserGroupBaseData& group) {
    do {
        copy.uniqueId = RandomCodeManager::Instance()->GetRandomGroupTaskId();
    } while (group.IsCollaborationWithId(copy.uniqueId));
    copy.groupId = group.groupId;
    copy.ClearMembers();
    if (!memberId.empty()) copy.AddMember(memberId);
    return copy;
}

// The first always stays. A student whose copy is left out makes it when the group is next opened.
void KeepWhatFitsOneWrite(Copies& copies) {
    // Only the texts of the tracks are counted. A copy's bytes are added before the check, so the
    // one that crosses the limit is left out: of copies with 1 MiB each, three stay, because the
    // fourth brings the sum to 4 MiB. A first copy that is too large by itself stays all the same.
    size_t count = 0, bytes = 0;
    for (const MusicCollaborationData& copy : copies) {
        for (const std::string& track : copy.jsonTrackData) bytes += track.size();
        if (count == MostCopiesAtOnce || (count > 0 && bytes > MostSongBytesAtOnce)) break;
        ++count;
    }
    copies.resize(count);
}

// One entry for each copy, holding its whole node, so that all of them go out in a single write.
StoreChanges Creation(const Copies& copies) {
    StoreChanges changes;
    for (const MusicCollaborationData& copy : copies) {
        StoreChanges node;
        for (const auto& [key, text] : copy.Texts()) node.emplace(key, *text);
        // The teacher's copy is stored without this key. ReadTexts turns a missing key back into
        // an empty text.
        if (!copy.HasMember()) node.erase("memberData");
        changes.emplace(PathOf(copy), StoreValue(node));
    }
    return changes;
}

// Writes 10 of the 18 texts, each under its own path: the member data, the settings and the eight
// tracks. The name, the description and the timestamp in the store aren't touched by a student
// handing in.
StoreChanges Submission(const MusicCollaborationData& copy) {
    StoreChanges changes;
    for (const auto& [key, text] : copy.Texts()) {
        if (key == "memberData" || key.starts_with("json")) changes.emplace(Join(PathOf(copy), "/", key), *text);
    }
    return changes;
}
}  // namespace

// An unknown group yields an empty list here, and null, false or zero in the lookups that follow.
std::vector<CollaborationPtr> ServerGroupManager::GetGroupCollaborations(std::string_view groupId) const {
    const GroupPtr group = GetGroupData(groupId);
    return group ? group->Collaborations() : std::vector<CollaborationPtr>();
}

CollaborationPtr ServerGroupManager::GetGroupCollaboration(std::string_view groupId, std::string_view uniqueId) const {
    const GroupPtr group = GetGroupData(groupId);
    return group ? group->GetCollaborationWithId(uniqueId) : nullptr;
}

bool ServerGroupManager::IsCollaborationExistWithName(std::string_view groupId, std::string_view name) const {
    const GroupPtr group = GetGroupData(groupId);
    return group && group->IsCollaborationWithName(name);
}

int ServerGroupManager::GetCreatedCollaborationCount(std::string_view groupId, std::string_view name,
                                                     EMusicCollaborationType type) const {
    const GroupPtr group = GetGroupData(groupId);
    if (!group) return 0;
    // Copies of students who have left the group aren't counted.
    return std::ranges::count_if(group->Collaborations(), [&](const CollaborationPtr& copy) {
        return copy->name == name && copy->CollaborationType() == type && group->IsMember(copy->GetFirstMemberId());
    });
}

Routine ServerGroupManager::CreateCollaboration(std::string groupId, MusicCollaborationData task) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    // Has to be asked before the reload, which may bring in the very task that an earlier try has
    // written.
    const bool wasKnown = IsCollaborationExistWithName(groupId, task.name);
    co_await Reload(groupId);
    if (!IsDone()) co_return;
    const GroupPtr group = GetGroupData(groupId);
    task.Create(EMusicCollaborationType::StudyComposeTask, EMusicCollaborationEditType::FreeEdit);
    if (const CollaborationPtr namesake = group->GetCollaborationWithName(task.name)) {
        // A namesake is accepted only if this device didn't know it before the reload and its
        // content is the same. The steps after a successful write are then made up for without
        // writing again.
        if (wasKnown || !IsSameTask(*namesake, task)) co_return End(NameTaken);  // else an earlier try's answer was lost
    } else {
        // The teacher's copy goes first, because KeepWhatFitsOneWrite drops copies from the end.
        // RefreshStudyGroupComposerTaskMembers needs it as the model for those left out.
        Copies copies{CopyFor("", task, *group)};
        for (const std::string& member : group->Members()) copies.push_back(CopyFor(member, task, *group));
        co_await WriteCopies(group, std::move(copies));
        co_await ExplainRefusal(groupId);
        if (!IsDone()) co_return;
    }
    // The group holds the task by now, from the reload or from WriteCopies. The saved draft goes
    // last, so a try that fails keeps it.
    AddCreatedCollaboration(*group->GetCollaborationWithName(task.name));
    RemoveSavedCollaboration(groupId, task.name, task.collaborationType);
}

// The parameters are taken by value, since a coroutine may outlive its caller's variables. Only
// copies that fitted and were written enter the group in memory.
Routine ServerGroupManager::WriteCopies(GroupPtr group, Copies copies) {
    KeepWhatFitsOneWrite(copies);
    co_await Write(group, Creation(copies));
    if (!IsDone()) co_return;
    for (const MusicCollaborationData& copy : copies) group->AddCollaboration(copy);
}

// Gives the player a copy of each task that was handed out before they joined. Leaves the job's result as it is.
Routine ServerGroupManager::RefreshStudyGroupComposerTaskMembers(GroupPtr group) {
    const std::string playerId = MyId();
    if (!group->IsMember(playerId)) co_return;
    Copies copies;
    for (const CollaborationPtr& task : group->Collaborations()) {
        // Only a copy without a member, the teacher's, serves as a model.
        if (task->CollaborationType() != EMusicCollaborationType::StudyComposeTask || task->HasMember()) continue;
        if (group->IsCollaborationWithMemberId(task->name, playerId)) continue;
        // The copies made in this loop aren't in the group yet, so a second model of the same name
        // has to be caught here.
        if (std::ranges::count(copies, task->name, &MusicCollaborationData::name) > 0) continue;
        copies.push_back(CopyFor(playerId, *task, *group));
    }
    if (copies.empty()) co_return;
    const EGroupResult before = m_LastResult;
    co_await WriteCopies(group, std::move(copies));
    // The write has changed the result, so the earlier one is put back. A failure shows only in
    // the missing copy, which ModifyCollaborationTracks then reports as Failed.
    End(before);
}

Routine ServerGroupManager::ModifyCollaborationTracks(std::string groupId, MusicCollaborationData copy) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    co_await Reload(groupId);
    if (!IsDone()) co_return;
    const GroupPtr group = GetGroupData(groupId);
    co_await RefreshStudyGroupComposerTaskMembers(group);  // a large task that was handed out anew may have left this one out
    // By its name: a song that has waited on the device also fits a task that was deleted and handed out anew.
    const CollaborationPtr own = group->GetCollaborationOfMember(copy.name, MyId());
    // If the group still has the task, the player merely lacks a copy, and a later try may work.
    // Otherwise the task itself is gone.
    if (!own) co_return End(group->IsCollaborationWithName(copy.name) ? Failed : TaskGone);

    // Changes are made on a second record, so the group's own stays as it was if the write fails.
    MusicCollaborationData handedIn = *own;
    handedIn.jsonMainData = copy.jsonMainData;
    handedIn.jsonTrackData = copy.jsonTrackData;
    // The copied record may carry the old song, already read. Load drops it, so the next Song()
    // reads the new texts.
    handedIn.Load();
    handedIn.SetMemberSubmitted(MyId());
    // Another device may have handed it in since this one's was begun; else it is the same, or known to be gone on with.
    if (own->IsMemberSubmitted() && !IsSameTask(*own, handedIn)) KeepDisplacedSong(*own);
    co_await WriteTo(groupId, Submission(handedIn));
    // A refusal means a deleted task if the group no longer holds this id.
    if (m_LastResult == Refused && !GetGroupCollaboration(groupId, own->uniqueId)) End(TaskGone);
    if (!IsDone()) co_return;
    // Reached only after a successful write; until then the song saved on the device is kept.
    group->AddCollaboration(handedIn);
    RemoveSavedCollaboration(groupId, copy.name, copy.collaborationType);
}

Routine ServerGroupManager::RemoveServerCollaboration(std::string groupId, std::string name) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    co_await Reload(groupId);  // who has joined since has a copy too
    if (!IsDone()) co_return;
    const GroupPtr group = GetGroupData(groupId);
    StoreChanges removals;
    for (const CollaborationPtr& copy : group->Collaborations()) {
        // An entry without a value stands for a removal. All copies of the name, the teacher's
        // included, go in one write.
        if (copy->name == name) removals.emplace(PathOf(*copy), std::nullopt);
    }
    co_await WriteTo(groupId, std::move(removals));
    if (!IsDone()) co_return;
    const std::string_view type = Enum::Name(EMusicCollaborationType::StudyComposeTask);
    // The device's own lists follow only once the backend has removed the task.
    group->RemoveCollaboration(name);
    RemoveCreatedCollaboration(groupId, name, type);
    RemoveSavedCollaboration(groupId, name, type);
}
