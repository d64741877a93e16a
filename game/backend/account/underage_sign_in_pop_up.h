#pragma once

#include "game/ui/popups/pop_up_controller.h"

// Hands a child's device to a parent, who gives the own age and then answers the consent. With a yes that age is the player's.
class UnderageSignInPopUp : public SingletonComponent<UnderageSignInPopUp, PopUpController> {
public:
    Ref<Text> textDescription;
    Ref<Object> buttonClose;
    std::string descriptionPrivacyConsentEnabled, descriptionPrivacyConsentDisabledAndroid, messageSignInUnderAge;

    static bool IsWaiting() { return Instance() && Instance()->IsWaitForUnderageSignIn(); }
    static bool IsForced();  // the first question at the start can't be closed

    void ShowPopUp(bool immediate = false, std::optional<bool> isFaderImmediate = {});
    void OnSignIn();
    void OnExit() override;
    void ForceClose() override;

    // From the parent's tap to the last answer. Its fader stands meanwhile, and the world's input stays off.
    bool IsWaitForUnderageSignIn() const { return m_IsWaitForUnderageSignIn; }

protected:
    void OnClosed() override;
    void EnableCanvas(bool enable) override;
    void EnableWorldInput(bool enable) override;

private:
    Routine WaitForAge();
    Routine AskForAge();
    Routine AskParentOf(int age);

    RoutineHandle m_WaitForAge;
    bool m_IsWaitForUnderageSignIn = false;
};
