#pragma once

#include "game/ui/popups/pop_up_controller.h"

class Image;

// Tells the player something. A message raised over another one takes its place.
class MessagePopUp : public SingletonComponent<MessagePopUp, PopUpController> {
public:
    float durationAutoClose = 2;  // seconds of game time, after it has opened
    Ref<Object> titleRoom;        // keeps the message clear of the title
    std::vector<Ref<Image>> imagePopUp, imageTitle;
    Ref<Text> textTitle, textMessage;
    Color colorMessage, colorMessageNoPopUp;

    void ShowPopUp(const std::string& message, bool isFaderImmediate = false) { ShowPopUp({}, message, isFaderImmediate); }
    void ShowPopUp(const std::string& title, const std::string& message, bool isFaderImmediate);  // an empty title: none
    // The same without a frame, straight on the fader.
    void ShowFaderMessage(const std::string& message, bool isFaderImmediate = false) {
        ShowFaderMessage({}, message, isFaderImmediate);
    }
    void ShowFaderMessage(const std::string& title, const std::string& message, bool isFaderImmediate);
    // A literal message after a title would be taken for the flag.
    void ShowPopUp(const std::string&, const char*) = delete;
    void ShowFaderMessage(const std::string&, const char*) = delete;

    void SetAutoClose();  // for the message that shows
    void OnExit() override;
    void ForceClose() override;

protected:
    void OnFrame() override;
    void OnKeyboardInput(EKeyboardInput) override { OnExit(); }
    void EnableWorldInput(bool enable) override;

private:
    void Present(const std::string& title, const std::string& message, bool isFramed, bool isFaderImmediate);

    std::optional<float> m_AutoCloseTimer;
};
