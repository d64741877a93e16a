#pragma once

#include <string>
#include <string_view>

#include "game/types/backend_types.h"

// The part of the SaveManager that keeps how a school uses this device. On a classroom (multi-account) device the role and
// the switch for published songs follow the account; on a private one they stay on the device.
class ClassroomSave {
public:
    bool IsMultiAccountEnabled() const;
    void SetMultiAccountEnabled(bool enabled);
    std::string MultiAccountUserName() const;
    void SetMultiAccountUserName(std::string_view userName);

    bool IsStudyGroupTeacherEnabled() const;
    void SetStudyGroupTeacher(bool enabled);
    bool IsStudyGroupStudentEnabled() const;
    void SetStudyGroupStudent(bool enabled);
    bool IsStudyModeEnabled() const { return IsStudyGroupTeacherEnabled() || IsStudyGroupStudentEnabled(); }
    bool IsPrivateStudyMode() const { return IsStudyModeEnabled() && !IsMultiAccountEnabled(); }

    bool IsDisablePublishedSongs() const;
    void SetDisablePublishedSongs(bool enabled);

    bool IsDeveloperCustomSongsEnabled() const;  // always in developer mode
    void SetDeveloperToolCustomSongs(bool enabled);

    // ---- What a classroom device keeps for every account that signs in on it
    bool IsMultiAccountPreserveStudentMode() const;
    void SetMultiAccountPreserveStudentMode(bool enabled);
    bool IsMultiAccountPreserveTeacherMode() const;
    void SetMultiAccountPreserveTeacherMode(bool enabled);
    bool IsMultiAccountPreserveStudyMode() const;  // either
    bool IsMultiAccountPreserveRegionEU() const;
    bool IsMultiAccountPreserveRegionUSA() const;
    bool IsMultiAccountPreserveRegion() const;  // either
    void SetMultiAccountPreserveRegion(EUserCountry region);

    // ---- The study groups' own documents
    std::string GetSavedCollaborations() const;
    void SetSavedCollaborations(std::string_view value);
    std::string GetCreatedCollaborations() const;
    void SetCreatedCollaborations(std::string_view value);
    std::string GetSavedTeacherTasksCompleteSong() const;
    void SetSavedTeacherTasksCompleteSong(std::string_view value);
    std::string GetSavedTeacherTasksPractice() const;
    void SetSavedTeacherTasksPractice(std::string_view value);
    std::string GetUnsentTaskResults() const;
    void SetUnsentTaskResults(std::string_view value);
};
