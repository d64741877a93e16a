/*
 * Puts a question on one shared window and lets a coroutine wait until it has closed. Ask and
 * AskToRemove raise it through ShowPopUp and then yield step by step while IsShowing holds. OnYes
 * records the answer before it closes, and a close by another way leaves it at no.
 */
#include "game/ui/popups/confirmation_pop_up.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/text.h"
#include "game/ui/popups/base_pop_up.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(ConfirmationPopUp, PopUpController, buttonNo, buttonYes, buttonAds, textMessage, iconYes, iconRemove, OnYes)

namespace {
constexpr float NarrowestText = 600;
}  // namespace

void ConfirmationPopUp::OnCreate() {
    // Kept before SetButtonText can overwrite them, since ShowPopUp puts them back for each
    // question.
    m_YesLabel = buttonYes->Label();
    m_AdsLabel = buttonAds->Label();
}

Routine ConfirmationPopUp::Ask(std::string message, bool isAdsButton, bool isShowFader) {
    ShowPopUp(message, isAdsButton, isShowFader);
    while (IsShowing()) co_await ServiceStep();
}

Routine ConfirmationPopUp::AskToRemove(std::string message) {
    ShowRemoval(message);
    while (IsShowing()) co_await ServiceStep();
}

void ConfirmationPopUp::ShowPopUp(const std::string& message, bool isAdsButton, bool isShowFader) {
    buttonAds->Owner().SetActive(isAdsButton);
    buttonYes->Owner().SetActive(!isAdsButton);
    buttonAds->SetLabel(m_AdsLabel);
    buttonYes->SetLabel(m_YesLabel);
    SetLook(iconYes, EGuiButtonType::Yes, EGuiButtonType::No);
    SetFittedText(*textMessage, message, NarrowestText);
    m_IsAnswerYes = false;
    if (!isShowFader) Base().HideFader(true);  // of a question whose place it takes
    Base().isUseFader = isShowFader;
    Open();
}

void ConfirmationPopUp::ShowRemoval(const std::string& message) {
    // The ordinary look comes first, because ShowPopUp sets icon and styles itself and would undo
    // the look of a removal.
    ShowPopUp(message);
    SetLook(iconRemove, EGuiButtonType::No, EGuiButtonType::CommonBlue);
}

void ConfirmationPopUp::SetLook(const Asset<Sprite>& icon, EGuiButtonType yes, EGuiButtonType no) {
    buttonYes->SetIcon(icon);
    buttonYes->SetButtonStyle(yes);
    buttonNo->SetButtonStyle(no);
}

void ConfirmationPopUp::SetButtonText(const std::string& buttonText) {
    buttonYes->SetLabel(buttonText);
    buttonAds->SetLabel(buttonText);
}

void ConfirmationPopUp::OnYes() {
    // A tap during the closing animation finds the window no longer open, so it can't turn a no
    // into a yes.
    if (!IsOpen()) return;
    m_IsAnswerYes = true;
    Close();
}
