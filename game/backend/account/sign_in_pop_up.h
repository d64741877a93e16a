#pragma once

#include "game/ui/popups/pop_up_controller.h"

class Button;
class SignInInput;

// On a classroom device each pupil signs in here, or makes an account, before the game connects. The ServerManager opens it
// again for as long as the backend refuses.
class SignInPopUp : public SingletonComponent<SignInPopUp, PopUpController> {
public:
    enum class EPageType { SignIn, Create };

    int usernameLengthMin = 4, passwordLengthMin = 6;
    std::string templateInfoUsernameRequirements, templateInfoUsernameNotExist, templateInfoUsernameTaken;
    std::string templateInfoPasswordRequirements;
    std::string templateWarningInputUsernameBanned, templateWarningInputUsernameNotExist, templateWarningInputUsernameTaken;
    std::string templateWarningInputWrongPassword;
    std::string placeholderUsername, placeholderPassword;
    std::string messageSignIn, messageCreate, messageNameShort, messageNameTaken, messageTooManyTries, messageNoAnswer;
    Color colorPlaceholderTextNormal;
    Ref<Text> textMessage;
    Ref<SignInInput> inputUsername, inputPassword;
    Ref<Button> buttonSignIn, buttonCreate;
    Ref<Object> buttonCancel, buttonCreatePage;

    void ShowPopUp();  // on any other device it shows nothing, and is signed in at once
    void Reset();      // for the next pupil
    void ShowPageSignIn() { ShowPage(EPageType::SignIn); }
    void ShowPageCreate() { ShowPage(EPageType::Create); }
    void ShowErrorUsernameTaken();
    void ShowErrorWrongUsername();
    void ShowErrorWrongPassword();
    void OnInputChange();
    void OnButtonConfirm();

    bool IsSignedIn() const { return m_IsSignedIn; }  // the pupil has confirmed; the backend has yet to agree
    EPageType PageType() const { return m_PageType; }

private:
    void ShowPage(EPageType page);
    void ShowMessage(const std::string& warning = {});
    void ShowWhyItFailed();
    void EnableError(SignInInput& input, const std::string& warning, std::string info);  // perhaps the input's own
    void ClearError(SignInInput& input);
    void TellOfShortName();
    bool IsComplete() const;

    EPageType m_PageType = EPageType::SignIn;
    std::string m_TypedName;  // so that it needn't be typed again on the other page
    bool m_IsSignedIn = false, m_IsPageShown = false, m_IsNameShort = false;
};
