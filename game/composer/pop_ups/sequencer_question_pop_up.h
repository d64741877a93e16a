#pragma once

#include "game/ui/popups/pop_up_controller.h"

// One of the composer's questions: before leaving, before a new song, before wiping a track. The answer comes once it has closed.
class SequencerQuestionPopUp : public PopUpController {
public:
    Event<> onYes, onNo;  // OnExit is neither

    void ShowPopUp();
    void OnYes() { Answer(true); }
    void OnNo() { Answer(false); }

protected:
    void OnClosed() override;

private:
    void Answer(bool isYes);

    std::optional<bool> m_IsYes;
};
