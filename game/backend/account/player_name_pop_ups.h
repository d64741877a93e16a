#pragma once

#include "game/ui/popups/pop_up_controller.h"

class Button;
class SignInInput;

// Takes a name that others will see. It must pass the filter and, with a connection, be free; then it is registered and saved.
// The caller waits while IsShowing(), and reads IsAnswerYes().
class NameEntryPopUp : public PopUpController {
public:
    Ref<SignInInput> inputUserName;
    Ref<Button> buttonSave, buttonCancel;
    int usernameLengthMin = 3;
    std::string templateUserName;               // the placeholder
    std::string templateWarningUsernameLength;  // stands below the input while there is no warning
    std::string templateWarningDuplicateName, templateWarningBannedWord, templateWarningNoAnswer;

    void OnInputChange();
    void OnSave();
    void OnCancelled();
    bool IsAnswerYes() const { return m_IsAnswerYes; }

protected:
    void OnCreate() override;
    void Ask(const std::string& placeholder);
    virtual bool IsComplete() const;
    virtual Routine AfterSaving(std::string name) = 0;  // behind the overlay

private:
    Routine Save(std::string name);
    Routine Register(std::string name);
    void Warn(const std::string& warning);

    RoutineHandle m_Saving;
    bool m_IsAnswerYes = false;
};

// Opened before a song is published or a group joined. A player who has a name isn't asked.
class PlayerNameIngamePopUp : public SingletonComponent<PlayerNameIngamePopUp, NameEntryPopUp> {
public:
    bool isDisableSongArtistUpdateFader = false;

    void ShowPopUp();

protected:
    Routine AfterSaving(std::string name) override;
};

// The same, but statistics and published songs keep the old name. No screen places it.
class PlayerNamePopUp : public SingletonComponent<PlayerNamePopUp, NameEntryPopUp> {
public:
    void ShowPopUp();

protected:
    Routine AfterSaving(std::string name) override;
};

// A name with a password, of which only a hash is kept. Nothing opens it.
class PlayerSignInPopUp : public SingletonComponent<PlayerSignInPopUp, NameEntryPopUp> {
public:
    Ref<SignInInput> inputPassword;
    int passwordLengthMin = 6;

    void ShowPopUp();

protected:
    bool IsComplete() const override;
    Routine AfterSaving(std::string name) override;
};
