/*
 * Runs the jobs that read, make, join, change and delete groups on the backend, and keeps the
 * loaded records in step with it. A job awaits Begin, raises m_IsOccupied for its scope, and then
 * goes through ReadGroup or Write, whose outcome ends up in m_LastResult by way of End. Changes to
 * a loaded group go through WriteTo, which reads the group again when the backend refuses, so that
 * a deleted group drops out of m_BaseGroups. Lookups go through BaseGroups, which hides the
 * records while another player is signed in.
 */
#include "game/groups/data/server_group_manager.h"

#include "backend/core/group_code.h"
#include "backend/core/name_rule.h"
#include "game/backend/awaited_answer.h"
#include "game/backend/server_manager.h"
#include "game/core/util/random_code_manager.h"

ENUM(EGroupResult, Done, Failed, Refused, NameTaken, GroupGone, TaskGone)
COMPONENT(ServerGroupManager, ServerDatabaseActionManager)

using enum EGroupResult;

namespace {
// Bounds the draws of CreateValidGroupId. After five taken codes the code stays empty and
// CreateGroup ends as Failed.
constexpr int MostCodeDraws = 5;

// Null where the node has no groupId, as an empty one hasn't. ReadGroup takes that for a group
// that is gone.
GroupPtr Parse(Json groupNode) {
    const auto group = std::make_shared<UserGroupBaseData>();
    group->Load(groupNode);
    return group->groupId.empty() ? nullptr : group;
}
}  // namespace

// The backend makes a group only under the key that it finds for the name itself.
std::string ServerGroupManager::SanitizeServerPath(std::string_view name) { return BackendParts::NameRule::GroupKey(name); }

// Empty where no user id is known. BaseGroups reads that as a lost sign-in and not as another
// player.
std::string ServerGroupManager::MyId() { return ServerManager::Instance()->GetMyUserId().value_or(""); }

// ---- Loading

void ServerGroupManager::ReadDatabase() {
    // Must come first: a change of player restarts the read, and the next line would otherwise see
    // the former player's as done.
    FollowPlayer();
    // Not awaited. CatchUp waits for its turn in Begin and may go on after this method has
    // returned.
    if (IsDatabaseReadDone()) CatchUp();  // as a first read does at its end
    ServerDatabaseActionManager::ReadDatabase();
}

void ServerGroupManager::OnReadDatabaseSuccess() {
    m_BaseGroups.clear();
    for (const auto [key, groupNode] : m_MainDataSnapshot->Root()) {
        if (const GroupPtr group = Parse(groupNode)) m_BaseGroups.push_back(group);
    }
    m_MainDataSnapshot.emplace();  // a class's songs are megabytes
    // All groups are fresh at this point, which is what the call without a groupId needs.
    KeepSongsOfGoneTasks();
    CatchUp();
}

// Makes the read count as not done, so that a later ReadDatabase tries again.
void ServerGroupManager::OnReadDatabaseFailure() { RestartDatabaseRead(); }

void ServerGroupManager::FollowPlayer() {
    Init();
    // The exchange stores the new id and compares the old one: going from "a" to "b" forgets the
    // groups once, and the next call finds "b" on both sides. Without a connection nothing is
    // compared or stored, so the last player's groups stay.
    if (IsConnected() && std::exchange(m_PlayerId, MyId()) != MyId()) ForgetPlayer();
}

void ServerGroupManager::ForgetPlayer() {
    m_BaseGroups.clear();
    RestartDatabaseRead();
}

// Nothing waits at this level. ServerStudyGroupManager overrides it to send the results of a
// student's runs.
Routine ServerGroupManager::SendWhatWaits() { co_return; }

Routine ServerGroupManager::CatchUp() {
    co_await Begin();
    // Raised after Begin and not before, since Begin waits for this flag to fall and the job would
    // wait for itself. It falls at whichever co_return the job leaves by.
    const RaisedFlag occupied(m_IsOccupied);
    co_await SendWhatWaits();
}

Routine ServerGroupManager::LoadStudyGroupData(std::string groupId) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    // Sent before the reload, so that the record read next already has the results.
    co_await SendWhatWaits();
    co_await Reload(groupId);
    if (!IsDone()) co_return;
    KeepSongsOfGoneTasks(groupId);
    co_await RefreshStudyGroupComposerTaskMembers(m_BaseGroups.back());
}

// Where it is Done, the group is the last of the loaded ones.
Routine ServerGroupManager::ReadGroup(std::string groupKey) {
    // JoinGroup passes on the key that the backend gave for a code, and an empty one means that no
    // group has it.
    if (groupKey.empty()) co_return End(GroupGone);
    OnReadDatabase(m_MainDatabaseRef, groupKey);
    co_await WhileBusy();
    // A denied read counts as an answer: the group is deleted or the player no longer belongs to
    // it. Other failures say nothing about the group, so the loaded record stays.
    const bool isDenied = LastOutcome() == Outcome::Denied;
    if (LastOutcome() != Outcome::Done && !isDenied) co_return End(Failed);

    // The exchange leaves the member empty, while the snapshot taken out lives until Parse is
    // through with it.
    const GroupPtr group = isDenied ? nullptr : Parse(std::exchange(m_ExtraDataSnapshot, {}).Root());
    Keep(groupKey, group);
    End(group ? Done : GroupGone);
}

