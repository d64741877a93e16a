/*
 * Opens the sign-in panel over the hub and puts the hub back in order when it is left. Show closes
 * the practice or profile pop-up and remembers which it was, and Exit uses that to choose what to
 * show again. Signing out skips this and goes to the hub's main screen. Two reconnection rows also
 * act after a connection: one leaves this screen once the sign-in is accepted, the other asks who
 * is playing if the hub is idle.
 */
#include "game/backend/account/player_account_screen.h"

#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/account/player_sign_in_module.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/flow/server_connector_manager.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/scoreboards/scoreboard_selection.h"
#include "game/library/screen/library_screen.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "game/progression/profile/player_profile_pop_up.h"
#include "game/progression/profile/profile_pop_up_old.h"
#include "game/ui/popups/message_pop_up.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(PlayerAccountScreen, PopUpController, playerSignInModule, Exit)

namespace {
void GoToHubMain() {
    const auto hub = CanvasHubManager::Instance();
    if (!hub) return;
    hub->GoToHubMain();
    hub->EnableHubParentObject(true);
}

// Tells whether there was something to close, so the caller can bring it back later.
template <class PopUp>
bool CloseIfShowing() {
    if (!IsAnyShowing<PopUp>()) return false;
    PopUp::Instance()->ForceClose();
    return true;
}

bool IsRefused() { return ServerManager::Instance()->isUserEmailError; }

void FollowSignIn() {
    // With a refused e-mail the screen stays open, so the player can try again.
    if (!IsRefused() && IsAnyOpen<PlayerAccountScreen>()) PlayerAccountScreen::Instance()->OnServerConnectDone();
}

// A guest has no groups. After a new password they wait behind the sign-in.
void LeaveGroups() {
    const auto groups = UserGroupsScreen::Instance();
    if (!groups || !groups->IsOpen()) return;
    groups->ForceClosePopUps();
    CloseIfShowing<MessagePopUp>();  // that something didn't load
    groups->Close();
}

// A teacher or a student signs in, unless the player is already somewhere else.
void AskWhoPlays() {
    // Asks only in the hub, and not while a switch to another screen is under way.
    if (!SceneLauncher::IsHub() || GUIController::Instance()->IsSwitchRequested()) return;
    // Must come before the checks below: an open groups screen would otherwise count as being
    // somewhere else, and the sign-in wouldn't appear.
    if (IsRefused()) LeaveGroups();
    const auto hub = CanvasHubManager::Instance();
    if (hub && !hub->IsHubMainCanvasEnabled()) return;
    if (IsAnyOpen<LibraryScreen, PracticeModePopUp, ProfilePopUpOld, PlayerProfilePopUp, UserGroupsScreen>()) return;
    ServerConnectorManager::Instance()->ActivatePrivateStudyModeSignIn();
}

const ReconnectionRow followSignIn({.turn = EReconnection::AccountScreen, .refresh = FollowSignIn});
const ReconnectionRow askWhoPlays({.turn = EReconnection::PrivateStudyMode, .refresh = AskWhoPlays});
}  // namespace

void PlayerAccountScreen::Show(bool isFaderImmediate) {
    // Cleared here because outside the hub PushHubAside isn't called, and marks from an earlier
    // visit would remain.
    m_IsPracticeScreenOpen = m_IsPlayerProfileOpen = false;
    if (SceneLauncher::IsHub()) PushHubAside();
    Open(false, isFaderImmediate);
    playerSignInModule->Open();
}

void PlayerAccountScreen::Exit() {
    if (!IsOpen()) return;
    Close();
    if (SceneLauncher::IsHub()) RestoreHub();
}

void PlayerAccountScreen::OnSignOut() {
    if (!IsOpen()) return;
    Close();
    // Set before ForceConnect, as it is meant for the connection that this starts.
    ServerConnectorPopUp::Instance()->isNextWithoutLoadingIcon = true;
    // Logs out first, so that the new connection isn't made with the account being left.
    PlayerSignInManager::Instance()->OnLogout();
    ServerConnectorManager::Instance()->ForceConnect();
    GoToHubMain();
}

void PlayerAccountScreen::OnClosed() {
    // Done on closing, whichever way the screen was left, so that no password waits in the field
    // for the next visit.
    playerSignInModule->inputUserPassword->Empty();
    HubWidgets::OnClosePopUp();
}

void PlayerAccountScreen::PushHubAside() {
    if (const auto hub = CanvasHubManager::Instance()) hub->GoToEmptyScreen();
    // At most one of the two marks is set: the profiles are looked at only if practice wasn't
    // showing, and the old profile only if the new one wasn't.
    m_IsPracticeScreenOpen = CloseIfShowing<PracticeModePopUp>();
    if (!m_IsPracticeScreenOpen)
        m_IsPlayerProfileOpen = CloseIfShowing<PlayerProfilePopUp>() || CloseIfShowing<ProfilePopUpOld>();
}

void PlayerAccountScreen::RestoreHub() {
    if (m_IsPracticeScreenOpen) return PracticeModePopUp::Instance()->ShowPopUp();
    if (m_IsPlayerProfileOpen) {
        // The tuner decides which profile comes back, not which of them was closed.
        if (Tuner::Instance()->enableOldPlayerProfileScreen) return ProfilePopUpOld::Instance()->ShowPopUp();
        return PlayerProfilePopUp::Instance()->ShowPopUp();
    }
    // Screens that stayed open beneath decide the rest: first the library, then the song
    // selection. Scoreboards and groups are left as they are, and with none of these the hub's
    // main screen returns.
    const auto hub = CanvasHubManager::Instance();
    if (hub && IsAnyOpen<LibraryScreen>()) return hub->GoToLibrary();
    if (hub && IsAnyShowing<SongSelectionPopUp>()) return hub->GoToSongSelection();
    if (!IsAnyOpen<ScoreboardSelection, UserGroupsScreen>()) GoToHubMain();
}
