/*
 * Declares the pop-up for joining a group; OnJoin starts the routine and doesn't wait for its
 * answer.
 */
#pragma once

#include "game/groups/pop_ups/group_pop_up.h"

class Button;
class InputField;

// A student types the code of a group.
class JoinGroupPopUp : public SingletonComponent<JoinGroupPopUp, GroupPopUp> {
public:
    Ref<InputField> inputGroupId;
    Ref<Text> textWarningInvalidGroupId;
    // Both go to the same warning text; having a server or not decides which.
    std::string messageInvalidGroupId, messageWithoutServer;
    Ref<Button> buttonJoin;

    void ShowPopUp();
    void OnInputChange();
    void OnJoin() { OnJoinAction(); }

private:
    Routine OnJoinAction();
};
