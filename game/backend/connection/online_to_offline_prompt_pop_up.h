#pragma once

#include "game/ui/popups/pop_up_controller.h"

class PaperButton;

// Stands over the study groups while the device is offline. It goes by itself when the connection is back; its button
// leaves the groups.
class OnlineToOfflinePromptPopUp : public SingletonComponent<OnlineToOfflinePromptPopUp, PopUpController> {
public:
    Ref<Text> textMessage;
    Ref<PaperButton> textButton;

    void ShowPopUp(bool isShowFader) { ShowPopUp({}, {}, isShowFader); }
    void ShowPopUp(const std::string& messageText, const std::string& buttonText, bool isShowFader);  // an empty text: as it is
    void OnButtonAction();
    void Close() { PopUpController::Close(); }

protected:
    void OnFrame() override;
    void OnClosed() override;
    void EnableWorldInput(bool enable) override;

private:
    bool m_IsButtonAction = false;
};
