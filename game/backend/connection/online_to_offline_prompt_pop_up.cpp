/*
 * Closes in two ways that end differently. When the connection is back, OnFrame closes it and the
 * groups stay open; the button sets m_IsButtonAction first, and OnClosed then closes the groups
 * too.
 */
#include "game/backend/connection/online_to_offline_prompt_pop_up.h"

#include "engine/interface/text.h"
#include "game/backend/server_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/ui/popups/base_pop_up.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(OnlineToOfflinePromptPopUp, PopUpController, textMessage, textButton, OnButtonAction)

namespace {
bool AreGroupsOpen() { return SceneLauncher::IsHub() && IsAnyOpen<UserGroupsScreen>(); }
}  // namespace

void OnlineToOfflinePromptPopUp::OnFrame() {
    if (IsOpen() && ServerManager::Instance()->IsValidConnection()) Close();
}

void OnlineToOfflinePromptPopUp::ShowPopUp(const std::string& messageText, const std::string& buttonText, bool isShowFader) {
    if (!messageText.empty()) textMessage->SetText(messageText);
    if (!buttonText.empty()) textButton->SetLabel(buttonText);
    // Reset each time, or a reconnection after an earlier tap would close the groups.
    m_IsButtonAction = false;
    Base().isUseFader = isShowFader;
    Open();
}

void OnlineToOfflinePromptPopUp::OnButtonAction() {
    // The groups' own pop-ups go first; the screen itself waits for OnClosed.
    if (AreGroupsOpen()) UserGroupsScreen::Instance()->ForceClosePopUps();
    m_IsButtonAction = true;
    Close();
}

void OnlineToOfflinePromptPopUp::OnClosed() {
    // Asked again, since the groups may have gone while this was closing.
    if (m_IsButtonAction && AreGroupsOpen()) UserGroupsScreen::Instance()->Close(true);
}

// The groups' screen gives the input back when it closes.
void OnlineToOfflinePromptPopUp::EnableWorldInput(bool enable) {
    if (!enable) PopUpController::EnableWorldInput(false);
}
