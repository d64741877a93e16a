/*
 * Runs the settings pop-up: volume slider, player id, and a row of parent buttons whose members
 * depend on scene, account, consent and tuner. ShowPopUp fills the contents before opening;
 * closing goes through OnExit, or through GiveWayTo, which notes the pop-up that OnClosed is to
 * start next. Who gets the world input, the fader and the paused time then depends on m_OpenNext
 * and on whether a puzzle's pause menu waits underneath. A reconnection row lets the connector
 * refresh a showing pop-up and learn of a withdrawn consent.
 */
#include "game/flow/settings_pop_up.h"

#include "engine/device/application.h"
#include "engine/device/device.h"
#include "engine/interface/layout_group.h"
#include "engine/interface/slider.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/account/player_account_screen.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/account/role_choice_pop_up.h"
#include "game/backend/account/underage_sign_in_pop_up.h"
#include "game/backend/account/withdraw_consent_pop_up.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/music_manager.h"
#include "game/core/util/presence.h"
#include "game/core/util/time_utils.h"
#include "game/flow/pause_state_manager.h"
#include "game/flow/server_connector_manager.h"
#include "game/folders.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/outreach/social_pop_up.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/screen/canvas_puzzle_manager.h"
#include "game/puzzle/screen/note_face_choice.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/ui/popups/base_pop_up.h"
#include "game/ui/popups/fader_taps.h"
#include "game/ui/styles/paper_button.h"
#include "game/world/hub/hub_widgets.h"

COMPONENT(SettingsMusicVolumeSlider, Component)
COMPONENT(SettingsPopUp, PopUpController, verticalLayoutGroup, verticalSpacing, musicVolumeSlider, textPlayerId, textGameVersion,
          textPlayerIdTitle, textGameVersionTitle, parentButtons, buttonPlayerAccount, buttonUnderage, buttonWithdrawConsent,
          buttonStudyGroups, buttonPrivacyPolicy, buttonTermsOfUse, buttonFollowUs, playerAccountExclamation, OnFollowUs,
          OnPlayerAccount, OnPrivacyPolicy, OnTermsOfUse, OnUnderage, OnStudyGroups, OnWithdrawConsent)

namespace {
constexpr float WidestButtonGap = 128, ButtonWidth = 136, RoomForButtons = 1020, CaptionGap = 6;

const FaderTapRow tapBeside(FaderTap::Exiting<SettingsPopUp>(EFaderTap::Settings));

void SendButtonEvent(EButtonType button, auto... value) {
    AnalyticsManager::Instance()->SendButtonEvent(EPopUpType::PopUpSettings, button, value...);
}

PuzzlePauseMenuController* PauseMenu() { return SceneLauncher::IsPuzzle() ? PuzzlePauseMenuController::Instance() : nullptr; }

// The longest caption sets the size of all.
void SpreadButtons(Object& row, float roomForEach) {
    // With four buttons each has 1020 / 4 = 255, so the gap is 255 - 136 = 119; with three it
    // would be 204 and is held at 128.
    row.Get<LayoutGroup>()->SetSpacing(std::min(WidestButtonGap, roomForEach - ButtonWidth));
    // Starts at 1 so that the division below stays defined when the captions are empty.
    float longest = 1;
    for (const Object* button : row.Children()) {
        if (button->IsActive()) longest = std::max(longest, button->Child("Caption")->Get<Text>()->PreferredSize().x);
    }
    // A longest caption of 300 with room for 255 gives 249 / 300 = 0.83 for all; short captions
    // are not enlarged past 1.
    const float scale = std::min((roomForEach - CaptionGap) / longest, 1.f);
    for (const Object* button : row.Children()) button->Child("Caption")->SetLocalScale({scale, scale, 1});
}

bool OffersAccount() {
    const SaveManager& save = *SaveManager::Instance();
    const ServerManager& server = *ServerManager::Instance();
    if (!PlayerAccountScreen::Instance() || !SceneLauncher::IsHub() || !server.IsOnlineConnection()) return false;
    if (save.IsMultiAccountEnabled()) return server.IsVerifiedUserConnection();  // to hand the device over
    return !save.IsStudyModeEnabled() && !server.IsMultiAccountDevice();
}

bool OffersPages() { return SceneLauncher::IsHub() && SocialPopUp::Instance() && SocialPopUp::Instance()->followUs->HasPages(); }

bool OffersWithdrawal() {
    const Tuner& tuner = *Tuner::Instance();
    return WithdrawConsentPopUp::Instance() && SceneLauncher::IsHub() && tuner.enableConsentScreen &&
           !tuner.isDisablePrivacyConsentPopUp && SaveManager::Instance()->IsPrivacyConsentGiven();
}

// Until there is a consent to take back. A school answers for its pupils.
bool OffersParents() {
    const SaveManager& save = *SaveManager::Instance();
    // A consent given below the age limit does not count as answered, so the button can stay until
    // withdrawal is offered. Through that test the two buttons do not stand together.
    const bool isAnswered = save.IsPrivacyConsentGiven() && save.PlayerAge() >= Tuner::Instance()->ParentAgeLimit();
    return SceneLauncher::IsHub() && !isAnswered && !OffersWithdrawal() && !save.IsStudyModeEnabled() &&
           !save.IsMultiAccountEnabled();
}

// Without its consent the player is a child again, to whom every screen shows less.
bool IsConsentWithdrawn() { return SettingsPopUp::Instance() && SettingsPopUp::Instance()->isWithdrawConsentReload; }

void ForgetWithdrawal() {
    if (const auto settings = SettingsPopUp::Instance()) settings->isWithdrawConsentReload = false;
}

void RefreshMusicVolume() {
    if (const auto music = MusicManager::Instance()) music->RefreshMusicVolume();
}

void RefreshSettings() {
    if (IsAnyShowing<SettingsPopUp>()) SettingsPopUp::Instance()->Init();
}

const ReconnectionRow reconnection({.turn = EReconnection::Settings,
                                    .wantsReload = IsConsentWithdrawn,
                                    .load = RefreshMusicVolume,
                                    .close = ForgetWithdrawal,
                                    .show = RefreshSettings});
}  // namespace

