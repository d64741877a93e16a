/*
 * Builds a practice task from typed text and the settings that PracticeModeManager holds. A new
 * task first offers only the way to the practice screen; OpenPreviousTask comes back from there
 * and writes a summary of the exercise into the description. Saving, handing out and storing a
 * template check the fields first, then build the task through Task(). The group, the task's id
 * and the visited flag are set at opening and outlast the trip to the practice screen.
 */
#include "game/groups/pop_ups/create_study_group_task_practice_pop_up.h"

#include "engine/data/content.h"
#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/random_code_manager.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/pop_ups/task_fields.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/practice/screen/practice_mode_pop_up.h"

COMPONENT(CreateStudyGroupTaskPracticePopUp, GroupPopUp, maxAmountOfRuns, inputName, inputAmountOfRuns, inputDescription,
          textWarningMessage, parentButtonCreate, parentButtonEdit, parentButtonSave, parentButtonSubmit,
          parentButtonAdminSaveTemplate, OnButtonCreate, OnNameInputChange, OnAmountOfRunsInputChange, OnButtonSave,
          OnButtonSubmit, OnButtonAdminSaveTemplate)

namespace {
// Each entry brings its own trailing comma, so entries can be added or left out freely; the time
// signature closes the summary without one.
std::string Entry(std::string_view caption, std::string_view value) {
    return Join(Content::Text(Join("groups/CreateStudyGroupTaskPracticePopUp/Summary/", caption)), value, ", ");
}

std::string ThemeOptions(const PracticeOptions& chosen) {
    switch (chosen.CurrentGameType()) {
        case ELevelType::Stairs:
            return Entry("ScaleNoteAmount", std::to_string(chosen.CurrentScaleNoteAmount())) +
                   Entry("ScaleNoteType", chosen.GetScaleNoteTypeDescription());
        case ELevelType::Melody: return Entry("Pattern", chosen.GetMelodyPresetDescription());
        case ELevelType::Interval:
            return Entry("Progression", chosen.GetIntervalPresetDescription()) +
                   Entry("IntervalDegree", chosen.GetIntervalDegreeDescription());
        case ELevelType::Chord: return Entry("Progression", chosen.GetChordPresetDescription());
        // Other types have no options of their own to list, and add no stray comma either.
        default: return "";
    }
}

std::string PracticeSettingsDescription() {
    const PracticeOptions& chosen = *PracticeModeManager::Instance();
    std::string text = Entry("Theme", chosen.GetGameTypeDescription());
    text += Entry("Difficulty", Enum::Name(chosen.CurrentDifficulty())) + ThemeOptions(chosen);
    if (chosen.CurrentGameType() != ELevelType::RiverMelody) {
        text += Join(chosen.GetScaleDescription(), " ", NoteManager::GetScaleKeySimpleText(chosen.CurrentScaleKey()), ", ");
    }
    return text + PracticeOptions::GetTimeSignatureDescription(chosen.CurrentTimeSignature());
}
}  // namespace

// ---- Opening

void CreateStudyGroupTaskPracticePopUp::Prepare() {
    // The groups' screen must exist here, since its open group becomes the task's group.
    m_GroupId = UserGroupsScreen::Instance()->CurrentGroupId();
    // An empty id tells OnSaveAction to draw a new one.
    m_UniqueTaskId.clear();
    m_IsVisitedPracticeScreen = false;
    inputName->Reset("");
    inputAmountOfRuns->Reset("");
    inputDescription->SetText("");
}

void CreateStudyGroupTaskPracticePopUp::OpenNewTask(bool isShowPopUp) {
    Prepare();
    if (isShowPopUp) ShowPopUp(false);
}

void CreateStudyGroupTaskPracticePopUp::OpenFromTemplate(const TeacherTaskPracticeData& practiceTaskData, bool isShowPopUp) {
    // Prepare has to run first, as it clears what the lines below fill in. It also takes the group
    // from the screen, so the template's own groupId is not used.
    Prepare();
    PracticeModeManager::Instance()->ApplyValuesFromTeacherTask(practiceTaskData);
    // With the id kept, a save reuses it, and the name check doesn't take the task for a rival of
    // itself.
    m_UniqueTaskId = practiceTaskData.uniqueId;
    m_IsVisitedPracticeScreen = true;
    inputName->Reset(practiceTaskData.name);
    inputAmountOfRuns->Reset(std::to_string(practiceTaskData.RunsRequired()));
    inputDescription->SetText(practiceTaskData.description);
    if (isShowPopUp) ShowPopUp(false);
}

