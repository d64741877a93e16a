/*
 * Runs the library as a small state machine over m_CurrentScreen, where MaxCount means closed. The
 * ways in pass through Open, which switches the hub off before ShowScreen brings up a page;
 * ShowScreen then shows or hides the pages from that one value. Leaving steps back through
 * PageBehind until no page is left, then reports the exit, closes and opens what follows. While
 * practice mode waits for an instrument, the same screen serves as its chooser and leads back to
 * it.
 */
#include "game/library/screen/library_screen.h"

#include "engine/interface/button.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/music_manager.h"
#include "game/core/util/presence.h"
#include "game/economy/hats/hat_shop.h"
#include "game/economy/instruments/instrument_item.h"
#include "game/economy/instruments/instrument_selection.h"
#include "game/library/screen/song_actions.h"
#include "game/library/screen/songs_page.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "game/tutorials/ftue_tutorial_manager.h"
#include "game/ui/exclamation_manager.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_widgets.h"
#include "game/world/hub/hub_world_notification.h"

COMPONENT(LibraryScreen, CoreSongLibrary, songsPage, shopMainPage, OnFromShopMainToInstruments, OnFromShopMainToHats)

namespace {
bool IsPracticeChoosing() { return PracticeModePopUp::Instance() && PracticeModePopUp::Instance()->IsWaitingToReturn(); }
// Relies on the order of EShopScreen: the instrument pages stand together at its end, from
// ShopInstruments up to MaxCount, which is itself excluded because it means closed.
bool IsInstrumentPage(EShopScreen page) { return page >= EShopScreen::ShopInstruments && page < EShopScreen::MaxCount; }

// None: out of the library.
std::optional<EShopScreen> PageBehind(EShopScreen page) {
    // A practice choice starts in the middle of the shop, so its first page must lead out and not
    // on to the shop's main page. For RiverMelody the drums' page counts as such a first page too.
    if (IsPracticeChoosing()) {
        const bool isRhythm = PracticeModeManager::Instance()->CurrentGameType() == ELevelType::RiverMelody;
        if (page == EShopScreen::ShopInstruments || (page == EShopScreen::ShopDrums && isRhythm)) return std::nullopt;
    }
    // Compares by enum order, the later page first. A page after ShopInstruments goes back to
    // ShopInstruments, from there to ShopMainScreen, and from there out.
    if (page > EShopScreen::ShopInstruments) return EShopScreen::ShopInstruments;
    if (page > EShopScreen::ShopMainScreen) return EShopScreen::ShopMainScreen;
    return std::nullopt;
}

void CloseAtOnce() {
    // Uses Close and not ForceClose, so a lost connection neither reports an exit nor brings up
    // the practice pop-up.
    if (const auto library = LibraryScreen::Instance()) library->Close();
}

void ShowWhatIsThere() {
    // Serves for going offline as well as for coming back: the list is rebuilt from whatever is
    // available. On a shop page the refresh does nothing.
    if (SceneLauncher::IsHub() && IsAnyOpen<LibraryScreen>()) LibraryScreen::Instance()->OnInternetReconnect();
}

const ReconnectionRow reconnection(
    {.turn = EReconnection::Library, .goOffline = ShowWhatIsThere, .close = CloseAtOnce, .show = ShowWhatIsThere});
}  // namespace

// ---- Opening and closing

void LibraryScreen::Open(EShopScreen screenType) {
    if (IsOpen()) return;
    SaveManager::Instance()->SetScreenVisitedLibrary(true);
    ExclamationManager::Instance()->RemoveExclamationType(EExclamationType::Hub_Button_Library);
    GameController::Instance()->isNewCustomSongPack = false;
    GUIController::Instance()->EnableEventSystem(true);
    EnableHub(false);
    ShowScreen(screenType);
}

void LibraryScreen::OpenShopDrums() {
    if (IsOpen()) return;
    // Goes by way of the instruments' page, so that the button event names that page as the one it
    // was pressed on.
    Open(EShopScreen::ShopInstruments);
    OnPageButton(EShopScreen::ShopDrums, EButtonType::InstrumentsDrum);
}

void LibraryScreen::FadeMusicSilent() { MusicManager::Instance()->EnableSilentVolume(true, true, true); }

void LibraryScreen::OnButtonExit() {
    if (!IsOpen() || IsAnyShowing<ParentAgeGate>()) return;
    // With a page behind, the library stays open and no exit is reported.
    if (const auto page = PageBehind(m_CurrentScreen)) return ShowScreen(*page);
    ForceClose();
}

Routine LibraryScreen::CommitButtonExit() {
    if (!IsOpen()) co_return;
    // Must come before Close: afterwards CurrentEventScreen falls back to LibrarySongs, whichever
    // page was left.
    AnalyticsManager::Instance()->SendButtonEvent(CurrentEventScreen(), EButtonType::Exit);
    Close();
    HubWorldNotification::ShowAgain();
    // After a practice choice its pop-up comes back in place of the hub's in-app message.
    if (IsPracticeChoosing()) co_return PracticeModePopUp::Instance()->ShowPopUp();
    CanvasHubManager::Instance()->ShowInAppMessage();
}

