#pragma once

#include "game/types/analytics_types.h"
#include "game/ui/popups/pop_up_controller.h"

class LayoutGroup;

// Makes the Slider on its object the music's volume.
class SettingsMusicVolumeSlider : public Component {
public:
    void Init();    // shows the saved volume
    void OnExit();  // saves it

protected:
    void OnCreate() override;
};

// The music's volume, what the notes wear, and what grown-ups need. It opens over the hub and from a puzzle's pause menu.
class SettingsPopUp : public SingletonComponent<SettingsPopUp, PopUpController> {
public:
    Ref<LayoutGroup> verticalLayoutGroup;
    float verticalSpacing = 90;  // half as much again without the grown-ups' buttons
    Ref<SettingsMusicVolumeSlider> musicVolumeSlider;
    Ref<Text> textPlayerId, textGameVersion;
    std::string textPlayerIdTitle, textGameVersionTitle;
    Ref<Object> parentButtons, buttonPlayerAccount, buttonUnderage, buttonWithdrawConsent, buttonStudyGroups;
    Ref<Object> buttonPrivacyPolicy, buttonTermsOfUse, buttonFollowUs;
    Ref<Object> playerAccountExclamation;
    bool isWithdrawConsentReload = false;  // the consent was withdrawn, and the reconnection is to reload the screen

    void ShowPopUp(bool isFaderImmediate = false);
    void Init();  // shows what is saved
    void OnExit() override;
    void ForceClose() override;

    void OnPlayerAccount();
    void OnPrivacyPolicy();
    void OnTermsOfUse();
    void OnUnderage();
    void OnStudyGroups();
    void OnFollowUs();
    void OnWithdrawConsent();
    void WithdrawConsentAction();  // the player has confirmed it

protected:
    void OnCreate() override;
    void OnClosed() override;
    void EnableWorldInput(bool enable) override;

private:
    void OnSceneLoaded();
    void RefreshButtons();
    void OpenLink(const std::string& address, EButtonType button);
    void GiveWayTo(void (*openNext)());
    void SaveVolume();

    void (*m_OpenNext)() = nullptr;
};