// What the teacher has written beside the exercise stays.
void CreateStudyGroupTaskPracticePopUp::OpenPreviousTask() {
    m_IsVisitedPracticeScreen = true;
    const std::string words = inputDescription->GetText(), exercise = PracticeSettingsDescription();
    // The summary noted in OnButtonCreate is swapped for the new one. If the text is "Slowly!"
    // followed by the old summary, "Slowly!" stays and the new summary follows it. If the teacher
    // has changed the old summary by hand, it isn't found, and the new one is not added.
    inputDescription->SetText(words.empty() ? exercise : Unicode::Replace(words, m_EarlierExercise, exercise));
    ShowPopUp(true);
}

void CreateStudyGroupTaskPracticePopUp::ShowPopUp(bool immediate) {
    // Once the pop-up shows, the visit to the practice screen is over.
    m_IsActive = false;
    parentButtonCreate->SetActive(!m_IsVisitedPracticeScreen);
    for (const auto& button : {parentButtonEdit, parentButtonSave, parentButtonSubmit})
        button->SetActive(m_IsVisitedPracticeScreen);
    parentButtonAdminSaveTemplate->SetActive(SaveManager::Instance()->IsDeveloperCustomSongsEnabled());
    // Called by hand to clear a name warning left from an earlier try.
    OnNameInputChange();
    Open(immediate);
}

void CreateStudyGroupTaskPracticePopUp::OnButtonCreate() {
    // This must come before the flag is set, because ForceClose clears m_IsActive.
    if (IsShowing()) ForceClose();
    m_IsActive = true;
    m_IsPracticeParametersChosen = false;
    // Taken before the practice screen can change the settings; afterwards the old summary could
    // no longer be rebuilt for OpenPreviousTask to find.
    m_EarlierExercise = PracticeSettingsDescription();
    UserGroupsScreen::Instance()->Close(false);
    PracticeModePopUp::Instance()->ShowPopUp();
}

void CreateStudyGroupTaskPracticePopUp::ForceClose() {
    m_IsActive = false;
    GroupPopUp::ForceClose();
}

// ---- Typing

void CreateStudyGroupTaskPracticePopUp::OnNameInputChange() {
    textWarningMessage->SetOn(false);
    inputName->ShowWarning(false);
}

void CreateStudyGroupTaskPracticePopUp::OnAmountOfRunsInputChange() {
    inputAmountOfRuns->ShowWarning(false);
    const std::optional<int> runs = Numbers::ParseInt(inputAmountOfRuns->GetText());
    // A number above the limit is cut to it: with a limit of 5, "12" becomes "5". Text that can't
    // be read as a number is emptied. A 0 passes, so that it is refused only when the teacher
    // presses a button.
    inputAmountOfRuns->Input().SetText(runs ? std::to_string(std::min(*runs, maxAmountOfRuns)) : "");
}

bool CreateStudyGroupTaskPracticePopUp::IsRequiredInputFilled() {
    // Both checks run before their results are joined, so two bad fields are both marked. Joining
    // the calls themselves with && would skip the second after a missing name.
    const bool hasName = inputName->RequireText();
    // An empty optional is not greater than 0, so unreadable text fails here just as 0 does.
    const bool hasRuns = inputAmountOfRuns->Require(Numbers::ParseInt(inputAmountOfRuns->GetText()) > 0);
    return hasName && hasRuns;
}

void CreateStudyGroupTaskPracticePopUp::ShowNameTaken() {
    textWarningMessage->SetOn(true);
    inputName->ShowWarning(true);
}

// ---- Saving and handing out

TeacherTaskPracticeData CreateStudyGroupTaskPracticePopUp::Task() const {
    // Each call reads the fields anew, while the id and the group come from the opening. Call it
    // after IsRequiredInputFilled, or a missing count silently becomes 1 run.
    const int runs = Numbers::ParseInt(inputAmountOfRuns->GetText()).value_or(1);
    TeacherTaskPracticeData task = ServerStudyGroupManager::CreatePracticeTaskData(runs);
    task.uniqueId = m_UniqueTaskId;
    task.groupId = m_GroupId;
    task.name = inputName->GetText();
    task.description = inputDescription->GetText();
    return task;
}