void LibraryScreen::Close() {
    if (!IsOpen()) return;
    StopPreview();
    // Read before ShowScreen overwrites the page. The music is brought back here just for the
    // songs' page; the shop's pages leave the volume alone.
    if (m_CurrentScreen == EShopScreen::SongsLibrary) MusicManager::Instance()->EnableSilentVolume(false, true);
    // MaxCount matches no page, so this one call hides them all and makes IsOpen false.
    ShowScreen(EShopScreen::MaxCount);
    EnableHub(true);
}

void LibraryScreen::EnableHub(bool enable) {
    GameController::Instance()->isHubLibraryOpen = !enable;
    GUIController::Instance()->EnableInputController(enable);
    if (enable) {
        HubWidgets::OnClosePopUp();
        CanvasHubManager::Instance()->GoToHubMain();
    } else {
        HubWidgets::OnOpenPopUp();
        CanvasHubManager::Instance()->GoToLibrary();
    }
}

// ---- The pages

void LibraryScreen::ShowScreen(EShopScreen screenType) {
    // Set first, because ShowSongsPage goes on to ShowSongs, which does nothing unless the songs'
    // page is already the current one.
    m_CurrentScreen = screenType;
    ShowSongsPage(screenType == EShopScreen::SongsLibrary);
    shopMainPage->SetActive(screenType == EShopScreen::ShopMainScreen);
    HatShop::Instance()->Show(screenType == EShopScreen::ShopHats);
    if (IsInstrumentPage(screenType)) {
        InstrumentSelection::Instance()->ShowInShop(screenType);
    } else {
        InstrumentSelection::Instance()->Close();
    }
    if (screenType == EShopScreen::ShopMainScreen) {
        SaveManager::Instance()->SetScreenVisitedShop(true);
        ExclamationManager::Instance()->RemoveExclamationType(EExclamationType::Hub_Button_Shop);
    }
    // Told on closing as well, with MaxCount.
    FTUE_Tutorial_Manager::Instance()->GoToLibraryScreen(screenType);
}

EPopUpType LibraryScreen::CurrentEventScreen() const {
    const int page = IsOpen() ? static_cast<int>(m_CurrentScreen) : 0;
    // Maps pages to event types by offset, so the EPopUpType values from LibrarySongs on must keep
    // the order of EShopScreen. A new page needs its counterpart at the same distance.
    return static_cast<EPopUpType>(static_cast<int>(EPopUpType::LibrarySongs) + page);
}

void LibraryScreen::OnPageButton(EShopScreen page, EButtonType button) {
    AnalyticsManager::Instance()->SendButtonEvent(CurrentEventScreen(), button);
    // Comes after the event, which has to name the page being left.
    ShowScreen(page);
}

// ---- The songs' page

void LibraryScreen::ShowSongsPage(bool isShown) {
    // Made once and then kept, hidden, for the next visit. Showing it starts again with the
    // player's own songs, whatever list was open before.
    if (isShown && !m_SongsPage) m_SongsPage = Instantiate(*songsPage, {.parent = &Owner()}).Get<SongsPage>();
    if (m_SongsPage) m_SongsPage->Owner().SetActive(isShown);
    if (isShown) ShowMySongs();
}

void LibraryScreen::ShowSongs(ESongCategory category) {
    // m_SongsPage needs no null check here, as ShowScreen makes the page while it switches to
    // SongsLibrary.
    if (m_CurrentScreen == EShopScreen::SongsLibrary) m_SongsPage->Show(category);
}

bool LibraryScreen::IsOpenList(ESongCategory category) const {
    return m_CurrentScreen == EShopScreen::SongsLibrary && m_SongsPage->Category() == category;
}

void LibraryScreen::RefreshCurrentSongsList() {
    if (m_CurrentScreen == EShopScreen::SongsLibrary) m_SongsPage->Refresh();
}

void LibraryScreen::MySongBackToPreviousAction() {
    if (m_CurrentScreen == EShopScreen::SongsLibrary) SongActions::Instance()->BackToPreviousAction();
}

// ---- The shop's pages

void LibraryScreen::OnBuyItem(Button& button) {
    if (const auto card = button.Get<InstrumentItem>()) card->BuyItem();
}

void LibraryScreen::OnPracticeModeInstrument(std::string_view instrumentName) {
    if (!IsPracticeChoosing()) return;
    // Set before closing, since the way out shows the practice pop-up again.
    PracticeModeManager::Instance()->SetInstrument(InstrumentManager::GetInstrumentType(instrumentName));
    ForceClose();
}
