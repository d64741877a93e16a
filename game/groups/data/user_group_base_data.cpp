/*
 * Builds a group from one JSON node and then answers questions about its members, compose copies
 * and tasks. Load fills the plain fields first, since both task loaders copy groupId into what
 * they make, and sorts last, since they append in the order of the node. It appends to the lists
 * without clearing them, so it is meant for a fresh object. The look-ups scan the lists and hand
 * out shared pointers, so a caller sees later changes to what it holds.
 */
#include "game/groups/data/user_group_base_data.h"

#include "engine/data/numbers.h"
#include "engine/data/reflection.h"
#include "game/core/util/text_utils.h"

namespace {
// A value without text becomes "", and NumberOf turns whatever ParseInt rejects into 0, so one bad
// field doesn't stop the loading.
std::string TextOf(Json value) { return value.AsText().value_or(""); }
int NumberOf(Json value) { return Numbers::ParseInt(TextOf(value)).value_or(0); }
}  // namespace

void UserGroupBaseData::Load(Json groupNode) {
    groupId = TextOf(groupNode["groupId"]);
    ownerId = TextOf(groupNode["ownerId"]);
    name = TextOf(groupNode["name"]);
    description = TextOf(groupNode["description"]);
    // The keys are the player ids; the values are ignored.
    for (const auto [playerId, unused] : groupNode["members"]) m_Members.emplace_back(playerId);
    for (const auto [uniqueId, copyNode] : groupNode["collaboration"]) {
        const auto copy = std::make_shared<MusicCollaborationData>();
        copy->ReadTexts(copyNode);
        copy->uniqueId = uniqueId;  // a student writes both, and only the key is the copy's own
        m_Collaborations.push_back(copy);
    }
    LoadSongTasks(groupNode["taskCompleteSong"], groupNode["taskCompleteSongInfo"]);
    for (const auto [uniqueId, taskNode] : groupNode["taskPractice"]) LoadPracticeTask(uniqueId, taskNode);
    SortTasks();
}

// Both nodes share their keys: times gives the timestamp for a song id, infos the description
// under the same key. A key that is no number is passed over, and a timestamp that can't be read
// becomes 0.
void UserGroupBaseData::LoadSongTasks(Json times, Json infos) {
    for (const auto [key, ticks] : times) {
        const auto songId = Numbers::ParseInt(key);
        if (!songId) continue;
        songTasks.push_back(std::make_shared<TeacherTaskCompleteSongData>(TeacherTaskCompleteSongData{
            .groupId = groupId,
            .songId = *songId,
            .description = TextOf(infos[key]["description"]),
            .timestamp = ticks.AsInteger().value_or(0),
        }));
    }
}

// The content is JSON stored as text inside the node, so it is parsed on its own. The ids are set
// after that, because the key and the group decide them, whatever the text says.
void UserGroupBaseData::LoadPracticeTask(std::string_view uniqueId, Json taskNode) {
    if (!taskNode["contentData"]) return;
    auto task = FromJson<TeacherTaskPracticeData>(taskNode["contentData"].Text(), "contentData");
    if (!task) return;
    task->uniqueId = uniqueId;
    task->groupId = groupId;
    task->MendTempo();
    for (const auto [playerId, results] : taskNode["results"]) {
        for (const auto [resultId, result] : results) {
            const auto seconds = Numbers::ParseFloat(TextUtils::SanitizeDecimalNumber(TextOf(result["playTime"])));
            // Two results of one student with the same run leave the later one, since
            // AddStudentResult replaces. A run that can't be read is entered as 0, below the first
            // real run.
            task->AddStudentResult({.playerId = std::string(playerId),
                                    .runNumber = NumberOf(result["run"]),
                                    .mistakes = NumberOf(result["mistakes"]),
                                    .playTime = seconds.value_or(0),
                                    .practiceRunId = TextOf(result["practiceRunId"])});
        }
    }
    practiceTasks.push_back(std::make_shared<TeacherTaskPracticeData>(std::move(*task)));
}

// The sort is stable, so tasks with equal timestamps keep their order.
void UserGroupBaseData::SortTasks() {
    SortNewestFirst(songTasks);
    SortNewestFirst(practiceTasks);
}

PracticeTaskPtr UserGroupBaseData::GetPracticeTask(std::string_view uniqueId) const {
    const auto task = std::ranges::find(practiceTasks, uniqueId, &TeacherTaskPracticeData::uniqueId);
    return task == practiceTasks.end() ? nullptr : *task;
}

// ---- Members

bool UserGroupBaseData::IsMember(std::string_view playerId) const {
    return std::ranges::find(m_Members, playerId) != m_Members.end();
}

// Adding doesn't look for a duplicate, while removing erases every equal entry.
void UserGroupBaseData::AddMember(std::string playerId) { m_Members.push_back(std::move(playerId)); }
void UserGroupBaseData::RemoveMember(std::string_view playerId) { std::erase(m_Members, std::string(playerId)); }

// ---- Compose tasks

CollaborationPtr UserGroupBaseData::GetCollaborationWithId(std::string_view uniqueId) const {
    const auto copy = std::ranges::find(m_Collaborations, uniqueId, &MusicCollaborationData::uniqueId);
    return copy == m_Collaborations.end() ? nullptr : *copy;
}

// A copy without a member wins at once, wherever it stands; the first match is only the fallback.
// With copies for Ann, Ben and nobody the third is returned, with Ann and Ben alone it is Ann's.
CollaborationPtr UserGroupBaseData::GetCollaborationWithName(std::string_view taskName) const {
    CollaborationPtr first;
    for (const CollaborationPtr& copy : m_Collaborations) {
        if (copy->name != taskName) continue;
        if (!copy->HasMember()) return copy;
        if (!first) first = copy;
    }
    return first;
}

CollaborationPtr UserGroupBaseData::GetCollaborationOfMember(std::string_view taskName, std::string_view memberId) const {
    const auto copy = std::ranges::find_if(m_Collaborations, [&](const CollaborationPtr& each) {
        return each->name == taskName && each->IsPlayerBelongsToMembers(memberId);
    });
    return copy == m_Collaborations.end() ? nullptr : *copy;
}

bool UserGroupBaseData::IsCollaborationWithMemberId(std::string_view taskName, std::string_view memberId) const {
    return GetCollaborationOfMember(taskName, memberId) != nullptr;
}

// A known copy is overwritten in place, so it keeps its position and those who hold its pointer
// see the new content.
void UserGroupBaseData::AddCollaboration(MusicCollaborationData copy) {
    if (const CollaborationPtr known = GetCollaborationWithId(copy.uniqueId)) {
        *known = std::move(copy);
    } else {
        m_Collaborations.push_back(std::make_shared<MusicCollaborationData>(std::move(copy)));
    }
}

void UserGroupBaseData::RemoveCollaboration(std::string_view taskName) {
    std::erase_if(m_Collaborations, [taskName](const CollaborationPtr& copy) { return copy->name == taskName; });
}
