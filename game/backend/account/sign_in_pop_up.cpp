/*
 * Collects a pupil's name and password and hands them to the ServerManager. The askPupil row opens
 * the pop-up and holds the loading until IsSignedIn, which OnButtonConfirm makes true before the
 * backend has answered; the ShowError methods make it false again through EnableError. One pair of
 * inputs serves both pages, and ShowPage swaps the buttons and texts around it. OnInputChange
 * drops old warnings and decides whether the confirming buttons work. A later loading step waits
 * until the pop-up has gone.
 */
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
#include "game/core/util/banned_word_filter.h"
#include "game/core/util/presence.h"
#include "game/core/util/text_utils.h"
#include "game/groups/pop_ups/group_pop_up.h"

COMPONENT(SignInPopUp, PopUpController, usernameLengthMin, passwordLengthMin, templateInfoUsernameRequirements,
          templateInfoUsernameNotExist, templateInfoUsernameTaken, templateInfoPasswordRequirements,
          templateWarningInputUsernameBanned, templateWarningInputUsernameNotExist, templateWarningInputUsernameTaken,
          templateWarningInputWrongPassword, placeholderUsername, placeholderPassword, messageSignIn, messageCreate,
          messageNameShort, messageNameTaken, messageTooManyTries, messageNoAnswer, colorPlaceholderTextNormal, textMessage,
          inputUsername, inputPassword, buttonSignIn, buttonCreate, buttonCancel, buttonCreatePage, ShowPageSignIn,
          ShowPageCreate, OnInputChange, OnButtonConfirm)

namespace {
const LoadingStepRow askPupil({.state = ELoadingState::MultiAccountUserPopUp,
                               .start = [] { SignInPopUp::Instance()->ShowPopUp(); },
                               .isBusy = [] { return !SignInPopUp::Instance()->IsSignedIn(); }});
// "Mia" becomes "Mia B", and "Mia B" "Mia B 2".
std::string Longer(std::string_view name) {
    const std::string_view trimmed = Unicode::Trim(name);
    // A blank as the last byte but one means that a single letter or digit ends the name. "Mia B"
    // has 5 bytes and a blank at index 3, so it gets " 2"; "Mia" has an "i" at index 1 and gets "
    // B".
    const bool endsWithLetter = trimmed.size() > 2 && trimmed[trimmed.size() - 2] == ' ';
    return Join(trimmed, endsWithLetter ? " 2" : " B");
}

const LoadingStepRow waitUntilClosed({.state = ELoadingState::MultiAccountFinalize, .isBusy = IsAnyShowing<SignInPopUp>});
}  // namespace

void SignInPopUp::ShowPopUp() {
    // Either the setting in the save or the server's own state makes this a classroom device. Only
    // where both say no does the pupil count as signed in.
    m_IsSignedIn = !SaveManager::Instance()->IsMultiAccountEnabled() && !ServerManager::Instance()->IsMultiAccountDevice();
    if (m_IsSignedIn) return;
    GroupPopUp::ForceCloseAll();  // a compose task keeps its song while the save is still its owner's
    Open();
    // The page is set up on the first showing and on the first after Reset. On later ones ShowPage
    // would empty the inputs and clear their warnings, and would leave the create page.
    if (!std::exchange(m_IsPageShown, true)) ShowPageSignIn();
    OnInputChange();
    // Comes last, so that the reason for a failure replaces whatever TellOfShortName has just put
    // into the same text.
    ShowWhyItFailed();
}

void SignInPopUp::Reset() {
    inputUsername->Empty();
    m_TypedName.clear();
    m_IsPageShown = false;
}

