#pragma once

#include "game/ui/popups/pop_up_controller.h"

class PaperChoice;
class Toggle;

// Makes the player a teacher or a student, or neither, and holds the two switches of a school's device.
class RoleChoicePopUp : public SingletonComponent<RoleChoicePopUp, PopUpController> {
public:
    Ref<PaperChoice> choiceTeacher, choiceStudent, choiceNone;
    Ref<Toggle> toggleSharedDevice, toggleHidePublishedSongs;
    Ref<Text> textNote;
    std::string note, noteWithoutServer;

    void ShowPopUp(bool isFaderImmediate = false);
    void OnTeacher() { Choose(ERole::Teacher); }
    void OnStudent() { Choose(ERole::Student); }
    void OnNoGroups() { Choose(ERole::None); }

protected:
    void OnCreate() override;
    void OnClosed() override;

private:
    enum class ERole { None, Teacher, Student };

    void Choose(ERole role);
    void RefreshChoices();

    bool m_IsChosen = false;
};
