#pragma once

#include "game/ui/popups/pop_up_controller.h"

class PaperButton;

// Asks for a yes or a no:
//     co_await question.Ask("Delete it?");
//     if (question.IsAnswerYes()) Delete();
class ConfirmationPopUp : public SingletonComponent<ConfirmationPopUp, PopUpController> {
public:
    Ref<PaperButton> buttonYes, buttonAds;
    Ref<Text> textMessage;

    Routine Ask(std::string message, bool isAdsButton = false, bool isShowFader = true);  // until it has closed
    void ShowPopUp(const std::string& message, bool isAdsButton = false, bool isShowFader = true);
    void SetButtonText(const std::string& buttonText);  // after ShowPopUp, for this one question
    void OnYes();
    bool IsAnswerYes() const { return m_IsAnswerYes; }  // until the next question

protected:
    void OnCreate() override;

private:
    std::string m_YesLabel, m_AdsLabel;  // as their file has them
    bool m_IsAnswerYes = false;
};
