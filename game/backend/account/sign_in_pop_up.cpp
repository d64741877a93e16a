#include "game/backend/account/sign_in_pop_up.h"

#include "engine/data/unicode.h"
#include "engine/interface/button.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/backend/account/player_sign_in_module.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/save/save_manager.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/presence.h"
#include "game/library/banned_word_filter.h"

COMPONENT(SignInPopUp, PopUpController, usernameLengthMin, passwordLengthMin, templateInfoUsernameRequirements,
          templateInfoUsernameNotExist, templateInfoUsernameTaken, templateInfoPasswordRequirements,
          templateWarningInputUsernameBanned, templateWarningInputUsernameNotExist, templateWarningInputUsernameTaken,
          templateWarningInputWrongPassword, placeholderUsername, placeholderPassword, messageSignIn, messageCreate,
          messageTooManyTries, messageNoAnswer, colorPlaceholderTextNormal, textMessage, inputUsername, inputPassword,
          buttonSignIn, buttonCreate, buttonCancel, buttonCreatePage, ShowPageSignIn, ShowPageCreate, OnInputChange,
          OnButtonConfirm)

namespace {
const LoadingStepRow askPupil({.state = ELoadingState::MultiAccountUserPopUp,
                               .start = [] { SignInPopUp::Instance()->ShowPopUp(); },
                               .isBusy = [] { return !SignInPopUp::Instance()->IsSignedIn(); }});
const LoadingStepRow waitUntilClosed({.state = ELoadingState::MultiAccountFinalize, .isBusy = IsAnyShowing<SignInPopUp>});
}  // namespace

void SignInPopUp::ShowPopUp() {
    m_IsSignedIn = !SaveManager::Instance()->IsMultiAccountEnabled() && !ServerManager::Instance()->IsMultiAccountDevice();
    if (m_IsSignedIn) return;
    Open();
    if (!std::exchange(m_IsPageShown, true)) ShowPageSignIn();
    OnInputChange();
    ShowWhyItFailed();
}

void SignInPopUp::ShowPage(EPageType page) {
    m_PageType = page;
    const bool isCreate = page == EPageType::Create;
    buttonSignIn->Owner().SetActive(!isCreate);
    buttonCreatePage->SetActive(!isCreate);
    buttonCreate->Owner().SetActive(isCreate);
    buttonCancel->SetActive(isCreate);
    for (const Ref<SignInInput>& input : {inputUsername, inputPassword}) {
        input->Empty();
        ClearError(*input);
    }
    ShowMessage();
    OnInputChange();
}

void SignInPopUp::OnInputChange() {
    for (const Ref<SignInInput>& input : {inputUsername, inputPassword}) {
        if (input->IsError() && input->Length() > 0) ClearError(*input);
    }
    buttonSignIn->SetInteractable(IsComplete());
    buttonCreate->SetInteractable(IsComplete());
}

void SignInPopUp::OnButtonConfirm() {
    if (!IsOpen() || !IsComplete() || LostWifiPopUp::ShowIfOffline()) return;
    const std::string name(Unicode::Trim(inputUsername->GetText()));
    if (BannedWordFilter::Instance()->CheckBannedWordsOffline(name)) {
        return EnableError(*inputUsername, templateWarningInputUsernameBanned, inputUsername->textInfo->GetText());
    }
    ServerManager::Instance()->SetMultiAccountDevice(name, inputPassword->GetText());
    m_IsSignedIn = true;
    Close();
}

bool SignInPopUp::IsComplete() const {
    return Unicode::Length(Unicode::Trim(inputUsername->GetText())) >= usernameLengthMin &&
           inputPassword->Length() >= passwordLengthMin;
}

// ---- Warnings

void SignInPopUp::ShowErrorUsernameTaken() {
    EnableError(*inputUsername, templateWarningInputUsernameTaken, templateInfoUsernameTaken);
}

void SignInPopUp::ShowErrorWrongUsername() {
    EnableError(*inputUsername, templateWarningInputUsernameNotExist, templateInfoUsernameNotExist);
}

void SignInPopUp::ShowErrorWrongPassword() {
    EnableError(*inputPassword, templateWarningInputWrongPassword, inputPassword->textInfo->GetText());
}

// Where neither of the inputs is to blame.
void SignInPopUp::ShowWhyItFailed() {
    switch (ServerManager::Instance()->SignInFailure()) {
        case ServerManager::ESignInFailure::TooManyTries: return ShowMessage(messageTooManyTries);
        case ServerManager::ESignInFailure::NoAnswer: return ShowMessage(messageNoAnswer);
        default: return ShowMessage();
    }
}

void SignInPopUp::ShowMessage(const std::string& warning) {
    const std::string& invitation = m_PageType == EPageType::Create ? messageCreate : messageSignIn;
    textMessage->SetText(warning.empty() ? invitation : warning);
    textMessage->color = warning.empty() ? inputUsername->colorInputInfoNormal : inputUsername->colorInputInfoError;
}

void SignInPopUp::EnableError(SignInInput& input, const std::string& warning, std::string info) {
    m_IsSignedIn = false;
    input.Empty();
    input.SetTexts(warning, info);
    input.field->placeholder->color = input.colorInputInfoError;
    input.EnableError(true);
    OnInputChange();
}

void SignInPopUp::ClearError(SignInInput& input) {
    const bool isName = &input == inputUsername.Get();
    const std::string& requirements = isName ? templateInfoUsernameRequirements : templateInfoPasswordRequirements;
    input.SetTexts(isName ? placeholderUsername : placeholderPassword, m_PageType == EPageType::Create ? requirements : "");
    input.field->placeholder->color = colorPlaceholderTextNormal;
    input.EnableError(false);
}
