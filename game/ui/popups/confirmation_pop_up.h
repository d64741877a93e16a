#pragma once

#include "game/types/gui_types.h"
#include "game/ui/popups/pop_up_controller.h"

class PaperButton;
class Sprite;

// Asks for a yes or a no:
//     co_await question.AskToRemove("Delete it?");
//     if (question.IsAnswerYes()) Delete();
class ConfirmationPopUp : public SingletonComponent<ConfirmationPopUp, PopUpController> {
public:
    Ref<PaperButton> buttonNo, buttonYes, buttonAds;
    Ref<Text> textMessage;
    Asset<Sprite> iconYes, iconRemove;

    Routine Ask(std::string message, bool isAdsButton = false, bool isShowFader = true);  // until it has closed
    Routine AskToRemove(std::string message);
    void ShowPopUp(const std::string& message, bool isAdsButton = false, bool isShowFader = true);
    void ShowRemoval(const std::string& message);  // colour and picture tell who can't read which button throws something away
    void SetButtonText(const std::string& buttonText);  // after ShowPopUp, for this one question
    void OnYes();
    bool IsAnswerYes() const { return m_IsAnswerYes; }  // until the next question

protected:
    void OnCreate() override;

private:
    void SetLook(const Asset<Sprite>& icon, EGuiButtonType yes, EGuiButtonType no);

    std::string m_YesLabel, m_AdsLabel;  // as their file has them
    bool m_IsAnswerYes = false;
};
