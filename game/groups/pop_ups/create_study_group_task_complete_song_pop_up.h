#pragma once

#include "game/groups/pop_ups/group_pop_up.h"

class InputField;
class TeacherTaskCompleteSongData;

// A teacher adds a word to the song that was chosen, and hands it out.
class CreateStudyGroupTaskCompleteSongPopUp : public SingletonComponent<CreateStudyGroupTaskCompleteSongPopUp, GroupPopUp> {
public:
    Ref<Text> textSongName;
    Ref<InputField> inputDescription;

    void ShowPopUp(std::string groupId, int songId);
    void ShowNewTaskFromTemplate(const TeacherTaskCompleteSongData& templateData);
    void OnSubmit() { SubmitAction(); }
    void OnSave() { OnSaveAction(); }  // the pop-up as it ships has no button for this

private:
    TeacherTaskCompleteSongData Task() const;
    Routine SubmitAction();
    Routine OnSaveAction();
    void Finish();

    std::string m_GroupId;
    int m_SongId = 0;
};
