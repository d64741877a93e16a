#pragma once

#include "game/ui/popups/pop_up_controller.h"

class Button;
class InputField;

// Asks for another name for a song that can't be published under its own, and renames it. The caller waits while IsShowing().
class PublishSongRenamePopUp : public SingletonComponent<PublishSongRenamePopUp, PopUpController> {
public:
    Ref<InputField> inputField;
    Ref<Text> textWarningPublishedSongName;
    Ref<Button> buttonPublish;
    std::string templateWarningDuplicateName, templateWarningBannedWord;

    void ShowPopUp(const std::string& songId, bool isBannedWord);
    void OnValidateInput();
    void OnPublish();
    bool IsValidSongName() const { return m_IsValidSongName; }  // the song has been renamed

    static bool IsRefused(std::string_view songName);  // whoever else bears it

private:
    void Warn(const std::string& warning);

    std::string m_SongId;
    bool m_IsValidSongName = false;
};
