#pragma once

#include "game/ui/popups/pop_up_controller.h"

class Button;
class InstrumentItem;

// The device is online, but nobody could be signed in. After a retry that works, the tap that led here is repeated.
class LostServerConnectionPopUp : public SingletonComponent<LostServerConnectionPopUp, PopUpController> {
public:
    void ShowPopUp();
    // The tap to repeat; after ShowPopUp.
    void SetInstrumentItem(InstrumentItem* item);
    void SetItemButton(Button* itemButton);
    void OnConnect();

protected:
    void OnClosed() override;

private:
    Routine WaitForConnection();

    Ref<InstrumentItem> m_InstrumentItem;
    Ref<Button> m_ItemButton;
    bool m_IsReconnected = false;
};
