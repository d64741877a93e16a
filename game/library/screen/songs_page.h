#pragma once

#include "engine/objects/component.h"
#include "game/types/library_types.h"

class LibrarySongSearch;
class PaperButton;
class PaperTabs;
class ReusingList;
class Text;

// The library's tabs and the list of the chosen one. It follows the stores and the connection by itself, and stays where it
// was scrolled to. Template: "library/songs_page".
class SongsPage : public SingletonComponent<SongsPage> {
public:
    Ref<PaperTabs> tabs;
    std::vector<Ref<Object>> tabsOfPublishedSongs;  // a school may hide them
    Ref<Object> exclamationMarker;                  // on the first tab, until that was tapped
    std::vector<Ref<Object>> headers;               // above the list, by category
    Ref<ReusingList> list;                          // its templates: a song, a template, a heading
    Ref<LibrarySongSearch> search;
    Ref<PaperButton> buttonNewSong;
    std::string messageFirstSong, messageNewSong;
    Ref<Object> parentSongListEmpty, parentSongListConnectToInternet, parentSongItemListLoadingIcon;
    float itemContentHeightPlayerStats = 140, headingHeight = 76;

    void Show(ESongCategory category);  // from its top, or from where the player left it for a song
    void Refresh();
    ESongCategory Category() const { return m_Category; }
    void RememberPlace(const std::string& songId) const;  // for the way back; that song then asks for its mode again

    void OnTab(int index);
    void OnSearch();                                      // the search has changed
    void OnTogglePlayerStats(const std::string& songId);  // one author's panel is open at most
    void OnButtonHint();
    void OnButtonExit();

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    enum class EListState { Offline, Loading, Ready };

    EListState ListState() const;
    void ListMySongs();
    void ListPublishedSongs();
    void ListTemplates();
    void ReturnToSong();

    ESongCategory m_Category = ESongCategory::MySongs;
    EListState m_ListState = EListState::Ready;
    std::function<std::string(int index)> m_SongIdAt;  // none for templates
    int m_RowCount = 0;
    bool m_IsStale = false;  // the songs changed while something else hid the page
    std::string m_UnfoldedSongId;
};
