/*
 * Shows a student's task and starts it on demand. Both kinds store what OnPlay will need, then
 * fill the shared fields through ShowTask. A practice task starts its run in a routine behind the
 * scene fader, while a song task notes the way back and hands over to the choice of the song's
 * pack.
 */
#include "game/groups/pop_ups/student_task_pop_ups.h"

#include "engine/interface/text.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/pop_ups/task_fields.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/outreach/in_app_message_pop_up.h"
#include "game/practice/screen/practice_mode_pop_up.h"

COMPONENT(StudentTaskPopUp, GroupPopUp, textName, textDescription)
COMPONENT(AccessStudyGroupTaskPracticePopUp, StudentTaskPopUp, OnPlay)
COMPONENT(AccessStudyGroupTaskCompleteSongPopUp, StudentTaskPopUp, OnPlay)

void StudentTaskPopUp::ShowTask(const std::string& name, const std::string& description) {
    textName->SetText(name);
    textDescription->Show(description);
    Open();
}

// ---- A practice task

void AccessStudyGroupTaskPracticePopUp::ShowPopUp(const TeacherTaskPracticeData& taskData, int runNumber) {
    m_Task = taskData;
    m_RunNumber = runNumber;
    ShowTask(taskData.name, taskData.description);
}

void AccessStudyGroupTaskPracticePopUp::OnPlay() {
    // The pop-up stays open while the fader covers it, so the handle is what keeps a second press
    // from starting Play twice.
    if (IsOpen() && !m_Playing.IsRunning()) m_Playing = Play();
}

Routine AccessStudyGroupTaskPracticePopUp::Play() {
    const UserGroupsScreen& screen = *UserGroupsScreen::Instance();
    // The results are tied to this run, group and task before the run can start.
    ServerStudyGroupManager::Instance()->ActivateStudentPracticeRunResults(
        {.runNumber = m_RunNumber, .groupId = screen.CurrentGroupId(), .taskUniqueId = m_Task.uniqueId});
    // Waiting for the cover first hides the closing and the change of screen.
    co_await SceneFader::Instance()->Cover();
    ForceClose();
    GameController::Instance()->wayBack = {.to = EWayBack::StudentPractice};
    PracticeModePopUp::Instance()->ShowPopUp(m_Task);
    PracticeModePopUp::Instance()->OnPlay();
}

// ---- A song task

void AccessStudyGroupTaskCompleteSongPopUp::ShowPopUp(int songId, const std::string& taskName,
                                                      const std::string& taskDescription) {
    m_SongId = songId;
    ShowTask(taskName, taskDescription);
}

void AccessStudyGroupTaskCompleteSongPopUp::OnPlay() {
    if (!IsOpen()) return;
    // A song without a name is taken as gone. This is checked before the way back is noted, so the
    // hub isn't told to reopen the list.
    if (TeacherTaskCompleteSongData{.songId = m_SongId}.SongName().empty()) {
        Close();
        return ShowFailure(EGroupResult::TaskGone);
    }
    UserGroupsScreen& screen = *UserGroupsScreen::Instance();
    // The group is read while the screen is still open on it.
    previousGroupId = screen.CurrentGroupId();
    isReturnToTaskList = true;
    ForceClose();
    screen.Close(true);
    InAppMessagePopUp::Instance()->OnChooseSongPack(m_SongId);
}
