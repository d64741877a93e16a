/*
 * Runs the hub's corner on two tracks. OnFrame takes the bird through a wait, its flight in and an
 * idle state, and several times a second refreshes the wheel's panels and countdown. The button
 * handlers refuse a tap while something lies over the hub or an earlier opening still runs;
 * m_Opening holds that one routine for both the daily challenge and the study groups. Those
 * routines run on the CanvasHubManager and pass through server reads and pop-ups before a screen
 * opens. OnOpenPopUp and OnClosePopUp silence and revive the bird's sound and the particles.
 */
#include "game/world/hub/hub_mini_games.h"

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/text/world_text.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/player_name_pop_ups.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/backend/data/numbered_cells.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/presence.h"
#include "game/core/util/text_utils.h"
#include "game/economy/currency_reward.h"
#include "game/economy/wheel/spin_wheel.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/pop_ups/group_pop_up.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/library/packs/song_selection_pop_up.h"
#include "game/library/songs/user_song_manager.h"
#include "game/outreach/hub_present_external_link.h"
#include "game/practice/challenge/daily_challenge_manager.h"
#include "game/practice/challenge/daily_challenge_pop_up.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "game/ui/behaviours/looping.h"
#include "game/ui/behaviours/params.h"
#include "game/ui/popups/message_pop_up.h"
#include "game/world/hub/canvas_hub_manager.h"
#include "game/world/hub/hub_world_notification.h"

COMPONENT(HubMiniGames, Component, soloMoveIntro, soloMoveRestless, soloMoveIdle, soloAnimator, introWaitDuration,
          restlessTimeMin, restlessTimeMax, parentSpinWheelOpen, parentSpinWheelLocked, parentDailyChallenges, parentStudyGroup,
          particlesSpinWheel, particlesDailyChallenges, particlesStudyGroup, textWaitTime, OnOpenDailyChallenge,
          OnOpenStudyGroups, OnOpenSpinWheel)

namespace {
constexpr float CountdownInterval = 0.25f;

bool IsLibraryOpen() { return GameController::Instance()->isHubLibraryOpen; }

// The overlay goes before the pop-up comes, since it gives the world's input back.
Routine ReadCalendar() {
    ServerDailyChallengeManager& calendar = *ServerDailyChallengeManager::Instance();
    DailyChallengeManager& challenges = *DailyChallengeManager::Instance();
    // Lives until the routine ends, so the early return for empty data takes the overlay away as
    // well.
    const Shown<ServerConnectorPopUp> overlay;
    calendar.ReadDatabase();
    while (calendar.IsOccupied()) co_await ServiceStep();
    // Nothing arrived, so there is nothing to initialise. No result is returned: the caller has to
    // ask IsValidServerData.
    if (calendar.RawData().empty()) co_return;
    challenges.Init();
    while (!challenges.IsInitialized()) co_await ServiceStep();
}

void ShowDailyChallenge() {
    if (const auto popUp = DailyChallengePopUp::Instance()) popUp->ShowPopUp();
}

// Where the start could not read them, the screen would say that there are none.
Routine ReadGroups(bool* isRead) {
    ServerStudyGroupManager& groups = *ServerStudyGroupManager::Instance();
    groups.ReadDatabase();
    // Groups that are already known are good enough even if this read isn't done. The flag is left
    // untouched here, so the caller must pass it in as true.
    if (groups.IsDatabaseReadDone() || !groups.BaseGroups().empty()) co_return;
    {
        // The inner block ends the waiting display before a failure is shown.
        const GroupPopUp::Waiting waiting;
        co_await groups.WhileBusy();
    }
    *isRead = groups.IsDatabaseReadDone();
    // The routine then waits until the message is closed, which keeps the caller from giving the
    // input back underneath it.
    if (!*isRead) GroupPopUp::ShowFailure(EGroupResult::Failed);
    while (IsAnyShowing<MessagePopUp, LostWifiPopUp>()) co_await ServiceStep();
}

Routine AskForArtistName() {
    PlayerNameIngamePopUp& popUp = *PlayerNameIngamePopUp::Instance();
    // Held to the end of the routine, so it covers the whole time the pop-up is showing.
    const RaisedFlag withoutFader(popUp.isDisableSongArtistUpdateFader);
    popUp.ShowPopUp();
    while (popUp.IsShowing()) co_await ServiceStep();
}
}  // namespace

