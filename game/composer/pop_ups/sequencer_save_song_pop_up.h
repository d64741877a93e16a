#pragma once

#include "game/ui/popups/pop_up_controller.h"

class Button;
class InputField;
class Sprite;

// Asks for the song's name, and saves it in place of the one that was opened, or beside it.
class SequencerSaveSongPopUp : public SingletonComponent<SequencerSaveSongPopUp, PopUpController> {
public:
    Ref<InputField> inputField;
    Ref<Text> textDescription, textWarning;
    Ref<Button> buttonReplace, buttonNew;
    std::string templateNewSong, templateOldSong;
    std::string textWarningPublishedSongName, textWarningOtherSong;
    std::string labelSave, labelCopy, labelReplaceOther;
    Asset<Sprite> iconSave, iconReplaceOther;

    void ShowPopUp(bool isAskingBeforeExit);  // then a save leads to the hub
    void OnReplaceSong();
    void OnNewSong();
    void OnExit() override;
    bool IsFirstTimeSongSaved() const { return m_IsFirstTimeSongSaved; }  // in this visit

protected:
    void OnStart() override;
    void OnClosed() override;

private:
    std::string TypedName() const;
    std::string StoredName() const;               // of the song that is gone on with, or none
    bool IsTaken(const std::string& name) const;  // by another song
    void EnableButtons();
    void Warn(const std::string& warning);  // empty: of nothing
    void SaveToFile();

    bool m_IsAskingBeforeExit = false, m_IsFirstTimeSongSaved = false;
};
