/*
 * Declares the pop-up that creates a study group; OnCreateGroup starts the private routine and
 * doesn't wait for the group to exist.
 */
#pragma once

#include "game/groups/pop_ups/group_pop_up.h"

class Button;
class InputField;

// A teacher names a new group.
class CreateStudyGroupPopUp : public SingletonComponent<CreateStudyGroupPopUp, GroupPopUp> {
public:
    Ref<InputField> inputGroupName, inputGroupDescription;
    Ref<Text> textWarningNameExist;
    Ref<Button> buttonCreate;
    std::string notCreatedMessage;

    void ShowPopUp();
    void OnInputGroupNameChange();
    void OnCreateGroup() { OnExportData(); }

private:
    Routine OnExportData();
};