void SettingsMusicVolumeSlider::OnCreate() {
    Slider& slider = *Get<Slider>();
    // Runs at each change of the value, so the music follows the knob; the analytics event waits
    // for the release and carries the final value.
    slider.onValueChanged.Add(this, [](float volume) {
        SaveManager::Instance()->SaveMusicVolume(volume);
        RefreshMusicVolume();
    });
    slider.onRelease.Add(this, [this] { SendButtonEvent(EButtonType::SettingsMusicVolume, Get<Slider>()->Value()); });
}

// Without the event, or filling the slider would itself save and apply the volume.
void SettingsMusicVolumeSlider::Init() { Get<Slider>()->SetValueWithoutEvent(SaveManager::Instance()->SettingsMusicVolume()); }

void SettingsMusicVolumeSlider::OnExit() {
    SaveManager::Instance()->SaveMusicVolume(Get<Slider>()->Value(), PauseStateManager::IsPaused());
}

void SettingsPopUp::OnCreate() {
    textGameVersion->SetText(Join(textGameVersionTitle, " ", GameVersion()));
    SceneLauncher::OnFinishLoading().Add(this, &SettingsPopUp::OnSceneLoaded);
    // A game in the background may be ended without another word.
    Application::OnPause().Add(this, [this](bool isPaused) {
        if (isPaused) SaveVolume();
    });
}

// The fader is left standing for a puzzle's pause menu, and must not come along into the hub.
void SettingsPopUp::OnSceneLoaded() {
    // What is offered depends on the scene, so a showing pop-up must choose its buttons anew.
    if (IsShowing()) return RefreshButtons();
    Base().HideFader(true);
}

void SettingsPopUp::ShowPopUp(bool isFaderImmediate) {
    if (SceneLauncher::IsHub() && IsAnyShowing<SongSelectionPopUp>()) return;
    AnalyticsManager::Instance()->SendButtonEvent(SceneLauncher::CurrentSceneType(), EButtonType::OpenGlobalSettings);
    HubWidgets::OnOpenPopUp();

    // Filled before Open, so the pop-up does not appear with the contents of the last showing.
    Init();
    m_OpenNext = nullptr;
    isWithdrawConsentReload = false;
    Open(false, isFaderImmediate || SceneLauncher::IsPuzzle());
    if (const auto puzzle = CanvasPuzzleManager::Instance(); puzzle && SceneLauncher::IsPuzzle()) puzzle->ShowMain(false);
}

void SettingsPopUp::Init() {
    const std::optional<std::string> userId = ServerManager::Instance()->GetUserId();
    textPlayerId->SetText(userId ? Join(textPlayerIdTitle, " ", *userId) : "");
    textPlayerId->SetOn(userId.has_value());
    // Init runs before Open, when the choice may still be inactive; a search among active objects
    // would miss it.
    Owner().GetInChildren<NoteFaceChoice>(EFind::AlsoInactive)->Refresh();
    RefreshButtons();
    musicVolumeSlider->Init();
}

void SettingsPopUp::RefreshButtons() {
    const Tuner& tuner = *Tuner::Instance();
    // Only the two links can be offered outside the hub too, wherever their address is set.
    for (const auto& [button, isOffered] : {std::pair(buttonPlayerAccount, OffersAccount()),
                                            {buttonUnderage, OffersParents()},
                                            {buttonWithdrawConsent, OffersWithdrawal()},
                                            {buttonStudyGroups, SceneLauncher::IsHub()},
                                            {buttonFollowUs, OffersPages()},
                                            {buttonPrivacyPolicy, !tuner.privacyPolicyUrl.empty()},
                                            {buttonTermsOfUse, !tuner.termsOfUseUrl.empty()}}) {
        button->SetActive(isOffered);
    }
    // Counted after the loop has switched the buttons, and tested for none before it serves as a
    // divisor.
    const auto count = std::ranges::count_if(parentButtons->Children(), &Object::IsActive);
    const bool isAny = count > 0;
    if (isAny) SpreadButtons(*parentButtons, RoomForButtons / static_cast<float>(count));
    playerAccountExclamation->SetActive(!ServerManager::Instance()->IsVerifiedUserConnection());
    parentButtons->SetActive(isAny);
    // Without the row the remaining lines move apart: a spacing of 40 becomes 60.
    verticalLayoutGroup->SetSpacing(isAny ? verticalSpacing : 1.5f * verticalSpacing);
}

