/*
 * Shows either the sign-in or the sign-out half of the account panel and carries a sign-in from
 * the button to the server's answer. The handlers check the connection, and some pass the parent's
 * gate; then a routine kept in m_SignIn does the waiting, so a second one can't start beside it. A
 * provider's login and a typed address or name both end in WaitServerSignIn, which forces a
 * connection and turns a failure into a message. If the account doesn't exist, it may ask and sign
 * in again with the same inputs.
 */
#include "game/backend/account/player_sign_in_module.h"

#include "engine/data/unicode.h"
#include "engine/device/device.h"
#include "engine/interface/image.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/facebook_manager.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/account/player_account_screen.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/account/role_choice_pop_up.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/core/util/text_utils.h"
#include "game/flow/server_connector_manager.h"
#include "game/ui/popups/confirmation_pop_up.h"
#include "game/ui/widgets/input_validator.h"
#include "game/world/welcome/welcome_screen.h"

COMPONENT(SignInInput, Component, field, rim, textInfo, colorRimNormal, colorInputInfoNormal, colorInputInfoError)
COMPONENT(PlayerSignInModule, Component, templateTitleSignInDefault, templateTitleSignInPrivateTeacherMode,
          templateTitleSignInPrivateStudentMode, templateDescriptionSignInDefault, templateDescriptionSignInThisDevice,
          templateDescriptionSignInPrivateStudyMode, templateUserEmailPlaceholderDefault, templateUserPasswordPlaceholderDefault,
          templateUserEmailPlaceholderPrivateStudyMode, templateUserPasswordPlaceholderPrivateStudyMode,
          templateInfoUserEmailDefault, templateInfoUserPasswordDefault, templateInfoUserEmailPrivateStudyMode,
          templateInfoUserPasswordPrivateStudyMode, messageUserPasswordInfoWrong, messageNoEmail, messageNameShort,
          messageNameTaken, messageRefused, messageNoAccount, messageNewPassword, messageTooManyTries, messageNoAnswer,
          questionNewAccount, noteSignOutDefault, noteSignOutThisDevice, noteSignOutShared, usernameLengthMin, passwordLengthMin,
          contentSignIn, contentSignOut, textTitle, textDescription, textSignOutEmail, textSignOutNote, inputUserEmail,
          inputUserPassword, buttonFacebook, buttonGoogle, buttonStudyGroups, parentLegalLinks, buttonPrivacyPolicy,
          buttonTermsOfUse, buttonExit, OnUserEmail, OnFacebook, OnGoogle, OnApple, OnSignOut, OnStudyGroups, OnPrivacyPolicy,
          OnTermsOfUse, OnInputChangeUserEmail, OnInputChangeUserPassword)

namespace {
bool IsPrivateStudyMode() { return SaveManager::Instance()->IsPrivateStudyMode(); }
}  // namespace

// ---- One input

const std::string& SignInInput::GetText() const { return field->GetText(); }

int SignInInput::Length() const { return Unicode::Length(GetText()); }

bool SignInInput::IsAddress() const { return GetText().find('@') != std::string::npos; }

// A user name is turned into its sign-in address and read back out of it, so the length counts
// what is left of the name there and not the characters typed. An address is counted as it stands.
int SignInInput::NameLength() const {
    const ServerManager& server = *ServerManager::Instance();
    return IsAddress() ? Length() : Unicode::Length(server.UserNameIn(server.SignInAddress(GetText())));
}

void SignInInput::SetTexts(const std::string& placeholder, const std::string& info) {
    field->placeholder->SetText(placeholder);
    textInfo->SetText(info);
    // Without information the line is switched off instead of left blank.
    textInfo->SetOn(!info.empty());
}

void SignInInput::Empty() { field->SetTextWithoutEvent(""); }

void SignInInput::EnableError(bool enable) {
    // The flag is kept beside the colors because OnUserEmail reads it through IsError to decide
    // whether to go on.
    m_IsError = enable;
    rim->color = enable ? colorInputInfoError : colorRimNormal;
    textInfo->color = enable ? colorInputInfoError : colorInputInfoNormal;
}

// ---- What the panel shows

void PlayerSignInModule::Open() {
    // Has to come before the warning below: SetText puts the usual description and its color back
    // and would wipe the message.
    RefreshContent();
    // A routine left from an earlier opening would go on writing into the fresh panel, and
    // OnUserEmail and LogIn do nothing while one runs.
    m_SignIn.Stop();
    for (const Ref<SignInInput>& input : {inputUserEmail, inputUserPassword}) {
        input->Empty();
        input->EnableError(false);
    }
    // The remembered password, since one that was typed here is answered at once.
    const ServerManager& server = *ServerManager::Instance();
    const bool isRefused = server.SignInFailure() == ServerManager::ESignInFailure::Refused;
    // WaitServerSignIn clears isUserEmailError for a sign-in made here, so a flag that is still
    // set belongs to another one. It is only read here, not cleared.
    if (server.isUserEmailError && isRefused) Warn(messageNewPassword);
}

