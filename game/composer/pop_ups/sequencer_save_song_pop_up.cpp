#include "game/composer/pop_ups/sequencer_save_song_pop_up.h"

#include "engine/data/unicode.h"
#include "engine/interface/button.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/context/tuner.h"
#include "game/core/sound/sound_manager.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(SequencerSaveSongPopUp, PopUpController, inputField, textDescription, textWarning, buttonReplace, buttonNew,
          templateNewSong, templateOldSong, textWarningPublishedSongName, textWarningOtherSong, labelSave, labelCopy,
          labelReplaceOther, iconSave, iconReplaceOther, OnReplaceSong, OnNewSong)

namespace {
UserSongManager& Library() { return *UserSongManager::Instance(); }
}  // namespace

void SequencerSaveSongPopUp::OnCreate() {
    inputField->limit = Tuner::Instance()->sequencerSongNameMaxLength;
    inputField->onEdit.Add(this, &SequencerSaveSongPopUp::EnableButtons);
}

void SequencerSaveSongPopUp::ShowPopUp(bool isAskingBeforeExit) {
    const SequencerManager& song = *SequencerManager::Instance();
    m_IsAskingBeforeExit = isAskingBeforeExit;
    m_OldSongName = song.IsPracticeSong() ? SongSource::GetTemplateSongName(song.practiceSongName) : song.GetCurrentSongName();
    if (const std::string stored = SequencerScreenMain::Instance()->StoredName(); !stored.empty()) m_OldSongName = stored;
    m_IsMySongPublished = Library().IsMySongPublishedWithName(m_OldSongName);
    inputField->SetTextWithoutEvent(m_IsMySongPublished ? SequencerScreenMain::Instance()->UnsavedName() : m_OldSongName);
    textDescription->SetText(IsTaken(m_OldSongName) ? templateOldSong : templateNewSong);
    EnableButtons();
    SequencerScreenMain::Instance()->DeactivateTutorials();
    Open();
}

std::string SequencerSaveSongPopUp::TypedName() const { return std::string(Unicode::Trim(inputField->GetText())); }

// What the composer has stored unasked makes room for the same song.
bool SequencerSaveSongPopUp::IsTaken(const std::string& name) const {
    return Library().IsExistsMySong(name) && name != SequencerScreenMain::Instance()->UnsavedName();
}

// A song that has never been saved has nothing to be a copy of, so it has one button.
void SequencerSaveSongPopUp::EnableButtons() {
    const std::string name = TypedName();
    const bool isTaken = IsTaken(name), isOther = isTaken && name != m_OldSongName;
    const bool hasChoice = isTaken || IsTaken(m_OldSongName);
    Warn(isOther ? textWarningOtherSong : "");
    buttonReplace->Owner().SetActive(hasChoice);
    buttonReplace->SetInteractable(!name.empty() && !m_IsMySongPublished);
    PaperButton& replace = *buttonReplace->Get<PaperButton>();
    replace.SetLabel(isOther ? labelReplaceOther : labelSave);
    replace.SetIcon(isOther ? iconReplaceOther : iconSave);
    replace.SetButtonStyle(isOther ? EGuiButtonType::No : EGuiButtonType::Yes);
    buttonNew->SetInteractable(!name.empty() && !isTaken);
    buttonNew->Get<PaperButton>()->SetLabel(hasChoice ? labelCopy : labelSave);
}

void SequencerSaveSongPopUp::Warn(const std::string& warning) {
    textWarning->Owner().SetActive(!warning.empty());
    textWarning->SetText(warning);
}

bool SequencerSaveSongPopUp::RefusePublishedName() {
    if (!Library().IsMySongPublishedWithName(TypedName())) return false;
    Warn(textWarningPublishedSongName);
    buttonReplace->SetInteractable(false);
    buttonNew->SetInteractable(false);
    return true;
}

void SequencerSaveSongPopUp::OnReplaceSong() {
    if (!IsOpen() || RefusePublishedName()) return;
    const std::string name = TypedName();
    AnalyticsManager::Instance()->SendSequencerSaveSongReplaceEvent(name);
    if (name != m_OldSongName && Library().IsExistsMySong(m_OldSongName)) {
        SongPreviewManager::Instance()->RemoveMySongWithName(name);
        Library().RemoveMySong(name);
        Library().RenameMySong(m_OldSongName, name);
    }
    SaveToFile();
}

void SequencerSaveSongPopUp::OnNewSong() {
    if (!IsOpen() || RefusePublishedName()) return;
    AnalyticsManager::Instance()->SendSequencerSaveSongNewEvent(TypedName());
    SaveToFile();
}

void SequencerSaveSongPopUp::SaveToFile() {
    m_IsFirstTimeSongSaved = true;
    SequencerScreenMain::Instance()->SaveToLibrary(TypedName());
    SoundManager::Instance()->PlaySoundUnlock();
    Close();
}

void SequencerSaveSongPopUp::OnExit() {
    if (!IsOpen()) return;
    m_IsAskingBeforeExit = false;
    Close();
}

void SequencerSaveSongPopUp::OnClosed() {
    SequencerScreenMain& screen = *SequencerScreenMain::Instance();
    if (m_IsAskingBeforeExit) return screen.ExitToHub();
    screen.ActivateTutorials();
}
