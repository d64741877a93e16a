#include "game/flow/settings_pop_up.h"

#include "engine/device/application.h"
#include "engine/device/device.h"
#include "engine/interface/layout_group.h"
#include "engine/interface/slider.h"
#include "engine/interface/text.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account.h"
#include "game/backend/server_manager.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/music_manager.h"
#include "game/core/util/time_utils.h"
#include "game/flow/pause_state_manager.h"
#include "game/folders.h"
#include "game/library/library.h"
#include "game/progression/progression.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/screen/canvas_puzzle_manager.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/ui/popups/base_pop_up.h"
#include "game/ui/popups/fader_taps.h"
#include "game/ui/styles/paper_button.h"
#include "game/world/world.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/flow/server_connector_manager.h"

COMPONENT(SettingsMusicVolumeSlider, Component)
COMPONENT(SettingsPopUp, PopUpController, verticalLayoutGroup, verticalSpacing, musicVolumeSlider, toggleNoteTypeSmiley,
          toggleNoteTypeLetter, toggleNoteTypeNumber, textPlayerId, textGameVersion, textPlayerIdTitle, textGameVersionTitle,
          parentButtons, buttonPlayerAccount, buttonWithdrawConsent, buttonPrivacyPolicy, buttonTermsOfUse,
          playerAccountExclamation, OnNoteTypeSmiley, OnNoteTypeLetter, OnNoteTypeNumber, OnPlayerAccount, OnPrivacyPolicy,
          OnTermsOfUse, OnWithdrawConsent)

namespace {
const FaderTapRow tapBeside(FaderTap::Exiting<SettingsPopUp>(EFaderTap::Settings));

void SendButtonEvent(EButtonType button, auto... value) {
    AnalyticsManager::Instance()->SendButtonEvent(SceneLauncher::CurrentSceneType(), EPopUpType::PopUpSettings, button, value...);
}

PuzzlePauseMenuController* PauseMenu() { return SceneLauncher::IsPuzzle() ? PuzzlePauseMenuController::Instance() : nullptr; }

bool OffersAccount() {
    const SaveManager& save = *SaveManager::Instance();
    return PlayerAccountScreen::Instance() && SceneLauncher::IsHub() && !save.IsMultiAccountEnabled() &&
           !save.IsStudyModeEnabled() && ServerManager::Instance()->IsOnlineConnection();
}

bool OffersWithdrawal() {
    const Tuner& tuner = *Tuner::Instance();
    return WithdrawConsentPopUp::Instance() && SceneLauncher::IsHub() && tuner.enableConsentScreen &&
           !tuner.isDisablePrivacyConsentPopUp && SaveManager::Instance()->IsPrivacyConsentGiven();
}
}  // namespace

void SettingsMusicVolumeSlider::OnCreate() {
    Slider& slider = *Get<Slider>();
    slider.onValueChanged.Add(this, [](float volume) {
        SaveManager::Instance()->SaveMusicVolume(volume);
        if (const auto music = MusicManager::Instance()) music->RefreshMusicVolume();
    });
    slider.onRelease.Add(this, [this] { SendButtonEvent(EButtonType::SettingsMusicVolume, Get<Slider>()->Value()); });
}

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
    if (IsShowing()) return RefreshButtons();
    Base().HideFader(true);
}

void SettingsPopUp::OnFrame() {
    const ParentAgeGate* gate = ParentAgeGate::Instance();
    if (m_AddressBehindGate.empty() || IsClosing() || !gate || !gate->IsClosed()) return;
    const std::string address = std::exchange(m_AddressBehindGate, {});
    if (gate->IsCorrectAnswer()) Device::OpenAddress(address);
}

void SettingsPopUp::ShowPopUp(bool isFaderImmediate) {
    const auto songs = SongSelectionPopUp::Instance();
    if (SceneLauncher::IsHub() && songs && songs->IsShowing()) return;
    AnalyticsManager::Instance()->SendButtonEvent(SceneLauncher::CurrentSceneType(), EButtonType::OpenGlobalSettings);
    if (const auto corner = HubMiniGames::Instance()) corner->OnOpenPopUp();
    if (const auto rewards = HubDailyRewards::Instance()) rewards->OnOpenPopUp();

    Init();
    m_AddressBehindGate.clear();
    m_IsWithdrawConsentOpen = isWithdrawConsentReload = false;
    Open(false, isFaderImmediate || SceneLauncher::IsPuzzle());
    if (const auto puzzle = CanvasPuzzleManager::Instance(); puzzle && SceneLauncher::IsPuzzle()) puzzle->GoToGameSettings();
}

void SettingsPopUp::Init() {
    const std::optional<std::string> userId = ServerManager::Instance()->GetUserId();
    textPlayerId->SetText(userId ? Join(textPlayerIdTitle, " ", *userId) : "");
    RefreshNoteFaces();
    RefreshButtons();
    musicVolumeSlider->Init();
}

