#pragma once

#include "game/groups/pop_ups/group_pop_up.h"

class PaperButton;

// Asks before a group, a student or a task is removed:
//     question->ShowPopUp(text);  while (question->IsShowing()) co_await ServiceStep();  if (question->IsAnswerYes()) …
class ConfirmationStudyGroupPopUp : public SingletonComponent<ConfirmationStudyGroupPopUp, GroupPopUp> {
public:
    Ref<Text> textMessage;
    Ref<PaperButton> textButton;
    std::string buttonMessage;  // what the button says unless SetButtonText follows ShowPopUp

    void ShowPopUp(const std::string& message, bool isShowFader = true);
    void SetButtonText(const std::string& text);
    void OnYes();
    bool IsAnswerYes() const { return m_IsAnswerYes; }

private:
    bool m_IsAnswerYes = false;
};