bool CreateStudyGroupTaskPracticePopUp::IsNameOfAnotherSavedTask() const {
    const std::vector<PracticeTaskPtr> saved = ServerStudyGroupManager::Instance()->GetSavedTeacherTaskPractice(m_GroupId);
    return std::ranges::any_of(saved, [this](const PracticeTaskPtr& task) {
        // A saved task that is opened and kept under its own name is no clash, because the ids
        // match. A new task still has an empty id, so a saved one with that name and an id of its
        // own counts.
        return task->name == inputName->GetText() && task->uniqueId != m_UniqueTaskId;
    });
}

void CreateStudyGroupTaskPracticePopUp::OnButtonSave() {
    if (IsRequiredInputFilled()) OnSaveAction();
}

void CreateStudyGroupTaskPracticePopUp::OnButtonSubmit() {
    // A true answer from LostWifiPopUp ends the job before the fields are checked. OnButtonSave
    // makes no such test.
    if (!LostWifiPopUp::Instance()->Show(nullptr, true) && IsRequiredInputFilled()) OnSubmitAction();
}

void CreateStudyGroupTaskPracticePopUp::OnButtonAdminSaveTemplate() {
    if (!LostWifiPopUp::Instance()->Show(nullptr, true) && IsRequiredInputFilled()) OnAdminSaveTemplateAction();
}

Routine CreateStudyGroupTaskPracticePopUp::OnSaveAction() {
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    // It would take the place of the one that was handed out, in My Tasks.
    const bool isHandedOut = groups.IsSubmittedTeacherTaskPracticeWithName(m_GroupId, inputName->GetText());
    // These two checks need no wait, so they come before the waiting pop-up and the lookup among
    // the templates.
    if (isHandedOut || IsNameOfAnotherSavedTask()) co_return ShowNameTaken();
    const Waiting waiting(false);
    co_await groups.IsExistTeacherTemplatePractice(inputName->GetText());
    if (groups.ReturnBoolean()) co_return ShowNameTaken();
    // The id is drawn once every name check has passed, and before Task() copies it. A refused
    // name leaves it empty for the next try.
    if (m_UniqueTaskId.empty()) m_UniqueTaskId = RandomCodeManager::Instance()->GetRandomGroupTaskId();
    groups.AddSavedTeacherTaskPractice(Task());
    co_await groups.SaveMyTeacherTaskPractice(Task());
    Finish();
}

Routine CreateStudyGroupTaskPracticePopUp::OnSubmitAction() {
    // Names of tasks already handed out aren't looked up here, unlike in OnSaveAction; a clash
    // found by CreateTeacherTaskPractice comes back as NameTaken.
    if (IsNameOfAnotherSavedTask()) co_return ShowNameTaken();
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    const Waiting waiting;
    co_await groups.IsExistTeacherTemplatePractice(inputName->GetText());
    if (groups.ReturnBoolean()) co_return ShowNameTaken();
    co_await groups.CreateTeacherTaskPractice(m_GroupId, Task());
    // NameTaken is sorted out before the general failure, because the teacher can mend it in the
    // name field.
    if (groups.LastResult() == EGroupResult::NameTaken) co_return ShowNameTaken();
    if (!groups.ReturnBoolean()) co_return OnFailure(groups.LastResult());
    co_await groups.SaveMyTeacherTaskPractice(Task());
    Finish();
}

Routine CreateStudyGroupTaskPracticePopUp::OnAdminSaveTemplateAction() {
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    const Waiting waiting;
    co_await groups.CreateTeacherTemplatePractice(Task());
    if (groups.LastResult() == EGroupResult::NameTaken) co_return ShowNameTaken();
    if (!groups.ReturnBoolean()) co_return OnFailure(groups.LastResult());
    // A template ends without Finish, so the list behind the pop-up is not switched.
    Close();
}

// The list opens where the new task is.
void CreateStudyGroupTaskPracticePopUp::Finish() {
    const ESongDifficulty difficulty = PracticeModeManager::Instance()->CurrentDifficulty();
    if (const auto screen = UserGroupsScreen::Instance()) screen->OnTaskTypeSelectedPractice(difficulty);
    Close();
}