// ---- The bird

void HubMiniGames::OnFrame() {
    // The states run one way, from IntroWait through Intro to Idle, and nothing leads back: the
    // bird flies in once in the life of this component.
    switch (m_SoloState) {
        case ESoloState::IntroWait: UpdateIntroWait(); break;
        case ESoloState::Intro: UpdateIntro(); break;
        case ESoloState::Idle: UpdateIdle(); break;
    }
    // The timer starts at 0, so the first frame refreshes the wheel.
    m_SpinWheelUpdateTimer -= Time::Delta();
    if (m_SpinWheelUpdateTimer <= 0) UpdateSpinWheel();
}

void HubMiniGames::Activate() {
    // While the present with the external link is active, the corner is switched off and the
    // bird's wait doesn't count. A later call can bring both back.
    m_IsActivated = !IsAnyActive<HubPresentExternalLink>();
    Owner().SetActive(m_IsActivated);
}

void HubMiniGames::UpdateIntroWait() {
    // The time is kept if the wait is interrupted: after 0.1 s of the default 0.15 s, another 0.05
    // s is enough.
    if (m_IsActivated) m_StateTimer += Time::Delta();
    if (!m_IsActivated || m_StateTimer < introWaitDuration) return;
    m_SoloState = ESoloState::Intro;
    soloMoveIntro->Activate();
    soloAnimator->SetBool(AnimationParam::flying, true);
}

void HubMiniGames::UpdateIntro() {
    // The flight's own transition tells when it has landed; there is no separate timer to keep in
    // step with it.
    if (soloMoveIntro->IsActive()) return;
    m_SoloState = ESoloState::Idle;
    m_RestlessTimer = Random::Float(restlessTimeMin, restlessTimeMax);
    soloAnimator->SetBool(AnimationParam::flying, false);
    soloMoveIdle->Activate();
    // The notification is held back until the bird has landed.
    if (const auto notice = HubWorldNotification::Instance()) notice->Activate();
}

void HubMiniGames::UpdateIdle() {
    m_RestlessTimer -= Time::Delta();
    if (m_RestlessTimer > 0) return;
    // Drawn anew before the checks for sound, so a silenced call isn't made up for later. The
    // movement itself happens with or without sound.
    m_RestlessTimer = Random::Float(restlessTimeMin, restlessTimeMax);
    soloMoveRestless->Activate();
    if (!m_IsEnableSoloSounds || IsLibraryOpen() || IsAnyShowing<PracticeModePopUp>() || IsAnyActive<CurrencyReward>()) return;
    SoundManager::Instance()->PlayHubSpinWheelSoloTweet();
}

// ---- The panels

void HubMiniGames::InitSpinWheel() {
    const bool isStudying = SaveManager::Instance()->IsStudyModeEnabled();
    // Exactly one of these two panels is on, and study mode decides which.
    parentStudyGroup->SetActive(isStudying);
    parentDailyChallenges->SetActive(!isStudying);
    UpdateSpinWheel();
}

void HubMiniGames::UpdateSpinWheel() {
    // Reset here rather than in OnFrame, so a refresh through InitSpinWheel also puts off the next
    // regular one.
    m_SpinWheelUpdateTimer = CountdownInterval;
    // Comes before the lock is read, so whatever it changes shows in the same refresh.
    SpinWheel::KeepLock();
    const SaveManager& save = *SaveManager::Instance();
    const bool isOpen = save.IsSpinWheelOpen();
    parentSpinWheelOpen->SetActive(isOpen);
    parentSpinWheelLocked->SetActive(!isOpen);
    // The countdown is written only while the wheel is locked; its text is hidden or stale
    // otherwise.
    if (isOpen) return;
    const auto secondsLeft = static_cast<float>(TimeSpan{save.GetSpinWheelWaitTicks()}.TotalSeconds());
    // Rounded up, so that 61.2 seconds count as 62 and the last fraction of a second still reads
    // as 1, not 0.
    textWaitTime->SetText(TextUtils::GetMinutesSecondsFromSeconds(std::ceil(secondsLeft)));
}