void PlayerSignInModule::RefreshContent() {
    SetText();
    SetButtons();
    const bool isAnyone =
        PlayerSignInManager::Instance()->IsSocialLoggedIn() || ServerManager::Instance()->IsMultiAccountDevice();
    // The welcome scene gets the sign-in half even when somebody is signed in.
    const bool isSignedIn = !SceneLauncher::IsWelcome() && isAnyone;
    contentSignIn->SetActive(!isSignedIn);
    contentSignOut->SetActive(isSignedIn);
    const std::string email = SignedInEmail();
    textSignOutEmail->SetText(email.empty() ? messageNoEmail : email);
    textSignOutNote->SetText(SignOutNote());
}

void PlayerSignInModule::SetText() {
    // Chooses the texts by mode and also undoes Warn, as the description gets its template and
    // normal color again. Error marks on the inputs are left to EnableError.
    if (IsPrivateStudyMode()) {
        const bool isTeacher = SaveManager::Instance()->IsStudyGroupTeacherEnabled();
        textTitle->SetText(isTeacher ? templateTitleSignInPrivateTeacherMode : templateTitleSignInPrivateStudentMode);
        textDescription->SetText(templateDescriptionSignInPrivateStudyMode);
        inputUserEmail->SetTexts(templateUserEmailPlaceholderPrivateStudyMode, templateInfoUserEmailPrivateStudyMode);
        inputUserPassword->SetTexts(templateUserPasswordPlaceholderPrivateStudyMode, templateInfoUserPasswordPrivateStudyMode);
    } else {
        textTitle->SetText(templateTitleSignInDefault);
        const bool hasServer = ServerManager::Instance()->HasServer();
        textDescription->SetText(hasServer ? templateDescriptionSignInDefault : templateDescriptionSignInThisDevice);
        inputUserEmail->SetTexts(templateUserEmailPlaceholderDefault, templateInfoUserEmailDefault);
        inputUserPassword->SetTexts(templateUserPasswordPlaceholderDefault, templateInfoUserPasswordDefault);
    }
    textDescription->color = inputUserEmail->colorInputInfoNormal;
    // Inactive children are included because RefreshContent calls this before it switches the
    // sign-in half on. The validators run only in private study mode, where the input is meant for
    // user names.
    for (InputValidator* validator : Owner().GetAllInChildren<InputValidator>(EFind::AlsoInactive)) {
        validator->SetEnabled(IsPrivateStudyMode());
    }
}

void PlayerSignInModule::SetButtons() {
    const Tuner& tuner = *Tuner::Instance();
    const bool isStudy = IsPrivateStudyMode();
    if (buttonExit) buttonExit->SetActive(!isStudy);
    buttonStudyGroups->SetActive(isStudy);  // "No groups" is the way out then
    buttonFacebook->SetActive(!isStudy && tuner.enableFacebook && FacebookManager::Instance()->IsSupported());
    buttonGoogle->SetActive(!isStudy && PlayerSignInManager::Instance()->IsGoogleSupported());
    buttonPrivacyPolicy->SetActive(!tuner.privacyPolicyUrl.empty());
    buttonTermsOfUse->SetActive(!tuner.termsOfUseUrl.empty());
    // Reads the two buttons' state, so it must follow the lines that set them. Without any link to
    // offer, the whole row disappears.
    parentLegalLinks->SetActive(!isStudy && (buttonPrivacyPolicy->IsActive() || buttonTermsOfUse->IsActive()));
}

std::string PlayerSignInModule::SignedInEmail() const {
    const SaveManager& save = *SaveManager::Instance();
    // Comes first, because on such a device the account doesn't depend on a provider login.
    if (ServerManager::Instance()->IsMultiAccountDevice()) return ServerManager::Instance()->MultiAccountUsername();
    switch (PlayerSignInManager::Instance()->SocialLogin()) {
        case ESocialLogin::Facebook: return save.GetSignInFacebookEmail();
        case ESocialLogin::Google: return save.GetSignInGoogleEmail();
        case ESocialLogin::Apple: return save.GetSignInAppleEmail();
        default: break;
    }
    // Reached with address and password, and also when nobody is signed in. If the address stands
    // for a user name, the name alone is shown, otherwise the address itself.
    const std::string address = save.GetSignInUserEmail(), name = ServerManager::Instance()->UserNameIn(address);
    return name.empty() ? address : name;
}

