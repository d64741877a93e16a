/*
 * Shows one of four lists, chosen by tab: the player's own songs, all published songs, the new
 * ones or the templates. Show sets up the tab and Refresh builds its rows; a change in the stored
 * songs, the connection or the loading state leads back to Refresh. Rows are filled on demand by
 * functions that hold ids, names or places, and look the data up when called. RememberPlace notes
 * the list, scroll position and song before the player leaves, and Show uses them to return there.
 */
#include "game/library/screen/songs_page.h"

#include <numeric>

#include "engine/data/unicode.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/data/server_assets_loader_manager.h"
#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/presence.h"
#include "game/library/screen/common_list_category_item.h"
#include "game/library/screen/library_screen.h"
#include "game/library/screen/library_song_search.h"
#include "game/library/screen/my_song_item.h"
#include "game/library/screen/song_actions.h"
#include "game/library/shared/published_song_items_manager.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/shared/server_song_template_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/ui/bubbles/common_hint_bubble.h"
#include "game/ui/styles/paper_button.h"
#include "game/ui/widgets/paper_page.h"
#include "game/ui/widgets/reusing_list.h"

COMPONENT(SongsPage, Component, tabs, tabsOfPublishedSongs, exclamationMarker, headers, list, search, buttonNewSong,
          messageFirstSong, messageNewSong, parentSongListEmpty, parentSongListConnectToInternet, parentSongItemListLoadingIcon,
          itemContentHeightPlayerStats, headingHeight, OnTab, OnSearch, OnButtonHint, OnButtonExit)

namespace {
enum RowKind { SongKind, TemplateKind, HeadingKind };

// Must keep the order of the tabs and of ESongCategory, since OnTab uses one index for all three.
constexpr std::array TabButtons{EButtonType::MySongs, EButtonType::SharedSongs, EButtonType::NewSongs, EButtonType::Templates};

ServerPublishedSongsManager& Published() { return *ServerPublishedSongsManager::Instance(); }
WayBack& WayBackToHub() { return GameController::Instance()->wayBack; }
bool IsOfAllPlayers(ESongCategory category) { return category == ESongCategory::Published || category == ESongCategory::New; }
}  // namespace

void SongsPage::OnCreate() {
    // Refresh on a hidden page just marks it stale, so changes that arrive meanwhile cost no
    // rebuilding.
    Published().onSongsChanged.Add(this, [this] { Refresh(); });
    UserSongManager::Instance()->onSongsChanged.Add(this, [this] { Refresh(); });
}

// The own songs' rows need the published list too: it tells which of them are out.
void SongsPage::OnFrame() {
    // Runs before ListState is read, so a list that becomes ready here is shown in the same frame.
    ServerAssetsLoaderManager::Instance()->FinalizeServerAssets(ServerAssetsLoaderManager::EAssetType::PublishedSongs);
    if (m_IsStale || ListState() != m_ListState) Refresh();
}

SongsPage::EListState SongsPage::ListState() const {
    // The connection is asked first: without it the state is Offline even if a list has been
    // loaded.
    if (!ServerManager::Instance()->IsValidConnection()) return EListState::Offline;
    return ServerAssetsLoaderManager::Instance()->IsPublishedSongsReady() ? EListState::Ready : EListState::Loading;
}

// ---- Showing a list

void SongsPage::Show(ESongCategory category) {
    const SaveManager& save = *SaveManager::Instance();
    for (const Ref<Object>& tab : tabsOfPublishedSongs) tab->SetActive(!save.IsDisablePublishedSongs());
    exclamationMarker->SetActive(!save.IsScreenVisitedMySongs());
    // With published songs disabled, a request for Published or New falls back to MySongs, while
    // Templates stays as asked.
    m_Category = save.IsDisablePublishedSongs() && IsOfAllPlayers(category) ? ESongCategory::MySongs : category;
    tabs->Choose(static_cast<int>(m_Category));
    for (size_t index = 0; index < headers.size(); ++index) headers[index]->SetActive(index == size_t(m_Category));

    LibraryScreen::Instance()->StopPreview();
    // The search and the unfolded row are cleared before Refresh, which reads both. The scroll
    // position is set after it, when the new rows are in place.
    search->Clear();
    m_UnfoldedSongId.clear();
    Refresh();
    list->SetScrolled(0);
    // The remembered place counts for the list it was noted in, so another tab starts at the top.
    if (WayBackToHub().to == EWayBack::SongList && WayBackToHub().songList == m_Category) ReturnToSong();
}

