/*
 * Shows the instruments a song still needs as gifts, then gives them and starts the puzzles once
 * the pop-up has closed. ShowPopUp stores the song and the instrument names that the later steps
 * work from. OnPlay and OnExit close in the same way and differ only in m_IsSelected, which
 * OnClosed reads to choose between giving the gifts and going back.
 */
#include "game/library/packs/select_first_song_pop_up.h"

#include "engine/interface/scroll_view.h"
#include "game/analytics/events/song_events.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/economy/instruments/free_instrument_item.h"
#include "game/library/packs/song_item.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/ui/popups/base_pop_up.h"

COMPONENT(SelectFirstSongPopUp, PopUpController, giftItem, scrollRectHorizontal, parentCenteredInstruments,
          parentScrollingInstruments, instrumentLimit)

bool SelectFirstSongPopUp::ShowPopUp(SongItem& songItem) {
    songItem.Report(&SongEvents::SendSelectFirstSongOpenEvent);
    m_SongItem = &songItem;
    m_InstrumentNames = songItem.InstrumentsLeftToPurchase();
    // Nothing has been opened yet, so the caller can go on without waiting for a close.
    if (m_InstrumentNames.empty()) return false;

    const GameController& game = *GameController::Instance();
    // The flag survives from the last showing; a leftover true would give the instruments away on
    // a plain exit.
    m_IsSelected = false;
    Base().isUseFader = game.isHubLibraryOpen || game.isSequencerLibraryOpen;
    Open();
    CreateItems();
    return true;
}

void SelectFirstSongPopUp::CreateItems() {
    DestroyItems();
    // With a limit of 3, three gifts stand centred and a fourth moves them all into the scrolling
    // row.
    const bool isScrolling = std::ssize(m_InstrumentNames) > instrumentLimit.Current();
    scrollRectHorizontal->Owner().SetActive(isScrolling);
    for (const std::string& instrument : m_InstrumentNames) {
        Object& item =
            Instantiate(*giftItem, {.parent = (isScrolling ? parentScrollingInstruments : parentCenteredInstruments).Get()});
        item.Get<FreeInstrumentItem>()->InitInstrumentItem(instrument);
        m_InstrumentItems.push_back(&item);
    }
    if (isScrolling) scrollRectHorizontal->SetHorizontalPosition(0);
}

void SelectFirstSongPopUp::DestroyItems() {
    // The list is emptied as it is read, so a second call finds nothing to destroy. That matters
    // because closing and the next CreateItems both call this.
    for (const Ref<Object>& item : std::exchange(m_InstrumentItems, {})) item->Destroy();
}

void SelectFirstSongPopUp::OnPlay() {
    if (!IsOpen()) return;
    // Set before OnExit closes the pop-up, since OnClosed depends on it. Going through OnExit also
    // reports the close event for this path.
    m_IsSelected = true;
    OnExit();
}

void SelectFirstSongPopUp::OnExit() {
    if (!IsOpen()) return;
    m_SongItem->Report(&SongEvents::SendSelectFirstSongCloseEvent);
    Close();
}

void SelectFirstSongPopUp::ForceClose() {
    DestroyItems();
    PopUpController::ForceClose();
}

void SelectFirstSongPopUp::OnClosed() {
    DestroyItems();
    if (!m_IsSelected) {
        if (!GameController::Instance()->isHubLibraryOpen) SongSelectionPopUp::ComeBack();
        return;
    }
    // The purchases come before the puzzles start, because ProcessActionTypePuzzles checks for
    // missing instruments and could stop there again.
    for (const std::string& instrument : m_InstrumentNames)
        SaveManager::Instance()->SetInstrumentPurchased(instrument, true, true);
    m_SongItem->ProcessActionTypePuzzles();
}

// Whatever follows it keeps the world deaf.
void SelectFirstSongPopUp::EnableWorldInput(bool enable) {
    if (!enable) PopUpController::EnableWorldInput(false);
}
