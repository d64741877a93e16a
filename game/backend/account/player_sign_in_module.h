#pragma once

#include "engine/objects/component.h"
#include "game/types/analytics_types.h"
#include "game/types/backend_types.h"

class Image;
class InputField;
class Text;

// An input with the line of information below it, which turns into a warning.
class SignInInput : public Component {
public:
    Ref<InputField> field;
    Ref<Image> rim;
    Ref<Text> textInfo;
    Color colorRimNormal, colorInputInfoNormal, colorInputInfoError;

    const std::string& GetText() const;
    int Length() const;
    bool IsAddress() const;
    int NameLength() const;  // of an address, or of what counts in a user name
    void SetTexts(const std::string& placeholder, const std::string& info);
    void Empty();  // without the field's event
    void EnableError(bool enable);
    bool IsError() const { return m_IsError; }

private:
    bool m_IsError = false;
};

// The account panel: signs in with an address or a user name and its password, or with a provider, or shows who is signed in. An
// address also makes an account; a user name does so only for a teacher or a student on a device of their own.
class PlayerSignInModule : public Component {
public:
    std::string templateTitleSignInDefault, templateTitleSignInPrivateTeacherMode, templateTitleSignInPrivateStudentMode;
    std::string templateDescriptionSignInDefault, templateDescriptionSignInThisDevice, templateDescriptionSignInPrivateStudyMode;
    std::string templateUserEmailPlaceholderDefault, templateUserPasswordPlaceholderDefault;
    std::string templateUserEmailPlaceholderPrivateStudyMode, templateUserPasswordPlaceholderPrivateStudyMode;
    std::string templateInfoUserEmailDefault, templateInfoUserPasswordDefault;
    std::string templateInfoUserEmailPrivateStudyMode, templateInfoUserPasswordPrivateStudyMode;
    std::string messageUserPasswordInfoWrong, messageNoEmail;
    std::string messageNameShort, messageNameTaken;  // in the description's place, as the next five; both of a user name
    std::string messageRefused, messageNoAccount, messageNewPassword, messageTooManyTries, messageNoAnswer;
    std::string questionNewAccount;
    std::string noteSignOutDefault, noteSignOutThisDevice, noteSignOutShared;
    int usernameLengthMin = 4, passwordLengthMin = 6;

    Ref<Object> contentSignIn, contentSignOut;
    Ref<Text> textTitle, textDescription, textSignOutEmail, textSignOutNote;
    Ref<SignInInput> inputUserEmail, inputUserPassword;
    Ref<Object> buttonFacebook, buttonGoogle, buttonStudyGroups, parentLegalLinks, buttonPrivacyPolicy, buttonTermsOfUse;
    Ref<Object> buttonExit;  // may be none

    void Open();
    void RefreshContent();

    void OnUserEmail();
    void OnFacebook();
    void OnGoogle();
    void OnApple();
    void OnSignOut();
    void OnStudyGroups();
    void OnPrivacyPolicy();
    void OnTermsOfUse();
    void OnInputChangeUserEmail() { inputUserEmail->EnableError(false); }
    void OnInputChangeUserPassword() { inputUserPassword->EnableError(false); }

    bool IsCurrenctlySocialLogin() const { return m_IsSocialLogin; }  // it waits for a provider

private:
    void SetText();
    void SetButtons();
    std::string SignedInEmail() const;
    const std::string& SignOutNote() const;
    void Warn(const std::string& message);
    void LogInBehindGate(ESocialLogin provider, ESignInButtonEvent button);
    void LogIn(ESocialLogin provider, ESignInButtonEvent button);
    void OpenLink(const std::string& address, EButtonType button);
    Routine WaitForProvider(ESocialLogin provider);
    void SignInWithInputs(bool makesAccount);
    Routine WaitServerSignIn();
    Routine AskToMakeAccount();
    void ShowSignInFailure();

    RoutineHandle m_SignIn;
    bool m_IsSocialLogin = false;
};