void SongsPage::Refresh() {
    // A hidden page remembers that it owes a rebuild, which OnFrame then makes good.
    m_IsStale = !Owner().IsActive();
    if (m_IsStale) return;
    m_ListState = ListState();
    // Emptied before each build, because ListTemplates sets no m_SongIdAt and one left from
    // another list would give ids that don't belong to its rows.
    m_SongIdAt = nullptr;
    m_RowCount = 0;
    // Own songs and templates are listed without waiting for the published list or the connection.
    const bool isWaiting = IsOfAllPlayers(m_Category) && m_ListState != EListState::Ready;
    if (isWaiting) {
        LibraryScreen::Instance()->StopPreview();
        list->Show({});
    } else if (IsOfAllPlayers(m_Category)) {
        ListPublishedSongs();
    } else if (m_Category == ESongCategory::MySongs) {
        ListMySongs();
    } else {
        ListTemplates();
    }
    parentSongListConnectToInternet->SetActive(isWaiting && m_ListState == EListState::Offline);
    parentSongItemListLoadingIcon->SetActive(isWaiting && m_ListState == EListState::Loading);
    // An empty list is announced when it is known to be empty, not while it is still awaited.
    parentSongListEmpty->SetActive(!isWaiting && m_RowCount == 0);
}

void SongsPage::ListMySongs() {
    std::vector<const UserSongData*> songs;
    for (const UserSongData& song : UserSongManager::Instance()->UserSongs()) songs.push_back(&song);
    std::ranges::sort(songs, [](const UserSongData* first, const UserSongData* second) {
        const int order = Unicode::Compare(first->songName, second->songName);
        // Namesakes are ordered by id, so their rows don't change places from one refresh to the
        // next.
        return order != 0 ? order < 0 : first->uniqueId < second->uniqueId;
    });
    // The rows keep ids instead of the pointers sorted above, which could dangle once the stored
    // songs change.
    std::vector<std::string> ids;
    for (const UserSongData* song : songs) ids.push_back(song->uniqueId);

    m_RowCount = static_cast<int>(ids.size());
    m_SongIdAt = [ids](int index) { return ids.at(index); };
    buttonNewSong->SetLabel(ids.empty() ? messageFirstSong : messageNewSong);
    list->Show({.count = m_RowCount, .fill = [ids](Object& row, int index) {
                    const UserSongData* song = UserSongManager::Instance()->GetMySongDataWithId(ids.at(index));
                    // A song removed since the list was built leaves its row as it was until the
                    // next refresh.
                    if (song) row.Get<MySongItem>()->Init(*song, {.index = index});
                }});
}

void SongsPage::ListPublishedSongs() {
    // Each place is an index into PublishedSongs(), so the three sources below can share the same
    // fill, height and id functions.
    std::vector<int> places;
    if (m_Category == ESongCategory::New) {
        places.assign(Published().NewSongs().begin(), Published().NewSongs().end());
    } else if (search->IsSearchActive()) {
        places = PublishedSongItemsManager::SearchSongItems(search->SearchInput(), search->SearchType());
    } else {
        places.resize(Published().PublishedSongs().size());
        // Without a search every song is listed in stored order: three songs give places 0, 1 and
        // 2.
        std::iota(places.begin(), places.end(), 0);
    }
    const auto songAt = [places](int index) -> const UserSongData& { return Published().PublishedSongs()[places.at(index)]; };
    const auto isUnfolded = [this](const UserSongData& song) { return song.uniqueId == m_UnfoldedSongId; };

    m_RowCount = static_cast<int>(places.size());
    m_SongIdAt = [songAt](int index) { return songAt(index).uniqueId; };
    // An unfolded row is taller by the player's stats: with a rowHeight of 100 and an
    // itemContentHeightPlayerStats of 60 it takes 160.
    list->Show(
        {.count = m_RowCount,
         .fill =
             [=](Object& row, int index) {
                 const UserSongData& song = songAt(index);
                 row.Get<MySongItem>()->Init(song, {.index = index, .isSharedSong = true, .isUnfolded = isUnfolded(song)});
             },
         .height =
             [=, this](int index) { return list->rowHeight + (isUnfolded(songAt(index)) ? itemContentHeightPlayerStats : 0); }});
}

