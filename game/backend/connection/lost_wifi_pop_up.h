#pragma once

#include "game/ui/popups/pop_up_controller.h"

// Says that something needs the internet. It is the gate before every such feature:
//     if (LostWifiPopUp::Instance()->Show(nullptr, true)) return;
class LostWifiPopUp : public SingletonComponent<LostWifiPopUp, PopUpController> {
public:
    Ref<Text> textMessage;
    std::string message, messageWhileNobodyPlays;  // the second one stands over a shared device's sign-in

    // True where it opened: with isCheckConnection only without a valid connection. The caller's object hides meanwhile.
    bool Show(Object* callerObject, bool isCheckConnection);
    static bool ShowIfOffline();  // for what needs the line but no sign-in; true where it opened

protected:
    void OnClosed() override;
    void EnableWorldInput(bool) override {}  // it opens over pop-ups and screens that look after that

private:
    Ref<Object> m_CallerObject;
};
