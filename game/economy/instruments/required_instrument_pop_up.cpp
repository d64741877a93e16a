/*
 * Lists the instruments a song still lacks and lets the song go on once none is left. Each request
 * is kept as a Source, whose missing function is asked anew on every showing and whose goOn
 * function resumes the song. Choosing a card closes the list, and the purchase is offered from
 * OnClosed; afterwards ShowPreviousSong runs the same Source again. With two missing, buying one
 * reopens the list with the other, and buying that one calls goOn.
 */
#include "game/economy/instruments/required_instrument_pop_up.h"

#include "engine/interface/scroll_view.h"
#include "engine/interface/text.h"
#include "game/analytics/events/song_events.h"
#include "game/core/context/game_controller.h"
#include "game/core/sound/music_manager.h"
#include "game/economy/instruments/instrument_item.h"
#include "game/economy/instruments/purchase_instrument_pop_up.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/economy/shop/coin_shop_pop_up.h"
#include "game/groups/pop_ups/student_task_pop_ups.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/library/packs/song_item.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/screen/library_screen.h"
#include "game/library/song_template_data.h"
#include "game/library/songs/user_song_data.h"
#include "game/music/catalogue/song_data_manager.h"

COMPONENT(RequiredInstrumentPopUp, ShopPopUp, instrumentCard, scrollView, parentCentered, instrumentLimit, topDescriptionSong,
          topDescriptionTemplate, textTopDescription, OnCoinShop)

namespace {
void ReturnToSongs() {
    const auto task = AccessStudyGroupTaskCompleteSongPopUp::Instance();
    // The exchange clears the flag as it reads it, so one return to the task list is used once and
    // the next closing goes back to the songs.
    if (!task || !std::exchange(task->isReturnToTaskList, false)) return SongSelectionPopUp::ComeBack();
    // The group id is copied, because the function may run only after the song list has closed.
    const auto showTasks = [groupId = task->previousGroupId] {
        MusicManager::Instance()->EnableSilentVolume(false, true);
        UserGroupsScreen::Instance()->BackFromStudentTaskCompleteSong(groupId);
    };
    SongSelectionPopUp& songs = *SongSelectionPopUp::Instance();
    if (!songs.IsOpen()) return showTasks();
    songs.CloseAndThen(showTasks);  // the task went past the list, which counts as open
}
}  // namespace

bool RequiredInstrumentPopUp::ShowNewSong(SongItem& songItem) {
    const Ref<SongItem> pack = &songItem;
    return ShowPopUp({.missing = [pack] { return pack->InstrumentsLeftToPurchase(); },
                      .goOn = [pack] { pack->ActivateSelectedMode(); },
                      .pack = pack});
}

bool RequiredInstrumentPopUp::ShowNewSong(const UserSongData& mySong) {
    // Only the id is captured, so the request doesn't depend on the caller's song data staying
    // alive.
    return ShowPopUp({.missing = [id = mySong.uniqueId] { return SongDataManager::GetSharedSongNotPurchasedInstruments(id); },
                      .goOn = [] { LibraryScreen::Instance()->MySongBackToPreviousAction(); }});
}

bool RequiredInstrumentPopUp::ShowNewSong(const SongTemplateData& songTemplate) {
    return ShowPopUp({.missing = [songTemplate] { return SongDataManager::GetSongTemplateNotPurchasedInstruments(songTemplate); },
                      .goOn = [] { LibraryScreen::Instance()->SongTemplateBackToPreviousAction(); },
                      .isTemplate = true});
}

void RequiredInstrumentPopUp::ShowPreviousSong() {
    // A local copy keeps goOn alive: ShowPopUp overwrites m_Source, and goOn may itself lead to
    // another ShowNewSong. An empty missing function means that no song was ever asked for.
    const Source source = m_Source;
    if (source.missing && !ShowPopUp(source)) source.goOn();
}

// The old waiting state and chosen instrument are dropped before the check, so they are gone even
// when nothing is missing. In that case false is returned, nothing opens, and the caller has to
// continue the song.
bool RequiredInstrumentPopUp::ShowPopUp(Source source) {
    m_IsWaitingToReturn = false;
    m_InstrumentToBuy.clear();
    m_Source = std::move(source);
    const std::vector<std::string> missing = m_Source.missing();
    if (missing.empty()) return false;

    if (m_Source.pack) m_Source.pack->Report(&SongEvents::SendRequiredInstrumentsOpenEvent);
    textTopDescription->SetText(m_Source.isTemplate ? topDescriptionTemplate : topDescriptionSong);
    Open();
    CreateCards(missing);
    return true;
}

void RequiredInstrumentPopUp::CreateCards(const std::vector<std::string>& instruments) {
    for (const Ref<Object>& card : std::exchange(m_Cards, {})) card->Destroy();
    // The limit itself still fits: with a limit of 3, three names are centered and four go into
    // the scroll view.
    const bool isScrolling = std::ssize(instruments) > instrumentLimit.Current();
    scrollView->Owner().SetActive(isScrolling);
    Object& parent = isScrolling ? scrollView->content->Owner() : *parentCentered;
    for (const std::string& name : instruments) {
        if (const auto* item = ShopItemUtils::GetInstrumentItem(name))
            m_Cards.push_back(&InstrumentItem::Create(*instrumentCard, parent, *item).Owner());
    }
    if (isScrolling) scrollView->SetHorizontalPosition(0);
}

void RequiredInstrumentPopUp::PurchaseInstrument(std::string_view instrumentName) {
    if (!IsOpen()) return;
    // The name is only noted here; OnClosed makes the offer, so the two pop-ups don't overlap.
    m_InstrumentToBuy = instrumentName;
    Close();
}

void RequiredInstrumentPopUp::OnCoinShop() {
    if (!IsOpen()) return;
    m_IsWaitingToReturn = true;
    StraightClose();
    CoinShopPopUp::Instance()->OpenAndThen([] { Instance()->ShowPreviousSong(); });
}

void RequiredInstrumentPopUp::OnExit() {
    if (!IsOpen()) return;
    m_IsWaitingToReturn = false;
    ReportClosing();
    Close();
}

void RequiredInstrumentPopUp::StraightClose() {
    // The report depends on IsOpen, so it has to come before the forced closing.
    if (IsOpen()) ReportClosing();
    ForceClose();
}

void RequiredInstrumentPopUp::ReportClosing() const {
    if (m_Source.pack) m_Source.pack->Report(&SongEvents::SendRequiredInstrumentsCloseEvent);
}

void RequiredInstrumentPopUp::OnClosed() {
    ShopPopUp::OnClosed();
    // A noted name means the closing was for a purchase. Taking it out with exchange keeps a later
    // closing from offering the same instrument again. Without a name the player goes back to the
    // songs, unless the hub's library is open.
    if (!m_InstrumentToBuy.empty()) {
        m_IsWaitingToReturn = true;
        PurchaseInstrumentPopUp::ShowPopUp(std::exchange(m_InstrumentToBuy, {}));
    } else if (!GameController::Instance()->isHubLibraryOpen) {
        ReturnToSongs();
    }
}

// Whatever follows it keeps the world deaf.
void RequiredInstrumentPopUp::EnableWorldInput(bool enable) {
    if (!enable) PopUpController::EnableWorldInput(false);
}
