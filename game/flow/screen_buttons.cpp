/*
 * Turns taps on the fixed buttons of the hub, the maps and the composer into calls on singletons.
 * Hub and map buttons first ask what else holds the screen or which scene stands; the composer's
 * pass their tap straight to SequencerScreenMain. Pop-ups are opened through Open, which does
 * nothing where the pop-up has no instance. The portrait also joins the reconnection rows, so that
 * it is refreshed when the connector brings the hub up to date.
 */
#include "game/flow/screen_buttons.h"

#include "engine/interface/button.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/account/underage_sign_in_pop_up.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/flow/settings_pop_up.h"
#include "game/library/packs/map_song_info_button.h"
#include "game/progression/profile/player_profile_pop_up.h"
#include "game/progression/profile/profile_pop_up_old.h"
#include "game/ui/styles/gui_button_type.h"
#include "game/world/hub/canvas_hub_manager.h"

COMPONENT(ButtonGameSettings, Component, OnClick)
COMPONENT(ButtonHubParents, Component, OnClick)
COMPONENT(ButtonInfo, Component, OnClick)
COMPONENT(ButtonUserProfile, Component, exclamationIcon, OnClick)
COMPONENT(ButtonSequencerReset, Component, guiButtonType, myButton, OnClick)
COMPONENT(ButtonSequencerSave, Component, OnClick)

namespace {
bool IsGateShowing() { return IsAnyShowing<ParentAgeGate>(); }

// Also where another finger has just opened something, or begun to leave.
bool IsHubBusy() { return SceneLauncher::IsHub() ? CanvasHubManager::IsGameUiActive() : IsGateShowing(); }

template <class PopUp, class... Arguments>
void Open(Arguments... arguments) {
    if (const auto popUp = PopUp::Instance()) popUp->ShowPopUp(arguments...);
}

void RefreshPortrait() {
    if (const auto portrait = ButtonUserProfile::Instance()) portrait->Refresh();
}

const ReconnectionRow reconnection({.turn = EReconnection::ProfileButton, .show = RefreshPortrait});
}  // namespace

void ButtonGameSettings::OnClick() {
    // Outside the hub, in a puzzle for instance, only the parental question holds the settings
    // back.
    if (!IsHubBusy()) Open<SettingsPopUp>(false);
}

void ButtonHubParents::OnClick() {
    // A looser test than IsHubBusy: other active hub UI does not stop this button. A refused tap
    // sends no event.
    if (IsGateShowing()) return;
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::Parents);
    Open<UnderageSignInPopUp>();
}

void ButtonInfo::OnClick() {
    if (SceneLauncher::IsMap()) {
        MapSongInfoButton::ShowSongInfo();
    } else if (SceneLauncher::IsHub() && !IsHubBusy()) {
        AnalyticsManager::Instance()->SendButtonEvent(EButtonType::WelcomeScreen);
        // Set before the switch is requested, so that the flag already holds when the fader
        // starts.
        SceneFader::Instance()->isNoMusicFadeOut = true;
        GUIController::Instance()->WelcomeScreen();
    }
}

void ButtonUserProfile::OnClick() {
    if (IsHubBusy()) return;
    if (Tuner::Instance()->enableOldPlayerProfileScreen) return Open<ProfilePopUpOld>();
    Open<PlayerProfilePopUp>();
}

void ButtonUserProfile::RefreshExclamationIcon() {
    if (exclamationIcon) exclamationIcon->SetActive(false);
}

void ButtonSequencerReset::OnEnable() {
    // Read at each enabling, not while the button stands. Style and tap switch must agree: with a
    // task active the button gets Disabled and SetOn(false).
    const bool isTask = GameController::Instance()->IsStudyTaskActive();
    SetVisuals(isTask ? EGuiButtonType::Disabled : EGuiButtonType::Action);
    myButton->SetOn(!isTask);
}

void ButtonSequencerReset::OnClick() {
    if (const auto screen = SequencerScreenMain::Instance()) screen->OnResetSong();
}

void ButtonSequencerReset::SetVisuals(EGuiButtonType buttonType) { guiButtonType->SetButtonStyle(buttonType, true); }

void ButtonSequencerSave::OnClick() {
    if (const auto screen = SequencerScreenMain::Instance()) screen->OnSaveSong();
}
