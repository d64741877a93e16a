/*
 * Asks a yes-or-no question and keeps the answer until the pop-up has closed, when onYes or onNo
 * is raised, or neither if none was given.
 */
#include "game/composer/pop_ups/sequencer_question_pop_up.h"

#include "game/composer/sequencer_screen_main.h"

COMPONENT(SequencerQuestionPopUp, PopUpController, onYes, onNo, OnYes, OnNo)

void SequencerQuestionPopUp::ShowPopUp() {
    // Otherwise closing without an answer would raise the event of the previous one.
    m_IsYes.reset();
    SequencerScreenMain::Instance()->DeactivateTutorials();
    Open();
}

void SequencerQuestionPopUp::Answer(bool isYes) {
    if (!IsOpen()) return;
    m_IsYes = isYes;
    Close();
}

void SequencerQuestionPopUp::OnClosed() {
    SequencerScreenMain::Instance()->ActivateTutorials();
    if (m_IsYes) (*m_IsYes ? onYes : onNo).Raise();
}
