/*
 * Asks a question and records the answer: ShowPopUp clears the last one, and only OnYes sets it,
 * so closing in another way counts as no.
 */
#include "game/groups/pop_ups/confirmation_study_group_pop_up.h"

#include "engine/interface/text.h"
#include "game/ui/popups/base_pop_up.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(ConfirmationStudyGroupPopUp, GroupPopUp, textMessage, textButton, buttonMessage, OnYes)

void ConfirmationStudyGroupPopUp::ShowPopUp(const std::string& message, bool isShowFader) {
    m_IsAnswerYes = false;
    Base().isUseFader = isShowFader;
    Open();
    textMessage->SetText(message);
    // Set anew each time, or the text of an earlier question would stay.
    SetButtonText(buttonMessage);
}

void ConfirmationStudyGroupPopUp::SetButtonText(const std::string& text) { textButton->SetLabel(text); }

void ConfirmationStudyGroupPopUp::OnYes() {
    // A press after closing must not turn a no into a yes.
    if (!IsOpen()) return;
    m_IsAnswerYes = true;
    Close();
}
