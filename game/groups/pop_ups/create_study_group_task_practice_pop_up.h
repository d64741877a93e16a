#pragma once

#include "game/groups/pop_ups/group_pop_up.h"

class InputField;
class RequiredInput;
class TeacherTaskPracticeData;

// A teacher names the exercise that was chosen on the practice screen, and says how many runs it takes.
class CreateStudyGroupTaskPracticePopUp : public SingletonComponent<CreateStudyGroupTaskPracticePopUp, GroupPopUp> {
public:
    int maxAmountOfRuns = 5;
    Ref<RequiredInput> inputName, inputAmountOfRuns;
    Ref<InputField> inputDescription;
    Ref<Text> textWarningMessage;
    Ref<Object> parentButtonCreate, parentButtonEdit, parentButtonSave, parentButtonSubmit, parentButtonAdminSaveTemplate;

    // ---- For the group that the screen has open
    void OpenNewTask(bool isShowPopUp);
    void OpenFromTemplate(const TeacherTaskPracticeData& practiceTaskData, bool isShowPopUp = true);  // or from a saved task
    void OpenPreviousTask();  // back from the practice screen
    const std::string& GroupId() const { return m_GroupId; }

    // ---- The visit to the practice screen
    void OnButtonCreate();
    bool IsActive() const { return m_IsActive; }  // that screen chooses for a task, and starts no run
    void SetActive(bool isActive) { m_IsActive = isActive; }
    bool IsPracticeParametersChosen() const { return m_IsPracticeParametersChosen; }
    void SetPracticeParametersChosen(bool isChosen) { m_IsPracticeParametersChosen = isChosen; }
    bool IsVisitedPracticeScreen() const { return m_IsVisitedPracticeScreen; }  // the task has its exercise

    void OnNameInputChange();
    void OnAmountOfRunsInputChange();
    void OnButtonSave();
    void OnButtonSubmit();
    void OnButtonAdminSaveTemplate();
    void ForceClose() override;

private:
    void ShowPopUp(bool immediate);
    void Prepare();
    bool IsRequiredInputFilled();
    void ShowNameTaken();
    bool IsNameOfAnotherSavedTask() const;
    TeacherTaskPracticeData Task() const;
    Routine OnSaveAction();
    Routine OnSubmitAction();
    Routine OnAdminSaveTemplateAction();
    void Finish();

    std::string m_GroupId, m_UniqueTaskId, m_EarlierExercise;
    bool m_IsActive = false, m_IsPracticeParametersChosen = false, m_IsVisitedPracticeScreen = false;
};