void HubMiniGames::OnOpenPopUp() {
    // An open library makes both this call and its counterpart do nothing, so sound and particles
    // stay in the state they had.
    if (IsLibraryOpen()) return;
    m_IsEnableSoloSounds = false;
    for (const auto& particles : {particlesSpinWheel, particlesDailyChallenges, particlesStudyGroup}) {
        if (particles) particles->StopAndClear();
    }
}

void HubMiniGames::OnClosePopUp() {
    // Closing one pop-up over the song selection isn't the end of the quiet: that one still covers
    // the corner.
    if (IsLibraryOpen() || IsAnyShowing<SongSelectionPopUp>()) return;
    m_IsEnableSoloSounds = true;
    for (const auto& particles : {particlesSpinWheel, particlesDailyChallenges, particlesStudyGroup}) {
        // One of the sign's two panels is always off, and its particles must not be started.
        if (particles && particles->Owner().IsActiveInTree()) particles->Play();
    }
}

// ---- Their buttons

void HubMiniGames::OnOpenDailyChallenge() {
    if (CanvasHubManager::IsGameUiActive() || m_Opening.IsRunning()) return;
    // Sent before any check of data or connection, so the event counts taps, not opened pop-ups.
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::OpenDailyChallenge);
    // Data that is already valid opens the pop-up at once, without a routine or a wait.
    if (DailyChallengeManager::Instance()->IsValidServerData()) return ShowDailyChallenge();
    // If the connection pop-up reports true, the tap ends here. The handle is kept so that a
    // second tap during the fetch is refused.
    if (!LostWifiPopUp::Instance()->Show(nullptr, true)) m_Opening = Start(*CanvasHubManager::Instance(), FetchDailyChallenge());
}

void HubMiniGames::OnOpenStudyGroups() {
    if (CanvasHubManager::IsGameUiActive() || m_Opening.IsRunning()) return;
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::OpenStudyGroups);
    if (SceneLauncher::Instance()->ActivatePrivateStudyModeSignIn()) return;  // a guest has no groups
    m_Opening = Start(*CanvasHubManager::Instance(), OpenStudyGroups());      // it must end also when this corner is hidden
}

void HubMiniGames::OnOpenSpinWheel() {
    // The locked panel stands in for the lock itself, so the answer can be up to one countdown
    // interval old.
    if (CanvasHubManager::IsGameUiActive() || m_Opening.IsRunning() || parentSpinWheelLocked->IsActive()) return;
    if (const auto wheel = SpinWheel::Instance()) wheel->Open();
}

Routine HubMiniGames::FetchDailyChallenge() {
    co_await ReadCalendar();
    // Asked again after the read, which may have ended without data; then nothing opens.
    if (DailyChallengeManager::Instance()->IsValidServerData()) ShowDailyChallenge();
}

Routine HubMiniGames::OpenStudyGroups() {
    const SaveManager& save = *SaveManager::Instance();
    // Input stays off across all the waits below. There is no early return before it is switched
    // on again, and a new one would leave the player without input.
    GUIController::Instance()->EnableInputController(false);
    bool isAllowed = !LostWifiPopUp::Instance()->Show(nullptr, true);
    while (LostWifiPopUp::Instance()->IsShowing()) co_await ServiceStep();
    // A student without an artist name is asked for one first. The save is read again afterwards,
    // so closing the pop-up without a name ends the attempt.
    if (isAllowed && save.IsStudyGroupStudentEnabled() && UserSongManager::Instance()->GetPlayerArtistName().empty()) {
        co_await AskForArtistName();
        isAllowed = save.IsPlayerArtistNameExist();
    }
    // The flag is true on entry and turns false if the read fails, which then keeps the screen
    // closed.
    if (isAllowed) co_await ReadGroups(&isAllowed);
    GUIController::Instance()->EnableInputController(true);
    // Opened after the input is back, and only if each step allowed it.
    if (const auto screen = UserGroupsScreen::Instance(); screen && isAllowed) screen->Open(true);
}
