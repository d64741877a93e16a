#pragma once

#include "engine/objects/component.h"

class Button;
class PaperButton;
class PlayerAgeInfo;
class SignInInput;

// The form in which a player chooses a public name and tells an age: on the welcome's third page, and on the edit screen.
class PlayerProfileModule : public Component {
public:
    Ref<Object> parentContent;
    Ref<PlayerAgeInfo> playerAgeInfo;  // its host's
    Ref<SignInInput> inputPlayerProfileName;
    int playerNameLengthMin = 3;
    Ref<Object> parentPlayerProfileAge;
    Ref<PaperButton> buttonPlayerProfileAge;
    std::string templateNamePlaceholder, templateNameInfo, templateNoAge;
    std::string templateWarningDuplicateName, templateWarningBannedWord, templateWarningNoAnswer;
    Ref<Button> buttonProfileSave;
    Ref<Object> parentButtonAlreadyMember, parentButtonSkip;
    Ref<Object> parentButtonExit;  // its host's; may be none

    void ShowContent(bool enable);
    void GiveOldPlayerName(std::optional<std::string> name) { m_OldPlayerName = std::move(name); }  // it isn't checked again
    void SetProfileCreationDefaultValues();

    void OnPlayerProfileInputChange();
    void OnClickPlayerProfileAge();
    void OnButtonPlayerAgeInfo();
    void OnPlayerProfileSave();
    void OnButtonSkip();
    void OnButtonAlreadyMember();

    void SavePlayerProfileNameAge();     // after a sign-in: on the device only, and only what the account lacks
    Routine OnUpdatePlayerArtistName();  // in the player's songs

    bool IsSavingProfile() const { return m_Saving.IsRunning(); }
    bool ProfileSaveSuccess() const { return m_ProfileSaveSuccess; }  // also after a skip

private:
    void SetAge(int age);
    int Age() const;
    void HideWarning();
    void Warn(const std::string& warning);
    Routine AskForAge();
    Routine SavePlayerProfile(std::string name, int age);
    bool IsUsable(const std::string& name) const;
    Routine CheckAndRegister(std::string name);
    Routine AnnounceName(std::string name);

    std::optional<std::string> m_OldPlayerName;
    RoutineHandle m_Saving, m_Asking;
    int m_Age = 0;  // as it was chosen here; 0: not yet
    bool m_ProfileSaveSuccess = false;
};
