#pragma once

#include "game/outreach/in_app_message_data.h"
#include "game/ui/popups/pop_up_controller.h"

class Image;
class Sprite;
class TutorialButtonTap;

// Shows the hub's message of this run. Closing uses it up; its button leads to what it speaks of.
class InAppMessagePopUp : public SingletonComponent<InAppMessagePopUp, PopUpController> {
public:
    Ref<Image> picture;
    Asset<Sprite> imageDefault, imageHatShop, imageEconomy, imageDailyChallenge;
    Ref<Text> textMessage;
    Ref<Object> buttonAction, buttonClose;  // one of the two shows
    Ref<TutorialButtonTap> hint;            // leads a newcomer into the song that it speaks of, or else away
    Ref<Object> fingerIntoSong, fingerAway;
    int defaultFontSize = 44;

    void ShowPopUp();  // if a message is ready, and the first-time guide allows it
    void OnClick();
    void OnExit() override;
    void ForceClose() override;  // the message stays ready

    // From anywhere on the hub: turns the planet to the pack's world and starts it. An unknown pack leaves the hub as it is.
    void OnChooseSongPack(int songId);

    static std::string ShortName(std::string_view songPackName);

protected:
    void OnKeyboardInput(EKeyboardInput key) override;
    void OnClosed() override;

private:
    Routine ShowWhenFree();
    Routine OpenSongPack(int songId);
    std::string Words() const;
    Asset<Sprite> ChoosePicture() const;
    void RunAction();

    InAppMessageData m_Message;
    RoutineHandle m_Waiting;
    int m_SongId = InAppMessageData::NoValue;
    bool m_IsActionChosen = false;
};