// In place of the one that has had its name.
void ServerGroupManager::Keep(std::string_view groupKey, const GroupPtr& group) {
    // Compared by key and not by id, so a group made anew under an old name pushes out its
    // predecessor. With a null group this removal is all that happens.
    std::erase_if(m_BaseGroups, [&](const GroupPtr& known) { return SanitizeServerPath(known->name) == groupKey; });
    if (group) m_BaseGroups.push_back(group);
}

Routine ServerGroupManager::Reload(std::string groupId) {
    const GroupPtr known = GetGroupData(groupId);
    if (!known) co_return EndWithoutGroup();
    co_await ReadGroup(SanitizeServerPath(known->name));
    if (IsDone() && !GetGroupData(groupId)) End(GroupGone);  // another group has its name now
}

Routine ServerGroupManager::CheckStudyGroupExist(std::string groupId) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    // Without changes Write still sends the groupId. If the backend refuses that, WriteTo reads
    // the group again and drops it where it is gone.
    co_await WriteTo(groupId, {});
}

// ---- The loaded groups

const std::vector<GroupPtr>& ServerGroupManager::BaseGroups() const {
    // Static because the method returns a reference.
    static const std::vector<GroupPtr> none;
    const std::string playerId = MyId();
    return playerId.empty() || playerId == m_PlayerId ? m_BaseGroups : none;  // never those of the pupil before
}

GroupPtr ServerGroupManager::GetGroupData(std::string_view groupId) const {
    const std::vector<GroupPtr>& groups = BaseGroups();
    const auto group = std::ranges::find(groups, groupId, &UserGroupBaseData::groupId);
    return group == groups.end() ? nullptr : *group;
}

GroupPtr ServerGroupManager::GetGroupByName(std::string_view groupName) const {
    const std::vector<GroupPtr>& groups = BaseGroups();
    const auto group = std::ranges::find(groups, groupName, &UserGroupBaseData::name);
    return group == groups.end() ? nullptr : *group;
}

bool ServerGroupManager::IsExistGroupMemberInGroupId(std::string_view groupId, std::string_view playerId) const {
    const GroupPtr group = GetGroupData(groupId);
    return group && group->IsMember(playerId);
}

// ---- Making, joining and removing

Routine ServerGroupManager::CreateGroup(std::string groupName, std::string groupDescription) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    IsExistDatabaseChildPath(m_MainDatabaseRef, SanitizeServerPath(groupName));
    co_await WhileBusy();
    if (LastOutcome() != Outcome::Done) co_return End(Failed);
    // Here ReturnBoolean holds the answer to the path check. It has to be read before End
    // overwrites it with the job's own result.
    if (ReturnBoolean()) {
        co_await EndAtTakenName(groupName);
        co_return;
    }

    const auto group = std::make_shared<UserGroupBaseData>();
    co_await CreateValidGroupId(&group->groupId);
    if (group->groupId.empty()) co_return End(Failed);
    group->ownerId = MyId();
    group->name = groupName;
    group->description = groupDescription;
    const StoreChanges head{{"ownerId", group->ownerId}, {"name", groupName}, {"description", groupDescription}};
    co_await Write(group, head);
    if (IsDone()) Keep(SanitizeServerPath(groupName), group);
}

// Where the answer to an earlier try was lost, the name is taken by the very group that is asked for.
Routine ServerGroupManager::EndAtTakenName(std::string groupName) {
    // Looked up before ReadGroup puts a new record in its place; afterwards nobody could tell
    // whether the group was known.
    const GroupPtr known = GetGroupByName(groupName);
    co_await ReadGroup(SanitizeServerPath(groupName));
    if (m_LastResult == Failed) co_return;
    const GroupPtr group = GetGroupByName(groupName);
    // A player's own group that was already loaded is a real clash and ends as NameTaken. An own
    // group that wasn't loaded comes from the earlier try and ends as Done.
    const bool wasKnown = known && group && known->groupId == group->groupId;
    End(group && group->ownerId == MyId() && !wasKnown ? Done : NameTaken);
}

Routine ServerGroupManager::CreateValidGroupId(std::string* code) {
    for (int draw = 0; draw < MostCodeDraws && IsConnected(); ++draw) {
        const std::string drawn = RandomCodeManager::Instance()->GetRandomGroupId();
        const AwaitedAnswer isFree;
        ServerManager::Instance()->Client().Call("isCodeFree", {{"code", drawn}}, isFree);
        co_await isFree.Arrival();
        // Without an answer the code stays empty, which CreateGroup takes as Failed.
        if (!isFree->IsDone()) co_return;
        if (isFree->value.Root().AsBool() != true) continue;
        *code = drawn;
        co_return;
    }
}

