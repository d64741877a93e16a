#pragma once

#include "game/ui/popups/pop_up_controller.h"

// Asks a grown-up whether the game may collect data about how it is used. Either answer ends the asking.
class PrivacyConsentPopUp : public SingletonComponent<PrivacyConsentPopUp, PopUpController> {
public:
    Ref<Object> buttonCancel, buttonPrivacyPolicy;

    // The one switch for all that collects data. Analytics also need the consent, and stay off in study mode.
    static void SetPlayerFullAge(bool enable);
    static void TakeBack();  // the consent, and with it all that was noted

    void ShowPopUp();
    void OnAgree() { Answer(true); }
    void OnCancel() { Answer(false); }
    void OnPrivacyPolicy();

protected:
    void OnClosed() override;
    void EnableWorldInput(bool enable) override;

private:
    void Answer(bool isGiven);
};
