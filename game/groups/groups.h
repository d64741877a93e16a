/*
 * Gives the group managers and pop-ups a small base whose virtual methods return null or do
 * nothing until a derived class overrides them. Groups and songs are only declared here, so code
 * that includes this needs neither of their full definitions. Callers have to expect null from
 * each method that returns a pointer.
 */
#pragma once

#include <string>
#include "game/core/stand_in.h"
#include "game/types/group_types.h"

class UserGroupBaseData;
struct SequencerSong;

class ServerGroupManager : public ResidentStandIn<ServerGroupManager> {
public:
    // Null means that there is no such song.
    virtual const SequencerSong* GetGroupCollaboration(std::string_view /*groupId*/, std::string_view /*uniqueId*/) const {
        return nullptr;
    }
    virtual const SequencerSong* GetCreatedCollaboration(std::string_view /*groupId*/, std::string_view /*name*/,
                                                         std::string_view /*typeName*/) const {
        return nullptr;
    }
};

class ServerStudyGroupManager : public ResidentStandIn<ServerStudyGroupManager> {
public:
    bool isOccupied = false;
    struct {
        std::string groupId;
    } studentPracticeRunResults;

    bool IsOccupied() const { return isOccupied; }
    virtual UserGroupBaseData* GetGroupData(const std::string& /*groupId*/) { return nullptr; }
    virtual void CheckStudyGroupExist(UserGroupBaseData*) {}  // occupied until the backend has answered
    virtual void ReadDatabase() {}
    bool IsDatabaseReadDone() const { return false; }
    bool IsBusy() const { return false; }
    virtual void PushStudentResultsTaskPractice() {}
    virtual void RestartDatabaseRead() {}
};

class AccessStudyGroupTaskCompleteSongPopUp : public StandIn<AccessStudyGroupTaskCompleteSongPopUp> {
public:
    bool isReturnToTaskList = false;
    std::string previousGroupId;
};

// A teacher's pop-up for a task to compose; it stays active while the song is in the composer.
template <class T>
class CollaborationPopUpStandIn : public StandIn<T> {
public:
    // IsActive isn't virtual and reads just this flag, so whoever opens or leaves the pop-up has
    // to set it.
    bool isActive = false;

    bool IsActive() const { return isActive; }
    virtual const SequencerSong* Song() const { return nullptr; }
    virtual void ReturnFromComposer() {}
};
// Each pop-up passes itself as T, so the two have separate StandIn bases and share no state
// through them.
class CreateMusicCollaborationPopUp : public CollaborationPopUpStandIn<CreateMusicCollaborationPopUp> {};
class EditMusicCollaborationPopUp : public CollaborationPopUpStandIn<EditMusicCollaborationPopUp> {};
