/*
 * Holds the search for published songs, from the choice of its type to the submitted text. The
 * pop-up asks for the type and hands it to Begin once it has closed; the bar then takes the text
 * and raises onSearch, whose listeners read SearchInput and SearchType. Cancelling raises the same
 * event with an empty input, so listeners need no second path.
 */
#include "game/library/screen/library_song_search.h"

#include "engine/data/unicode.h"
#include "engine/interface/input_field.h"
#include "game/analytics/analytics_manager.h"
#include "game/library/screen/library_screen.h"
#include "game/ui/popups/fader_taps.h"

COMPONENT(LibrarySongSearch, Component, inputField, buttonOpen, buttonSearch, buttonCancel, onSearch, OnSearch, OnButtonSearch,
          OnCancel)
COMPONENT(SearchSongPopUp, PopUpController, ShowPopUp, OnSearchBySongName, OnSearchByUsername)

namespace {
const FaderTapRow tapBeside(FaderTap::Exiting<SearchSongPopUp>(EFaderTap::SearchSong));
}  // namespace

void LibrarySongSearch::Begin(ESongSearchType type) {
    SetType(type);
    inputField->Focus();
}

void LibrarySongSearch::OnSearch(const std::string& text) {
    const std::string wanted(Unicode::Trim(text));
    // Text of nothing but spaces ends the search, just as an empty one does.
    if (wanted.empty()) return OnCancel();
    m_SearchInput = wanted;
    if (m_Type == ESongSearchType::SongName) AnalyticsManager::Instance()->SendSharedSongSearchBySongNameEvent(wanted);
    if (m_Type == ESongSearchType::Username) AnalyticsManager::Instance()->SendSharedSongSearchByUsernameEvent(wanted);
    // Raised last, so that listeners find the new input already stored.
    onSearch.Raise();
}

void LibrarySongSearch::OnButtonSearch() {
    // An empty field is merely focused here, whereas OnSearch would cancel and take the chosen
    // type away.
    if (inputField->GetText().empty()) return inputField->Focus();
    OnSearch(inputField->GetText());
}

void LibrarySongSearch::OnCancel() {
    Clear();
    onSearch.Raise();
}

void LibrarySongSearch::Clear() {
    m_SearchInput.clear();
    inputField->SetTextWithoutEvent("");
    SetType(ESongSearchType::None);
}

void LibrarySongSearch::SetType(ESongSearchType type) {
    m_Type = type;
    const bool isChosen = type != ESongSearchType::None;
    if (!isChosen) inputField->Unfocus();
    inputField->SetOn(isChosen);
    buttonOpen->SetActive(!isChosen);
    buttonSearch->SetActive(isChosen);
    buttonCancel->SetActive(isChosen);
}

void SearchSongPopUp::ShowPopUp() {
    LibraryScreen::Instance()->StopPreview();
    // Forgets the last choice; otherwise closing without an answer would begin the earlier type of
    // search again.
    m_Chosen = ESongSearchType::None;
    Open();
}

void SearchSongPopUp::Choose(ESongSearchType type) {
    m_Chosen = type;
    Close();
}

void SearchSongPopUp::OnClosed() {
    // Waits for the pop-up to be closed before the field takes the focus.
    if (m_Chosen != ESongSearchType::None) LibrarySongSearch::Instance()->Begin(m_Chosen);
}