void SongsPage::ListTemplates() {
    struct Line {
        RowKind kind;
        std::string name;
        ESongTemplateCategory category;
    };
    const ServerSongTemplateManager& store = *ServerSongTemplateManager::Instance();
    std::vector<Line> lines;
    for (const SongTemplateData& each : store.Templates()) {
        // A heading is added wherever the category differs from the line before, so the templates
        // must come grouped or a heading would repeat. Categories A, A, B give five lines:
        // heading, two templates, heading, one template.
        if (lines.empty() || lines.back().category != each.category)
            lines.push_back({HeadingKind, store.GetCategoryDescription(each.category) + ":", each.category});
        lines.push_back({TemplateKind, each.name, each.category});
    }
    const auto fill = [lines](Object& row, int index) {
        const Line& line = lines.at(index);
        if (line.kind == HeadingKind) return row.Get<CommonListCategoryItem>()->Init(line.name);
        // Name and category together identify the template, and it may have been deleted since the
        // lines were made.
        const SongTemplateData* found = ServerSongTemplateManager::Instance()->GetTemplateData(line.name, line.category);
        if (found) row.Get<SongTemplateItem>()->Init(*found, index);
    };
    m_RowCount = static_cast<int>(lines.size());
    list->Show(
        {.count = m_RowCount,
         .fill = fill,
         .kind = [lines](int index) { return lines.at(index).kind; },
         .height = [lines, this](int index) { return lines.at(index).kind == HeadingKind ? headingHeight : list->rowHeight; }});
}

// ---- Away and back

void SongsPage::RememberPlace(const std::string& songId) const {
    // The id may be empty, when the player left for a new song or a template. ReturnToSong then
    // restores the scroll position alone.
    WayBackToHub() = {.to = EWayBack::SongList, .listPosition = list->Scrolled(), .songList = m_Category, .songId = songId};
}

void SongsPage::ReturnToSong() {
    const std::string songId = WayBackToHub().songId;
    list->SetScrolled(WayBackToHub().listPosition);
    for (int index = 0; m_SongIdAt && index < m_RowCount; ++index) {
        if (m_SongIdAt(index) != songId) continue;
        // The saved position may belong to search results, while Show has just cleared the search.
        // If the song has no row there, the list scrolls to it.
        if (!list->RowAt(index)) list->ScrollTo(index);  // it was found by a search
        // Reopens the mode choice at once, as if the row had been tapped. A song that is no longer
        // listed never gets here.
        return SongActions::Instance()->OnMySongItemSelect({songId, IsOfAllPlayers(m_Category)}, true);
    }
}

// ---- Taps

void SongsPage::OnTab(int index) {
    const auto category = static_cast<ESongCategory>(index);
    AnalyticsManager::Instance()->SendButtonEvent(EPopUpType::LibrarySongs, TabButtons.at(index));
    if (category == ESongCategory::MySongs) SaveManager::Instance()->SetScreenVisitedMySongs(true);
    if (category == ESongCategory::Published) SaveManager::Instance()->SetScreenVisitedSharedSongs(true);
    Show(category);
}

void SongsPage::OnSearch() {
    LibraryScreen::Instance()->StopPreview();
    m_UnfoldedSongId.clear();
    Refresh();
    // Results are shown from the top, as the old position belonged to other rows.
    list->SetScrolled(0);
}

void SongsPage::OnTogglePlayerStats(const std::string& songId) {
    // A second tap on the same song folds it again, and a tap on another moves the id, so at most
    // one song is unfolded.
    m_UnfoldedSongId = m_UnfoldedSongId == songId ? "" : songId;
    Refresh();
}

void SongsPage::OnButtonHint() {
    if (IsAnyShowing<ParentAgeGate>()) return;
    // The category's number doubles as the hint's, so the two enums have to keep the same order.
    CommonHintBubble::Instance()->ShowHintBubble(static_cast<CommonHintBubble::EHintType>(m_Category));
}

void SongsPage::OnButtonExit() { LibraryScreen::Instance()->OnButtonExit(); }
