#include "game/core/save/classroom_save.h"

#include "game/core/context/tuner.h"
#include "game/core/save/saved.h"

std::string ClassroomSave::MultiAccountUserName() const { return Saved("MultiAccountUserName").Text(); }
void ClassroomSave::SetMultiAccountUserName(std::string_view userName) { Saved("MultiAccountUserName").Set(userName); }
bool ClassroomSave::IsMultiAccountEnabled() const { return Saved("MultiAccountEnabled").Flag(); }
void ClassroomSave::SetMultiAccountEnabled(bool enabled) { Saved("MultiAccountEnabled").Set(enabled); }

bool ClassroomSave::IsStudyGroupTeacherEnabled() const { return Saved("StudyGroupTeacherEnabled").Flag(); }
void ClassroomSave::SetStudyGroupTeacher(bool enabled) { Saved("StudyGroupTeacherEnabled").Set(enabled); }
bool ClassroomSave::IsStudyGroupStudentEnabled() const { return Saved("StudyGroupStudentEnabled").Flag(); }
void ClassroomSave::SetStudyGroupStudent(bool enabled) { Saved("StudyGroupStudentEnabled").Set(enabled); }
bool ClassroomSave::IsDisablePublishedSongs() const { return Saved("DisablePublishedSongs").Flag(); }
void ClassroomSave::SetDisablePublishedSongs(bool enabled) { Saved("DisablePublishedSongs").Set(enabled); }

bool ClassroomSave::IsDeveloperCustomSongsEnabled() const {
    return Tuner::Instance()->debugDeveloperMode || Saved("DeveloperCustomSongsEnabled").Flag();
}

void ClassroomSave::SetDeveloperToolCustomSongs(bool enabled) { Saved("DeveloperCustomSongsEnabled").Set(enabled); }

bool ClassroomSave::IsMultiAccountPreserveStudentMode() const { return Saved("MultiAccountPreserveStudentMode").Flag(); }
void ClassroomSave::SetMultiAccountPreserveStudentMode(bool enabled) { Saved("MultiAccountPreserveStudentMode").Set(enabled); }
bool ClassroomSave::IsMultiAccountPreserveTeacherMode() const { return Saved("MultiAccountPreserveTeacherMode").Flag(); }
void ClassroomSave::SetMultiAccountPreserveTeacherMode(bool enabled) { Saved("MultiAccountPreserveTeacherMode").Set(enabled); }

bool ClassroomSave::IsMultiAccountPreserveStudyMode() const {
    return IsMultiAccountPreserveStudentMode() || IsMultiAccountPreserveTeacherMode();
}

bool ClassroomSave::IsMultiAccountPreserveRegionEU() const { return Saved("MultiAccountPreserveRegionEU").Flag(); }
bool ClassroomSave::IsMultiAccountPreserveRegionUSA() const { return Saved("MultiAccountPreserveRegionUSA").Flag(); }

bool ClassroomSave::IsMultiAccountPreserveRegion() const {
    return IsMultiAccountPreserveRegionEU() || IsMultiAccountPreserveRegionUSA();
}

void ClassroomSave::SetMultiAccountPreserveRegion(EUserCountry region) {
    if (region == EUserCountry::Europe) Saved("MultiAccountPreserveRegionEU").Set(true);
    if (region == EUserCountry::USA) Saved("MultiAccountPreserveRegionUSA").Set(true);
}

std::string ClassroomSave::GetSavedCollaborations() const { return Saved("SavedCollaborations").Text(); }
void ClassroomSave::SetSavedCollaborations(std::string_view value) { Saved("SavedCollaborations").Set(value); }
std::string ClassroomSave::GetCreatedCollaborations() const { return Saved("CreatedCollaborations").Text(); }
void ClassroomSave::SetCreatedCollaborations(std::string_view value) { Saved("CreatedCollaborations").Set(value); }
std::string ClassroomSave::GetSavedTeacherTasksCompleteSong() const { return Saved("SavedTeacherTasksCompleteSong").Text(); }
void ClassroomSave::SetSavedTeacherTasksCompleteSong(std::string_view value) {
    Saved("SavedTeacherTasksCompleteSong").Set(value);
}
std::string ClassroomSave::GetSavedTeacherTasksPractice() const { return Saved("SavedTeacherTasksPractice").Text(); }
void ClassroomSave::SetSavedTeacherTasksPractice(std::string_view value) { Saved("SavedTeacherTasksPractice").Set(value); }
std::string ClassroomSave::GetUnsentTaskResults() const { return Saved("UnsentTaskResults").Text(); }
void ClassroomSave::SetUnsentTaskResults(std::string_view value) { Saved("UnsentTaskResults").Set(value); }