const std::string& PlayerSignInModule::SignOutNote() const {
    // A shared device gets its own note whether it has a server or not, so this is tested before
    // HasServer.
    if (SaveManager::Instance()->IsMultiAccountEnabled()) return noteSignOutShared;
    return ServerManager::Instance()->HasServer() ? noteSignOutDefault : noteSignOutThisDevice;
}

// ---- Its buttons

void PlayerSignInModule::OnUserEmail() {
    if (m_SignIn.IsRunning() || LostWifiPopUp::ShowIfOffline()) return;
    // An address passes whatever its length. With the default minimum of 4, a user name that
    // counts 3 is refused and one that counts 4 is accepted.
    const bool isNameValid = inputUserEmail->IsAddress() || inputUserEmail->NameLength() >= usernameLengthMin;
    // Clears the message of the previous try. It must run before the marks and the warning below,
    // or the new message would be lost.
    SetText();
    inputUserEmail->EnableError(!isNameValid);
    // Both inputs are judged before the method returns, so the player sees both errors at once.
    // With the default of 6, a password of 5 is marked and one of 6 is not.
    inputUserPassword->EnableError(inputUserPassword->Length() < passwordLengthMin);
    // An empty input gets the error mark but no message about a short name.
    if (!isNameValid && IsPrivateStudyMode() && inputUserEmail->Length() > 0) Warn(messageNameShort);
    if (inputUserEmail->IsError() || inputUserPassword->IsError()) return;

    AnalyticsManager::Instance()->SendSignInButtonEvent(ESignInButtonEvent::SignInButtonUserEmail);
    // The first try never makes an account. That needs the player's yes in AskToMakeAccount.
    SignInWithInputs(false);
    m_SignIn = WaitServerSignIn();
}

// Only hands the data to the server manager; the connection forced by WaitServerSignIn uses it.
// The inputs are read again at each call, so the try that makes an account takes what they hold at
// that moment.
void PlayerSignInModule::SignInWithInputs(bool makesAccount) {
    ServerManager& server = *ServerManager::Instance();
    server.SetUserEmailSignIn(server.SignInAddress(inputUserEmail->GetText()), inputUserPassword->GetText(), makesAccount);
}

void PlayerSignInModule::OnFacebook() { LogInBehindGate(ESocialLogin::Facebook, ESignInButtonEvent::SignInButtonFacebook); }

void PlayerSignInModule::OnGoogle() { LogInBehindGate(ESocialLogin::Google, ESignInButtonEvent::SignInButtonGoogle); }

void PlayerSignInModule::OnApple() {
    // Unlike Facebook and Google, this login doesn't pass the parent's gate.
    if (!LostWifiPopUp::ShowIfOffline()) LogIn(ESocialLogin::Apple, ESignInButtonEvent::SignInButtonApple);
}

void PlayerSignInModule::OnSignOut() {
    // A shared device without a line could sign nobody else in.
    if (SaveManager::Instance()->IsMultiAccountEnabled() && LostWifiPopUp::ShowIfOffline()) return;
    // The account screen does the signing out, so without it open the button has no effect.
    if (IsAnyOpen<PlayerAccountScreen>()) PlayerAccountScreen::Instance()->OnSignOut();
}

// It is the only way out of a screen without an exit, so it needs no connection.
void PlayerSignInModule::OnStudyGroups() {
    ParentAgeGate::Guard(*this, [] { RoleChoicePopUp::Instance()->ShowPopUp(); });
}

void PlayerSignInModule::OnPrivacyPolicy() { OpenLink(Tuner::Instance()->privacyPolicyUrl, EButtonType::PrivacyPolicy); }

void PlayerSignInModule::OnTermsOfUse() { OpenLink(Tuner::Instance()->termsOfUseUrl, EButtonType::TermsOfUse); }

void PlayerSignInModule::OpenLink(const std::string& address, EButtonType button) {
    if (LostWifiPopUp::ShowIfOffline()) return;
    AnalyticsManager::Instance()->SendButtonEvent(SceneLauncher::CurrentSceneType(), button);
    // The address is copied into the callback, since the gate may call it after this method has
    // returned. The button event is already sent by then, whether the gate opens or not.
    ParentAgeGate::Guard(*this, [address] { Device::OpenAddress(address); });
}

// ---- Signing in

void PlayerSignInModule::LogInBehindGate(ESocialLogin provider, ESignInButtonEvent button) {
    if (!LostWifiPopUp::ShowIfOffline()) ParentAgeGate::Guard(*this, [=, this] { LogIn(provider, button); });
}

