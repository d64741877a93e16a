/*
 * Offers a retry of the sign-in and then repeats the tap that was refused. ShowPopUp forgets the
 * earlier tap, the setters note the new one, and OnConnect starts the retry. Only a valid
 * connection closes the pop-up from there, and OnClosed then carries out the tap.
 */
#include "game/backend/connection/lost_server_connection_pop_up.h"

#include "engine/interface/button.h"
#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/economy/instruments/instrument_item.h"
#include "game/economy/instruments/instrument_selection.h"
#include "game/flow/server_connector_manager.h"
#include "game/library/screen/library_screen.h"

COMPONENT(LostServerConnectionPopUp, PopUpController, OnConnect)

void LostServerConnectionPopUp::ShowPopUp() {
    // A second call leaves the noted tap and a running retry alone.
    if (IsShowing()) return;
    m_InstrumentItem = nullptr;
    m_ItemButton = nullptr;
    m_IsReconnected = false;
    Open();
}

void LostServerConnectionPopUp::SetInstrumentItem(InstrumentItem* item) { m_InstrumentItem = item; }

void LostServerConnectionPopUp::SetItemButton(Button* itemButton) { m_ItemButton = itemButton; }

void LostServerConnectionPopUp::OnConnect() {
    ServerConnectorManager::Instance()->ForceConnect();
    WaitForConnection();
}

Routine LostServerConnectionPopUp::WaitForConnection() {
    while (ServerConnectorManager::Instance()->IsConnecting()) co_await ServiceStep();
    m_IsReconnected = ServerManager::Instance()->IsValidConnection();
    // After a failure it stays open, and the player can try again.
    if (m_IsReconnected) OnExit();
}

void LostServerConnectionPopUp::OnClosed() {
    // Without a noted button nothing is repeated, even if an item was set.
    if (!m_IsReconnected || !m_ItemButton) return;
    const GameController& game = *GameController::Instance();
    // An open library takes the tap itself; the item buys only where neither is open.
    if (game.isSequencerLibraryOpen) {
        if (const auto selection = InstrumentSelection::Instance()) selection->OnSelectInstrument(*m_ItemButton);
    } else if (game.isHubLibraryOpen) {
        if (const auto library = LibraryScreen::Instance()) library->OnBuyItem(*m_ItemButton);
    } else if (m_InstrumentItem) {
        m_InstrumentItem->BuyItem();
    }
}