void SettingsPopUp::RefreshButtons() {
    const Tuner& tuner = *Tuner::Instance();
    bool isAny = false;
    for (const auto& [button, isOffered] : {std::pair(buttonPlayerAccount, OffersAccount()),
                                            {buttonWithdrawConsent, OffersWithdrawal()},
                                            {buttonPrivacyPolicy, !tuner.privacyPolicyUrl.empty()},
                                            {buttonTermsOfUse, !tuner.termsOfUseUrl.empty()}}) {
        button->SetActive(isOffered);
        isAny = isAny || isOffered;
    }
    playerAccountExclamation->SetActive(!PlayerSignInManager::Instance()->IsSocialLoggedIn());
    parentButtons->SetActive(isAny);
    verticalLayoutGroup->SetSpacing(isAny ? verticalSpacing : 1.5f * verticalSpacing);
}

void SettingsPopUp::RefreshNoteFaces() {
    const ENoteFaceType chosen = SaveManager::Instance()->NoteFaceType();
    toggleNoteTypeSmiley->SetChosen(chosen == ENoteFaceType::Smiley);
    toggleNoteTypeLetter->SetChosen(chosen == ENoteFaceType::NoteLetter);
    toggleNoteTypeNumber->SetChosen(chosen == ENoteFaceType::NoteNumber);
}

void SettingsPopUp::ChooseNoteFace(ENoteFaceType type, EButtonType button) {
    SendButtonEvent(button);
    SaveManager::Instance()->SaveNoteFaceType(type);
    RefreshNoteFaces();
}

void SettingsPopUp::OnPrivacyPolicy() { OpenLink(Tuner::Instance()->privacyPolicyUrl, EButtonType::PrivacyPolicy); }

void SettingsPopUp::OnTermsOfUse() { OpenLink(Tuner::Instance()->termsOfUseUrl, EButtonType::TermsOfUse); }

void SettingsPopUp::OpenLink(const std::string& address, EButtonType button) {
    SendButtonEvent(button);
    if (const auto offline = LostWifiPopUp::Instance(); offline && offline->Show(nullptr, true)) return;
    if (SaveManager::Instance()->PlayerAge() >= Tuner::Instance()->ParentAgeLimit()) {
        Device::OpenAddress(address);
    } else if (const auto gate = ParentAgeGate::Instance()) {
        gate->OnButtonShow();
        m_AddressBehindGate = address;
    }
}

void SettingsPopUp::OnPlayerAccount() {
    AnalyticsManager::Instance()->SendButtonEvent(SceneLauncher::CurrentSceneType(), EButtonType::GameSettingsUserAccount);
    ForceClose();
    if (const auto account = PlayerAccountScreen::Instance()) account->Show();
}

void SettingsPopUp::OnWithdrawConsent() {
    if (!IsOpen()) return;
    SaveVolume();
    m_IsWithdrawConsentOpen = true;
    Close(false);
}

void SettingsPopUp::WithdrawConsentAction() {
    const auto connector = ServerConnectorManager::Instance();
    if (!connector) return;
    isWithdrawConsentReload = true;
    ServerManager::Instance()->SignOut();
    ServerManager::Instance()->isReloadGameScreenWithFreshData = true;
    connector->ForceConnect();
}

void SettingsPopUp::OnExit() {
    if (!IsOpen()) return;
    SaveVolume();
    const bool isPuzzle = SceneLauncher::IsPuzzle();
    if (const auto builder = PuzzleBaseController::Instance(); builder && isPuzzle) builder->RefreshNoteFaces();
    Close(!(isPuzzle && Tuner::Instance()->isPuzzlePauseMenuFader));
}

void SettingsPopUp::ForceClose() {
    SaveVolume();
    m_IsWithdrawConsentOpen = false;
    PopUpController::ForceClose();
}

void SettingsPopUp::SaveVolume() {
    if (IsOpen()) musicVolumeSlider->OnExit();
}

// The question about the consent takes over canvas, fader and input; so does a puzzle's pause menu with the input.
void SettingsPopUp::EnableCanvas(bool enable) {
    if (!m_IsWithdrawConsentOpen) PopUpController::EnableCanvas(enable);
}

void SettingsPopUp::EnableWorldInput(bool enable) {
    if (!enable || !(m_IsWithdrawConsentOpen || PauseMenu())) PopUpController::EnableWorldInput(enable);
}

void SettingsPopUp::OnClosed() {
    if (std::exchange(m_IsWithdrawConsentOpen, false)) {
        if (const auto question = WithdrawConsentPopUp::Instance()) question->ShowPopUp();
        return;
    }
    if (const auto corner = HubMiniGames::Instance()) corner->OnClosePopUp();
    if (const auto rewards = HubDailyRewards::Instance()) rewards->OnClosePopUp();
    if (const auto puzzle = CanvasPuzzleManager::Instance(); puzzle && SceneLauncher::IsPuzzle()) puzzle->GoToPuzzleMain();
    PauseMenu() ? PauseMenu()->OnPause() : TimeScaleUtils::ResumeTime();
}
