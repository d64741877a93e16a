/*
 * Makes a task from a group, a song and a description, and either hands it out or keeps it as a
 * saved one. Both ways of opening go through ShowNewTaskFromTemplate, which stores the group and
 * song that Task() later joins with the text as it then stands. Both routines end in Finish,
 * except that a failed hand-out goes to OnFailure.
 */
#include "game/groups/pop_ups/create_study_group_task_complete_song_pop_up.h"

#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/screen/user_groups_screen.h"

COMPONENT(CreateStudyGroupTaskCompleteSongPopUp, GroupPopUp, textSongName, inputDescription, OnSubmit, OnSave)

void CreateStudyGroupTaskCompleteSongPopUp::ShowPopUp(std::string groupId, int songId) {
    ShowNewTaskFromTemplate({.groupId = std::move(groupId), .songId = songId});
}

void CreateStudyGroupTaskCompleteSongPopUp::ShowNewTaskFromTemplate(const TeacherTaskCompleteSongData& templateData) {
    m_GroupId = templateData.groupId;
    m_SongId = templateData.songId;
    textSongName->SetText(templateData.SongName());
    inputDescription->SetText(templateData.description);
    Open();
}

TeacherTaskCompleteSongData CreateStudyGroupTaskCompleteSongPopUp::Task() const {
    return {.groupId = m_GroupId, .songId = m_SongId, .description = inputDescription->GetText()};
}

Routine CreateStudyGroupTaskCompleteSongPopUp::SubmitAction() {
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    const Waiting waiting;
    co_await groups.CreateTeacherTaskCompleteSong(m_GroupId, m_SongId, inputDescription->GetText());
    // The copy is saved after this check, so a hand-out that is reported as failed stores none.
    if (!groups.ReturnBoolean()) co_return OnFailure(groups.LastResult());
    co_await groups.SaveMyTeacherTaskCompleteSong(Task());
    Finish();
}

Routine CreateStudyGroupTaskCompleteSongPopUp::OnSaveAction() {
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    const Waiting waiting(false);
    groups.AddSavedTeacherTaskCompleteSong(Task());
    co_await groups.SaveMyTeacherTaskCompleteSong(Task());
    Finish();
}

// The list opens where the new task is.
void CreateStudyGroupTaskCompleteSongPopUp::Finish() {
    // The difficulty comes from the task itself. Without a groups' screen there is no list to
    // switch, and the pop-up just closes.
    if (const auto screen = UserGroupsScreen::Instance()) screen->OnTaskTypeSelectedSong(Task().Difficulty());
    Close();
}
