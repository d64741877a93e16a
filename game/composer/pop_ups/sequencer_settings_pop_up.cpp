/*
 * Steps through the song's length, scale, key and time signature. Length and time signature go
 * into the song at once, while scale and key are kept as pending values and reach it only in
 * OnClosed, so trying out several doesn't convert the notes each time. A handler that changes
 * something ends in OnSongChanged, which marks the song as changed and shows the values again.
 * OnOpen must run first, since it loads the pending values from the song.
 */
#include "game/composer/pop_ups/sequencer_settings_pop_up.h"

#include "engine/data/unicode.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/composer/pop_ups/sequencer_save_song_pop_up.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/ui/popups/message_pop_up.h"

COMPONENT(SequencerSettingsPopUp, PopUpController, validScaleTypes, textValueSongLength, textValueSongScale, textValueSongKey,
          textValueSongTimeSignature, fontSizeOptionsBig, fontSizeOptionsSmall, isForceSongSaveBeforeScaleChange,
          messageSaveToChangeScale, OnSongLength, OnSongScale, OnSongKey, OnTimeSignature)

namespace {
SequencerManager& Song() { return *SequencerManager::Instance(); }

// The next of the rising options, also from a value that is none of them.
template <class T>
T Stepped(const std::vector<T>& options, T value, int direction) {
    // The options must be sorted upwards and not be empty. With 8, 16 and 32, going up from 12
    // gives 16, from 16 gives 32, and from 32 goes round to 8.
    if (direction > 0) {
        const auto above = std::ranges::upper_bound(options, value);
        return above == options.end() ? options.at(0) : *above;
    }
    // Finds the first option that isn't below the value and takes the one before it: with 8, 16
    // and 32, going down from 12 gives 8, and from 8 goes round to 32.
    const auto notBelow = std::ranges::lower_bound(options, value);
    return notBelow == options.begin() ? options.at(options.size() - 1) : *(notBelow - 1);
}
}  // namespace

void SequencerSettingsPopUp::OnOpen() {
    AnalyticsManager::Instance()->SendButtonEvent(ESceneType::Sequencer, EButtonType::SettingsOpen);
    // The song's own scale and key stay untouched while the pop-up is open, so OnClosed can
    // compare against them.
    m_NewScaleType = Song().ScaleType();
    m_NewScaleKey = Song().ScaleKey();
    m_HasChanged = false;
    ShowValues();
    SequencerScreenMain::Instance()->DeactivateTutorials();
    Open();
}

void SequencerSettingsPopUp::ShowValues() {
    const std::string scale = NoteManager::Instance()->GetScaleTypeText(m_NewScaleType);
    textValueSongLength->SetText(std::to_string(Song().SongLength()));
    // Each word gets its own line, and a name with a space gets the smaller font to fit.
    textValueSongScale->SetText(Unicode::Replace(scale, " ", "\n"));
    textValueSongScale->SetFontSize(scale.find(' ') == scale.npos ? fontSizeOptionsBig : fontSizeOptionsSmall);
    textValueSongKey->SetText(NoteManager::GetScaleKeyText(m_NewScaleKey));
    textValueSongTimeSignature->SetText(Join(BeatsPerBar(Song().TimeSignature()), "/4"));
}

void SequencerSettingsPopUp::OnSongChanged() {
    m_HasChanged = true;
    SequencerScreenMain::Instance()->SetSongChanged();
    ShowValues();
}

void SequencerSettingsPopUp::OnSongLength(int direction) {
    Song().SetSongLength(Stepped(Song().settingsOptionSongLength, Song().SongLength(), direction));
    OnSongChanged();
}

void SequencerSettingsPopUp::OnSongScale(int direction) {
    // A borrowed song must have been saved once in this visit before its scale may change, if the
    // setting asks for it. The message is shown instead, and the pending scale stays as it was.
    const bool isBorrowed = Song().isImportedSong || Song().isCustomSongPack || Song().IsPracticeSong();
    if (isForceSongSaveBeforeScaleChange && isBorrowed && !SequencerSaveSongPopUp::Instance()->IsFirstTimeSongSaved()) {
        return MessagePopUp::Instance()->ShowPopUp(messageSaveToChangeScale);
    }
    // Stepping compares the enum's values, so validScaleTypes has to be listed in their order.
    m_NewScaleType = Stepped(validScaleTypes, m_NewScaleType, direction);
    OnSongChanged();
}

void SequencerSettingsPopUp::OnSongKey(int direction) {
    // The added octave keeps the remainder from going negative: a step down from 0 gives (0 - 1 +
    // 12) % 12 = 11, and a step up from 11 gives 24 % 12 = 0.
    m_NewScaleKey = Note::C1 + (ToInt(m_NewScaleKey) + direction + SemitonesPerOctave) % SemitonesPerOctave;
    OnSongChanged();
}

void SequencerSettingsPopUp::OnTimeSignature() {
    const bool isFour = Song().TimeSignature() == ETimeSignature::FourByFour;
    Song().SetTimeSignature(isFour ? ETimeSignature::ThreeByFour : ETimeSignature::FourByFour);
    Song().UpdateMainData();
    OnSongChanged();
}

void SequencerSettingsPopUp::OnExit() {
    if (!IsOpen()) return;
    AnalyticsManager& analytics = *AnalyticsManager::Instance();
    analytics.SendButtonEvent(ESceneType::Sequencer, EButtonType::SettingsClose);
    analytics.SendSequencerSettings_SongLength(Song().SongLength());
    analytics.SendSequencerSettings_TimeSignature();
    // The pending values are sent, as the song doesn't have them yet.
    analytics.SendSequencerSettings_SongScale(NoteManager::Instance()->GetScaleTypeText(m_NewScaleType));
    analytics.SendSequencerSettings_SongKey(NoteManager::GetScaleKeyText(m_NewScaleKey));
    Close();
}

void SequencerSettingsPopUp::OnClosed() {
    SequencerScreenMain& screen = *SequencerScreenMain::Instance();
    if (m_HasChanged) screen.SetSongChanged();  // a save from behind this pop-up took nothing that costs notes
    // Going round and back to the old scale and key ends here without converting any notes.
    if (m_NewScaleType != Song().ScaleType() || m_NewScaleKey != Song().ScaleKey())
        screen.ChangeScale(m_NewScaleType, m_NewScaleKey);
    screen.SwitchToMainScreen();
}
