/*
 * Holds a song back from publishing until the player gives it a name that passes the checks.
 * Opening it shows the stored name under a warning with the button off; an edit hides the warning,
 * and publishing either warns again or renames the song and closes. The caller reads
 * IsValidSongName() afterwards, which stays false if the pop-up was closed without a rename.
 */
#include "game/library/screen/publish_song_rename_pop_up.h"

#include "engine/data/unicode.h"
#include "engine/interface/button.h"
#include "engine/interface/input_field.h"
#include "engine/interface/text.h"
#include "game/core/context/tuner.h"
#include "game/core/util/banned_word_filter.h"
#include "game/core/util/text_utils.h"
#include "game/library/songs/user_song_manager.h"

COMPONENT(PublishSongRenamePopUp, PopUpController, inputField, textWarningPublishedSongName, buttonPublish,
          templateWarningDuplicateName, templateWarningBannedWord, OnValidateInput, OnPublish)

bool PublishSongRenamePopUp::IsRefused(std::string_view songName) {
    return Unicode::Trim(songName).empty() || Unicode::Length(songName) > Tuner::Instance()->sequencerSongNameMaxLength ||
           BannedWordFilter::Instance()->CheckBannedWords(songName);
}

void PublishSongRenamePopUp::ShowPopUp(const std::string& songId, bool isBannedWord) {
    m_SongId = songId;
    m_IsValidSongName = false;
    inputField->limit = Tuner::Instance()->sequencerSongNameMaxLength;
    inputField->SetTextWithoutEvent(UserSongManager::Instance()->GetMyOrSharedSongNameWithId(songId));
    // Warn also turns the button off, so the refused name can't be sent again before an edit.
    Warn(isBannedWord ? templateWarningBannedWord : templateWarningDuplicateName);
    Open();
}

void PublishSongRenamePopUp::OnValidateInput() {
    textWarningPublishedSongName->Owner().SetActive(false);
    buttonPublish->SetInteractable(!inputField->GetText().empty());
}

void PublishSongRenamePopUp::OnPublish() {
    UserSongManager& store = *UserSongManager::Instance();
    const std::string name = TextUtils::RemoveEmptySpaceFromEnd(inputField->GetText());
    // The song's own present name is no clash: GetMySongId then gives m_SongId.
    const bool hasOwnNamesake = store.IsExistsMySong(name) && store.GetMySongId(name) != m_SongId;
    if (store.IsSongPublishedWithName(name) || hasOwnNamesake) return Warn(templateWarningDuplicateName);
    // Blank and overlong names end here too, with the same warning.
    if (IsRefused(name)) return Warn(templateWarningBannedWord);
    store.RenameMySongWithId(m_SongId, name);
    m_IsValidSongName = true;
    Close();
}

void PublishSongRenamePopUp::Warn(const std::string& warning) {
    textWarningPublishedSongName->Owner().SetActive(true);
    textWarningPublishedSongName->SetText(warning);
    buttonPublish->SetInteractable(false);
}