void SettingsPopUp::OnPrivacyPolicy() { OpenLink(Tuner::Instance()->privacyPolicyUrl, EButtonType::PrivacyPolicy); }

void SettingsPopUp::OnTermsOfUse() { OpenLink(Tuner::Instance()->termsOfUseUrl, EButtonType::TermsOfUse); }

void SettingsPopUp::OpenLink(const std::string& address, EButtonType button) {
    SendButtonEvent(button);
    if (const auto offline = LostWifiPopUp::Instance(); offline && offline->Show(nullptr, true)) return;
    // The address is copied into the callback, so it still holds if the callback runs after this
    // call has returned.
    ParentAgeGate::Guard(*this, [address] { Device::OpenAddress(address); });
}

void SettingsPopUp::OnPlayerAccount() {
    AnalyticsManager::Instance()->SendButtonEvent(SceneLauncher::CurrentSceneType(), EButtonType::GameSettingsUserAccount);
    GiveWayTo([] { PlayerAccountScreen::Instance()->Show(true); });
}

void SettingsPopUp::OnUnderage() {
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::Parents);
    GiveWayTo([] { UnderageSignInPopUp::Instance()->ShowPopUp(false, true); });
}

void SettingsPopUp::OnStudyGroups() {
    if (LostWifiPopUp::Instance()->Show(nullptr, true)) return;
    // The connection is tested first, then the question is asked, and the settings give way only
    // when the callback runs; until then they stay open.
    ParentAgeGate::Guard(*this, [this] { GiveWayTo([] { RoleChoicePopUp::Instance()->ShowPopUp(true); }); });
}

void SettingsPopUp::OnFollowUs() {
    GiveWayTo([] { SocialPopUp::Instance()->ShowPopUp(true); });
}

void SettingsPopUp::OnWithdrawConsent() {
    GiveWayTo([] { WithdrawConsentPopUp::Instance()->ShowPopUp(); });
}

// The shade stands until the next pop-up puts its own in its place.
void SettingsPopUp::GiveWayTo(void (*openNext)()) {
    // Without this a tap on a closed pop-up would leave m_OpenNext set with no closing to use it
    // up.
    if (!IsOpen()) return;
    SaveVolume();
    // Must be set before Close, as EnableWorldInput and OnClosed read it.
    m_OpenNext = openNext;
    Close(false);
}

void SettingsPopUp::WithdrawConsentAction() {
    // Without a connector nothing is done, not even the sign-out, since the reload that has to
    // follow is its work.
    const auto connector = ServerConnectorManager::Instance();
    if (!connector) return;
    // Raised before ForceConnect, which starts the routine that reads it.
    isWithdrawConsentReload = true;
    ServerManager::Instance()->SignOut();
    connector->ForceConnect();
}

void SettingsPopUp::OnExit() {
    if (!IsOpen()) return;
    SaveVolume();
    const bool isPuzzle = SceneLauncher::IsPuzzle();
    if (const auto builder = PuzzleBaseController::Instance(); builder && isPuzzle) builder->RefreshNoteFaces();
    // Passes false just in a puzzle with isPuzzlePauseMenuFader set, where the fader stays for the
    // pause menu; otherwise true.
    Close(!(isPuzzle && Tuner::Instance()->isPuzzlePauseMenuFader));
}

void SettingsPopUp::ForceClose() {
    SaveVolume();
    m_OpenNext = nullptr;
    PopUpController::ForceClose();
}

void SettingsPopUp::SaveVolume() {
    if (IsOpen()) musicVolumeSlider->OnExit();
}

// The next pop-up takes over the input; so does a puzzle's pause menu.
void SettingsPopUp::EnableWorldInput(bool enable) {
    // Switching off goes through in any case. Switching on is held back while m_OpenNext is set or
    // a pause menu exists, since the world would otherwise take taps beneath them.
    if (!enable || !(m_OpenNext || PauseMenu())) PopUpController::EnableWorldInput(enable);
}

void SettingsPopUp::OnClosed() {
    if (m_OpenNext) {
        Base().HideFader(true);
        // The exchange empties m_OpenNext before the call, so the next closing does not open the
        // same pop-up again. This early return also leaves hub widgets, puzzle and time as they
        // are, for another pop-up follows.
        return std::exchange(m_OpenNext, nullptr)();
    }
    HubWidgets::OnClosePopUp();
    if (const auto puzzle = CanvasPuzzleManager::Instance(); puzzle && SceneLauncher::IsPuzzle()) puzzle->ShowMain(true);
    // Back in the pause menu the time is not resumed; ResumeTime is reached only where there is no
    // such menu.
    if (auto* menu = PauseMenu()) return menu->OnPause();
    TimeScaleUtils::ResumeTime();
}
