/*
 * Asks for a name and saves the composer's song under it. ShowPopUp fills in a name, and
 * EnableButtons then decides after each edit or library change which buttons can be used and what
 * they say. Both buttons close the pop-up and end in SaveToFile, but replacing may first remove
 * one song and rename another. What follows the closing, the hub or the composer's tutorials,
 * hangs on m_IsAskingBeforeExit and is settled in OnClosed.
 */
#include "game/composer/pop_ups/sequencer_save_song_pop_up.h"

#include "engine/data/unicode.h"
#include "engine/drawing/sprite.h"
#include "engine/interface/button.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/context/tuner.h"
#include "game/core/sound/sound_manager.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(SequencerSaveSongPopUp, PopUpController, inputField, textDescription, textWarning, buttonReplace, buttonNew,
          templateNewSong, templateOldSong, textWarningPublishedSongName, textWarningOtherSong, labelSave, labelCopy,
          labelReplaceOther, iconSave, iconReplaceOther, OnReplaceSong, OnNewSong)

namespace {
UserSongManager& Library() { return *UserSongManager::Instance(); }
SequencerScreenMain& Composer() { return *SequencerScreenMain::Instance(); }
}  // namespace

void SequencerSaveSongPopUp::OnStart() {
    PopUpController::OnStart();
    inputField->limit = Tuner::Instance()->sequencerSongNameMaxLength;
    inputField->onEdit.Add(this, &SequencerSaveSongPopUp::EnableButtons);
    // What comes from another device may bear the typed name, or be the stored song's new one. The composer hears of it first.
    const auto look = [this] {
        // While closed the buttons may go stale, as ShowPopUp works them out again.
        if (IsOpen()) EnableButtons();
    };
    Library().onSongsChanged.Add(this, look);
    ServerPublishedSongsManager::Instance()->onSongsChanged.Add(this, look);
}

void SequencerSaveSongPopUp::ShowPopUp(bool isAskingBeforeExit) {
    m_IsAskingBeforeExit = isAskingBeforeExit;
    const std::string stored = StoredName();
    // Setting the text raises no edit event, so EnableButtons has to be called by hand below.
    inputField->SetTextWithoutEvent(stored.empty() ? Composer().UnsavedName() : stored);
    textDescription->SetText(IsTaken(stored) ? templateOldSong : templateNewSong);
    EnableButtons();
    Composer().DeactivateTutorials();
    Open();
}

std::string SequencerSaveSongPopUp::TypedName() const { return std::string(Unicode::Trim(inputField->GetText())); }

// A published song stays as it is: what the child makes of it is a new one.
std::string SequencerSaveSongPopUp::StoredName() const {
    const std::string name = Composer().StoredName();
    // With an empty result the song counts as never saved, so the replace path can't rename the
    // published one.
    return Library().IsMySongPublishedWithName(name) ? "" : name;
}

// What the composer has stored unasked makes room for the same song.
bool SequencerSaveSongPopUp::IsTaken(const std::string& name) const {
    // The name the composer uses for unsaved work therefore counts as free, even when a song is
    // stored under it.
    return Library().IsExistsMySong(name) && name != Composer().UnsavedName();
}

// A song that has never been saved has nothing to be a copy of, so it has one button.
void SequencerSaveSongPopUp::EnableButtons() {
    const std::string name = TypedName(), stored = StoredName();
    const bool isPublished = Library().IsMySongPublishedWithName(name), isTaken = IsTaken(name);
    // Say "A" is stored. Typing "B", the name of another unpublished song, makes isOther true:
    // replacing is offered with a warning, and the new button is off. Typing a free "C" leaves
    // both buttons on, to rename "A" or to make a copy. With nothing stored, a free name shows
    // only the new button.
    const bool isOther = isTaken && !isPublished && name != stored, hasChoice = isOther || IsTaken(stored);
    // An empty text hides the warning. A published name is never isOther, so the two warnings
    // don't compete.
    Warn(isOther ? textWarningOtherSong : "");
    if (isPublished) Warn(textWarningPublishedSongName);
    buttonReplace->Owner().SetActive(hasChoice);
    buttonReplace->SetInteractable(!name.empty() && !isPublished);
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

void SequencerSaveSongPopUp::OnReplaceSong() {
    if (!IsOpen()) return;
    Close();
    const std::string name = TypedName(), stored = StoredName();
    AnalyticsManager::Instance()->SendSequencerSaveSongReplaceEvent(name);
    // With "A" stored and "B" typed, any old "B" goes first with its preview, which frees the
    // name, and "A" becomes "B" before the save. No "A" is left behind. With the same name, or
    // nothing stored, the save alone is enough.
    if (name != stored && !stored.empty()) {
        SongPreviewManager::Instance()->RemoveMySongWithName(name);
        Library().RemoveMySong(name);
        Library().RenameMySong(stored, name);
    }
    SaveToFile();
}

void SequencerSaveSongPopUp::OnNewSong() {
    if (!IsOpen()) return;
    Close();
    AnalyticsManager::Instance()->SendSequencerSaveSongNewEvent(TypedName());
    SaveToFile();
}

void SequencerSaveSongPopUp::SaveToFile() {
    m_IsFirstTimeSongSaved = true;
    Composer().SaveToLibrary(TypedName());
    SoundManager::Instance()->PlaySoundUnlock();
}

void SequencerSaveSongPopUp::OnExit() {
    if (!IsOpen()) return;
    // Cleared before closing, because OnClosed reads it: leaving the question must keep the child
    // in the composer, not lead to the hub.
    m_IsAskingBeforeExit = false;
    Close();
}

void SequencerSaveSongPopUp::OnClosed() {
    if (m_IsAskingBeforeExit) return Composer().ExitToHub();
    Composer().ActivateTutorials();
}