void PlayerSignInModule::LogIn(ESocialLogin provider, ESignInButtonEvent button) {
    // Tested here and not before the gate, so a sign-in that began while the gate was open counts
    // too.
    if (m_SignIn.IsRunning()) return;
    AnalyticsManager::Instance()->SendSignInButtonEvent(button);
    m_SignIn = WaitForProvider(provider);
}

Routine PlayerSignInModule::WaitForProvider(ESocialLogin provider) {
    PlayerSignInManager& signIn = *PlayerSignInManager::Instance();
    {
        // The flag holds for this block only. While it is up, IsPanelWaiting keeps SwitchState
        // from hiding the overlay when the provider is done, so the overlay stays in place until
        // the server step takes over.
        const RaisedFlag waiting(m_IsSocialLogin);
        if (provider == ESocialLogin::Facebook) signIn.OnLoginFacebook();
        if (provider == ESocialLogin::Google) signIn.OnLoginGoogle();
        if (provider == ESocialLogin::Apple) signIn.OnAppleSignIn();
        while (signIn.IsLoggingIn()) co_await Frame();
    }
    // FinishLogin leaves the provider here after a success and None after a failure, so a
    // cancelled login never reaches the server.
    if (signIn.SocialLogin() == provider) co_await WaitServerSignIn();
    // Needed on both ways: after a failed login nobody else closes the overlay, because the
    // manager left it to this panel.
    ServerConnectorPopUp::Instance()->Hide();
}

// Serves typed inputs and providers alike, as both have prepared their data before. ForceConnect
// starts the try, and the result is read only when the connector has finished.
Routine PlayerSignInModule::WaitServerSignIn() {
    ServerConnectorManager& connector = *ServerConnectorManager::Instance();
    connector.ForceConnect();
    while (connector.IsConnecting()) co_await Frame();
    // Reads and clears the flag in one step, so the next Open doesn't warn about a failure that
    // was already shown here.
    if (!std::exchange(ServerManager::Instance()->isUserEmailError, false)) {
        if (const auto welcome = WelcomeScreen::Instance()) welcome->OnPlayerSignInServerDone();
        co_return;
    }
    // Shown before the question, so the message and the marks are still there if the player
    // answers no.
    ShowSignInFailure();
    const bool isUnknown = ServerManager::Instance()->SignInFailure() == ServerManager::ESignInFailure::NoAccount;
    // Outside study groups a name may be an address without its "@".
    if (isUnknown && (IsPrivateStudyMode() || inputUserEmail->IsAddress())) co_await AskToMakeAccount();
}

// Behind a mistyped name a new, empty account would look as if all songs and stars were lost.
Routine PlayerSignInModule::AskToMakeAccount() {
    ConfirmationPopUp& question = *ConfirmationPopUp::Instance();
    co_await question.Ask(TextUtils::SetParameter(questionNewAccount, Unicode::Trim(inputUserEmail->GetText())));
    // The connection is checked only after a yes, so a no doesn't bring up the offline message.
    if (!question.IsAnswerYes() || LostWifiPopUp::ShowIfOffline()) co_return;
    SignInWithInputs(true);
    // Goes through the same wait again, so a failure of the new account is shown like that of any
    // other try.
    co_await WaitServerSignIn();
}

void PlayerSignInModule::ShowSignInFailure() {
    using enum ServerManager::ESignInFailure;
    const ServerManager::ESignInFailure failure = ServerManager::Instance()->SignInFailure();
    // These two failures say nothing about what was typed, so neither input is marked.
    if (failure == TooManyTries) return Warn(messageTooManyTries);
    if (failure == NoAnswer) return Warn(messageNoAnswer);
    if (failure == NoAccount) {
        // Here the name or address is what didn't match, so the password stays unmarked.
        inputUserEmail->EnableError(true);
        return Warn(messageNoAccount);
    }
    // Handles the failures that are left. In private study mode a user name can also make an
    // account, so a refusal there may mean that the name belongs to somebody else. An address gets
    // the general message in either mode.
    Warn(IsPrivateStudyMode() && !inputUserEmail->IsAddress() ? messageNameTaken : messageRefused);
    inputUserPassword->textInfo->SetText(messageUserPasswordInfoWrong);
    inputUserPassword->EnableError(true);
}

// Writes over the description instead of using a line of its own. The message stays until SetText
// runs again, so a caller that needs both must call SetText first.
void PlayerSignInModule::Warn(const std::string& message) {
    textDescription->SetText(message);
    textDescription->color = inputUserPassword->colorInputInfoError;
}
