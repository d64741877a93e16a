#pragma once

#include "game/groups/pop_ups/collaboration_pop_up.h"

class InputField;
class RequiredInput;

// A teacher names a compose task, writes its beginning in the composer, and saves it or hands it out. While the screen's
// IsTeacherTemplatePreview holds, it only shows a template.
class CreateMusicCollaborationPopUp : public SingletonComponent<CreateMusicCollaborationPopUp, CollaborationPopUp> {
public:
    Ref<RequiredInput> inputName;
    Ref<InputField> inputDescription;
    Ref<Text> textWarningMessage;
    Ref<Object> parentButtonTemplatePreview, parentButtonAdminSaveTemplate;

    void ShowNewCollaboration(EMusicCollaborationType type, std::string groupId);
    void ShowNewCollaborationFromTemplate(const MusicCollaborationData& copy);  // a saved task, for its group
    void ShowNewCollaborationFromTemplate(const MusicCollaborationData& copy, std::string groupId);
    void ReturnFromComposer();

    void OnNameInputChange();
    void OnSave();
    void OnSubmit();
    void OnButtonAdminSaveTemplate();
    void ForceClose() override;

protected:
    void OnClosed() override;
    void KeepWork() override;
    std::string KeptName() const override { return m_PreviousCollaborationName; }

private:
    void ShowPopUp(bool immediate);
    void ShowNameTaken();
    bool IsNameOfAnotherTask(const std::string& name) const;
    MusicCollaborationData CreateCollaborationData() const;
    Routine OnSaveAction();
    Routine OnSubmitAction();
    Routine OnAdminSaveTemplateAction();
    void ForgetSavedTask();
    void SaveOnDevice(const MusicCollaborationData& task);

    std::string m_PreviousCollaborationName;  // of the saved task from which it was opened
};