Routine ServerGroupManager::JoinGroup(std::string groupId) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    if (!BackendParts::IsGroupCode(groupId)) co_return End(GroupGone);
    if (!IsConnected()) co_return End(Failed);
    const std::string playerId = MyId();
    // Noted before ReadGroup loads the record anew, to tell a second join from one whose answer
    // was lost.
    const bool wasMember = IsExistGroupMemberInGroupId(groupId, playerId);
    const AwaitedAnswer opened;
    ServerManager::Instance()->Client().Call("openGroup", {{"code", groupId}}, opened);
    co_await opened.Arrival();
    if (!opened->IsDone()) co_return End(Failed);
    const std::string key(opened->value.Root().Text());
    co_await ReadGroup(key);
    if (!IsDone()) co_return;

    const GroupPtr group = m_BaseGroups.back();
    if (!group->IsMember(playerId)) {
        const StoreChanges membership{{"members/" + playerId, ""}};
        // WriteTo finds the group by its id, which works because ReadGroup has just added it to
        // the loaded ones.
        co_await WriteTo(groupId, membership);
        if (!IsDone()) co_return;
        group->AddMember(playerId);
    } else if (wasMember) {  // else the answer to an earlier try was lost
        co_return End(NameTaken);
    }

    // Only a member sees the tasks. What fails from here on is made up for when the group is opened.
    co_await ReadGroup(key);
    if (IsDone()) co_await RefreshStudyGroupComposerTaskMembers(m_BaseGroups.back());
    End(Done);
}

Routine ServerGroupManager::DeleteGroup(std::string groupId) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    // May be null. WriteTo then ends as GroupGone or Failed, so the name is read below just where
    // there is a group.
    const GroupPtr group = GetGroupData(groupId);
    co_await WriteTo(groupId, {});  // a removal can't say which group is meant
    if (IsDone()) {
        RemoveData(m_MainDatabaseRef, SanitizeServerPath(group->name));
        co_await WhileBusy();
        EndWith(LastOutcome());
    }
    // A group that is already gone is what was asked for, so GroupGone goes on to the local
    // cleanup and ends as Done.
    if (!IsDone() && m_LastResult != GroupGone) co_return;
    std::erase(m_BaseGroups, GetGroupData(groupId));
    RemoveCreatedCollaborations(groupId);
    End(Done);
}

Routine ServerGroupManager::RemoveFromGroup(std::string groupId, std::string playerId) {
    co_await Begin();
    const RaisedFlag occupied(m_IsOccupied);
    if (playerId.empty()) co_return End(Failed);  // the path would be that of all members
    // An empty optional removes the node, where a text would set it.
    const StoreChanges removal{{"members/" + playerId, std::nullopt}};
    co_await WriteTo(groupId, removal);
    if (const GroupPtr group = GetGroupData(groupId); group && IsDone()) group->RemoveMember(playerId);
}

// ---- The steps of a job

Routine ServerGroupManager::Begin() {
    co_await WhileOccupiedOrBusy();
    FollowPlayer();
    // The result until something better is known: a job that returns early without calling End
    // counts as Failed.
    End(Failed);
}

Routine ServerGroupManager::Write(GroupPtr group, StoreChanges changes) {
    const std::string key = SanitizeServerPath(group->name);
    if (key.empty()) co_return End(Failed);
    // Goes along with the changes so that the backend can refuse them where the name now belongs
    // to another group.
    changes.emplace("groupId", group->groupId);
    PushData(m_MainDatabaseRef, key, std::move(changes));
    co_await WhileBusy();
    EndWith(LastOutcome());
}

Routine ServerGroupManager::WriteTo(std::string groupId, StoreChanges changes) {
    const GroupPtr group = GetGroupData(groupId);
    if (!group) co_return EndWithoutGroup();
    co_await Write(group, std::move(changes));
    co_await ExplainRefusal(groupId);
}

Routine ServerGroupManager::ExplainRefusal(std::string groupId) {
    if (m_LastResult != Refused) co_return;
    co_await Reload(groupId);
    // Reload has overwritten the result. If the group is still there, the refusal had another
    // reason and is put back; otherwise Reload's GroupGone or Failed stands.
    if (IsDone()) End(Refused);
}

void ServerGroupManager::End(EGroupResult result) {
    m_LastResult = result;
    m_ReturnBoolean = result == Done;
}

// Only once the groups have been read, a missing one is gone.
void ServerGroupManager::EndWithoutGroup() { End(IsConnected() && IsDatabaseReadDone() ? GroupGone : Failed); }

void ServerGroupManager::EndWith(Outcome outcome) {
    if (outcome == Outcome::Denied) return End(Refused);
    End(outcome == Outcome::Done ? Done : Failed);
}
