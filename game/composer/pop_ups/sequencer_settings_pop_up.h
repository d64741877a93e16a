#pragma once

#include "game/music/theory/note.h"
#include "game/types/music_types.h"
#include "game/ui/popups/pop_up_controller.h"

// The song's length, scale, key and time signature. The notes follow a new scale or key as it closes.
class SequencerSettingsPopUp : public SingletonComponent<SequencerSettingsPopUp, PopUpController> {
public:
    std::vector<ScaleType> validScaleTypes;
    Ref<Text> textValueSongLength, textValueSongScale, textValueSongKey, textValueSongTimeSignature;
    float fontSizeOptionsBig = 60, fontSizeOptionsSmall = 40;  // of one line, and of two
    bool isForceSongSaveBeforeScaleChange = false;             // for songs from packs and practice runs
    std::string messageSaveToChangeScale;

    void OnOpen();
    void OnExit() override;

    // One step up or down, going round.
    void OnSongLength(int direction);
    void OnSongScale(int direction);
    void OnSongKey(int direction);
    void OnTimeSignature();

protected:
    void OnClosed() override;

private:
    void OnSongChanged();
    void ShowValues();

    ScaleType m_NewScaleType = ScaleType::Major;
    Note m_NewScaleKey = Note::C1;
    bool m_HasChanged = false;  // since it opened
};
