#pragma once

#include "game/ui/popups/pop_up_controller.h"

// Takes the consent back. The player then counts as a child, one year below the limit.
class WithdrawConsentPopUp : public SingletonComponent<WithdrawConsentPopUp, PopUpController> {
public:
    Ref<Object> buttonPrivacyPolicy;

    void ShowPopUp();  // in the place of the settings, on their shade
    void OnYes();
    void OnNo();
    void OnPrivacyPolicy();

protected:
    void OnClosed() override;

private:
    bool m_IsAnswerYes = false;
};
