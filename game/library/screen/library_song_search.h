#pragma once

#include "game/types/library_types.h"
#include "game/ui/popups/pop_up_controller.h"

class InputField;

// The bar above the published songs. A tap on it first asks what to search for.
class LibrarySongSearch : public SingletonComponent<LibrarySongSearch> {
public:
    Ref<InputField> inputField;
    Ref<Object> buttonOpen;                  // covers the field until a type is chosen
    Ref<Object> buttonSearch, buttonCancel;  // from then on
    Event<> onSearch;                        // begun, changed or ended

    void Begin(ESongSearchType type);
    void OnSearch(const std::string& text);
    void OnButtonSearch();  // for whoever doesn't know of Return
    void OnCancel();
    void Clear();  // without the event

    bool IsSearchActive() const { return !m_SearchInput.empty(); }
    const std::string& SearchInput() const { return m_SearchInput; }  // as it was submitted
    ESongSearchType SearchType() const { return m_Type; }

private:
    void SetType(ESongSearchType type);

    std::string m_SearchInput;
    ESongSearchType m_Type = ESongSearchType::None;
};

// Asks whether a song is meant, or a player.
class SearchSongPopUp : public SingletonComponent<SearchSongPopUp, PopUpController> {
public:
    void ShowPopUp();
    void OnSearchBySongName() { Choose(ESongSearchType::SongName); }
    void OnSearchByUsername() { Choose(ESongSearchType::Username); }

protected:
    void OnClosed() override;

private:
    void Choose(ESongSearchType type);

    ESongSearchType m_Chosen = ESongSearchType::None;
};