void SignInPopUp::ShowPage(EPageType page) {
    m_PageType = page;
    // Only a filled field replaces the remembered name, since EnableError may have emptied the
    // field after a refusal.
    if (inputUsername->Length() > 0) m_TypedName = inputUsername->GetText();
    const bool isCreate = page == EPageType::Create;
    buttonSignIn->Owner().SetActive(!isCreate);
    buttonCreatePage->SetActive(!isCreate);
    buttonCreate->Owner().SetActive(isCreate);
    buttonCancel->SetActive(isCreate);
    for (const Ref<SignInInput>& input : {inputUsername, inputPassword}) {
        input->Empty();
        ClearError(*input);
    }
    inputUsername->field->SetTextWithoutEvent(m_TypedName);
    ShowMessage();
    OnInputChange();
}

void SignInPopUp::OnInputChange() {
    for (const Ref<SignInInput>& input : {inputUsername, inputPassword}) {
        // An empty input keeps its warning, because EnableError empties it and then calls
        // OnInputChange. Without the length check the warning would be gone as soon as it was set.
        if (input->IsError() && input->Length() > 0) ClearError(*input);
    }
    buttonSignIn->SetInteractable(IsComplete());
    buttonCreate->SetInteractable(IsComplete());
    TellOfShortName();
}

// Once the password is begun: the button stays off, and a child called Mia wouldn't know why.
void SignInPopUp::TellOfShortName() {
    const int length = inputUsername->NameLength();
    const bool isShort = length > 0 && length < usernameLengthMin && inputPassword->Length() > 0;
    // The message is touched only when the state flips, so ordinary typing doesn't wipe out
    // another warning in the same text. With a minimum of 4, "Mia" and one character of a password
    // switch the hint on, and a name of 4 switches it off.
    if (isShort == std::exchange(m_IsNameShort, isShort)) return;
    ShowMessage(isShort ? TextUtils::SetParameter(messageNameShort, Longer(inputUsername->GetText())) : "");
}

void SignInPopUp::OnButtonConfirm() {
    if (!IsOpen() || !IsComplete() || LostWifiPopUp::ShowIfOffline()) return;
    ServerManager& server = *ServerManager::Instance();
    m_TypedName = Unicode::Trim(inputUsername->GetText());
    // The banned words are looked for in the name as the sign-in address yields it, not in the
    // text as typed.
    const std::string userName = server.UserNameIn(server.SignInAddress(m_TypedName));
    // An account that exists already must stay open, and nobody else sees an address.
    if (m_PageType == EPageType::Create && BannedWordFilter::Instance()->CheckBannedWordsOffline(userName)) {
        return EnableError(*inputUsername, templateWarningInputUsernameBanned, inputUsername->textInfo->GetText());
    }
    server.SetMultiAccountDevice(m_TypedName, inputPassword->GetText());
    m_IsSignedIn = true;
    Close();
}

bool SignInPopUp::IsComplete() const {
    return inputUsername->NameLength() >= usernameLengthMin && inputPassword->Length() >= passwordLengthMin;
}

// ---- Warnings

void SignInPopUp::ShowErrorUsernameTaken() {
    EnableError(*inputUsername, templateWarningInputUsernameTaken, templateInfoUsernameTaken);
    ShowMessage(TextUtils::SetParameter(messageNameTaken, Longer(m_TypedName)));
}

void SignInPopUp::ShowErrorWrongUsername() {
    EnableError(*inputUsername, templateWarningInputUsernameNotExist, templateInfoUsernameNotExist);
}

void SignInPopUp::ShowErrorWrongPassword() {
    // The page has to change before the error is set, because ShowPage clears the warnings of both
    // inputs.
    if (m_PageType == EPageType::Create) ShowPageSignIn();  // the account is there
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

// An empty warning brings back the current page's invitation in its normal colour, which is how
// the callers take a message away.
void SignInPopUp::ShowMessage(const std::string& warning) {
    const std::string& invitation = m_PageType == EPageType::Create ? messageCreate : messageSignIn;
    textMessage->SetText(warning.empty() ? invitation : warning);
    textMessage->color = warning.empty() ? inputUsername->colorInputInfoNormal : inputUsername->colorInputInfoError;
}

// The warning is shown in place of the placeholder, which needs an empty field, so the input is
// emptied first. The info is a copy, because it may come from the very text that SetTexts
// replaces.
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
