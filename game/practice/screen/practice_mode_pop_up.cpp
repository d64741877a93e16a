/*
 * Drives the practice screen for three uses: plain practice, choosing the options of a group task,
 * and a teacher's preview. The ShowPopUp overloads put their values into the practice manager and
 * pass on to the plain ShowPopUp, which either opens unseen or lets the options panel show what
 * the manager holds. OnExit, and OnPlay outside plain practice, only raise m_IsCloseAction; the
 * next OnFrame sees it and FinishClosing decides where to go back to. In plain practice OnPlay
 * starts a run instead, after a look at the hearts.
 */
#include "game/practice/screen/practice_mode_pop_up.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/groups/pop_ups/create_study_group_task_practice_pop_up.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/library/screen/library_screen.h"
#include "game/practice/challenge/daily_challenge_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/practice/screen/practice_options_panel.h"
#include "game/progression/missions/player_mission_manager.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/ui/bubbles/common_hint_bubble.h"
#include "game/ui/common_assets_manager.h"
#include "game/world/hub/canvas_hub_manager.h"

COMPONENT(PracticeModePopUp, HubPage)
COMPONENT(ButtonPracticeMode, Component, OnClick)

namespace {
PracticeModeManager& Practice() { return *PracticeModeManager::Instance(); }
GameController& Game() { return *GameController::Instance(); }

// Worked out afresh at each call from the screens that are up, so there is no stored use to keep
// in step. The preview is tested first and wins if the task pop-up is active as well.
EPracticeUse CurrentUse() {
    const auto groups = UserGroupsScreen::Instance();
    if (UserGroupsScreen::IsTeacherTemplatePreview() || (groups && groups->IsTeacherPracticePreview())) {
        return EPracticeUse::TeacherPreview;
    }
    return IsAnyActive<CreateStudyGroupTaskPracticePopUp>() ? EPracticeUse::TaskCreation : EPracticeUse::Practice;
}

// A task that has its exercise is left by choosing one.
bool HasBackButton(EPracticeUse use) {
    // Plain practice gives true and a preview false; task creation goes on to ask its pop-up,
    // which CurrentUse has found active.
    if (use != EPracticeUse::TaskCreation) return use == EPracticeUse::Practice;
    return !CreateStudyGroupTaskPracticePopUp::Instance()->IsVisitedPracticeScreen();
}

bool IsHiddenStart() {
    return Game().IsStudentPlayPracticeTask() || DailyChallengeManager::Instance()->isDailyChallenge ||
           PlayerMissionManager::Instance()->isPlayerMissionRun;
}

// Hearts matter only while the tuner has one of these two losses switched on. With both off, a
// player with 0 hearts may still play.
bool LacksHearts() {
    const TunerPuzzles& tuner = *TunerPuzzles::Instance();
    return (tuner.isLoseHeartsMistakePracticeRun || tuner.isLoseHeartsExitPracticeRun) &&
           SaveManager::Instance()->PlayerHearts() < 1;
}
}  // namespace

void PracticeModePopUp::OnCreate() {
    HubPage::OnCreate();
    // Once another scene loads, the trip to the instruments is over, and the next opening starts
    // from reset options.
    SceneLauncher::OnStartLoading().Add(this, [this](ESceneType) { m_IsWaitingToReturn = false; });
}

void PracticeModePopUp::OnFrame() {
    if (m_IsCloseAction) FinishClosing();
}

// ---- Opening

void PracticeModePopUp::ShowPopUp(const TeacherTaskPracticeData& teacherTaskData) {
    // These values survive because ShowPopUp then opens unseen or finds a teacher's use. In plain
    // practice it would reset them.
    Practice().ApplyValuesFromTeacherTask(teacherTaskData);
    ShowPopUp();
}

void PracticeModePopUp::ShowPopUp(const PracticePreset& challengeData) {
    Practice().ApplyPreset(challengeData);
    ShowPopUp();
}

void PracticeModePopUp::ShowPopUp() {
    Game().isNewCustomSongPack = false;
    // Read and cleared in one step, ahead of the unseen start, so one trip to the instruments
    // spares the options from just one reset.
    const bool isReturning = std::exchange(m_IsWaitingToReturn, false);
    m_IsCloseAction = false;
    // Leaves before the reset below, so the options set by a task, a mission or a challenge are
    // still there when OnPlay starts the run.
    if (IsHiddenStart()) return OpenUnseen();
    // A run that somebody else has set leaves its options behind.
    if (!isReturning && CurrentUse() == EPracticeUse::Practice) Practice().ResetCurrentValues();
    ShowPage();
}

void PracticeModePopUp::ShowPage() {
    const EPracticeUse use = CurrentUse();
    // A preview shows the task's values as they were applied. The other uses bring parameters and
    // instrument up to date before the panel reads them.
    if (use != EPracticeUse::TeacherPreview) {
        Practice().RefreshParameters();
        Practice().ValidateCurrentInstrument();
    }
    Open().Get<PracticeOptionsPanel>()->Show(use, HasBackButton(use));
    if (use != EPracticeUse::Practice || !SaveManager::Instance()->IsFirstTimeHintPracticeScreen()) return;
    SaveManager::Instance()->DisableFirstTimeHintPracticeScreen();
    OnButtonHints();
}

// ---- Its buttons

// A second finger may have been resting on one.
bool PracticeModePopUp::TakesTaps() const { return IsOpen() && !m_IsCloseAction && !Practice().IsStartingRun(); }

void PracticeModePopUp::OnButtonHints() {
    CommonHintBubble::Instance()->ShowHintBubble(CommonHintBubble::EHintType::FirstTimePracticeScreen);
}

void PracticeModePopUp::OnSelectInstrument() {
    const auto library = LibraryScreen::Instance();
    if (!library || !TakesTaps()) return;
    // Makes the next ShowPopUp keep the options chosen so far, where it would otherwise reset them
    // in plain practice.
    m_IsWaitingToReturn = true;
    CanvasHubManager::Instance()->EnableHubParentObject(true);
    if (Practice().CurrentGameType() == ELevelType::RiverMelody) {
        library->OpenShopDrums();
    } else {
        library->OpenShopInstruments();
    }
    ForceClose();
}

void PracticeModePopUp::OnPlay() {
    if (!TakesTaps()) return;
    if (const EPracticeUse use = CurrentUse(); use != EPracticeUse::Practice) {
        // For a teacher the play button means "done": the page closes on the next frame and no run
        // starts. A preview saves nothing, while task creation saves the values and reports them
        // as chosen.
        m_IsCloseAction = true;
        if (use == EPracticeUse::TeacherPreview) return;
        Practice().SaveCurrentPracticeValues();
        CreateStudyGroupTaskPracticePopUp::Instance()->SetPracticeParametersChosen(true);
    } else if (!CommonAssetsManager::Instance()->IsCanvasEnabled(ECommonAsset::PracticeMode)) {
        // With the practice canvas off the run starts at once, without the heart check, the saving
        // and the way back that OnPlayConfirmed brings.
        Practice().StartRun();
    } else if (LacksHearts()) {
        LostHeartsPopUp::Instance()->ShowPopUp();
    } else {
        OnPlayConfirmed();
    }
}

// Doesn't look at the hearts itself, so a caller other than OnPlay starts the run whatever their
// number.
void PracticeModePopUp::OnPlayConfirmed() {
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::PracticePlay);
    Practice().SaveCurrentPracticeValues();
    Game().wayBack = {.to = EWayBack::PracticeScreen};
    Practice().StartRun();
}

void PracticeModePopUp::OnExit() {
    if (!TakesTaps()) return;
    // Raised before anything else, so that TakesTaps turns down a second tap that comes before the
    // next frame.
    m_IsCloseAction = true;
    const EPracticeUse use = CurrentUse();
    if (use == EPracticeUse::TaskCreation) CreateStudyGroupTaskPracticePopUp::Instance()->SetPracticeParametersChosen(false);
    if (use != EPracticeUse::Practice) return;
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::ExitPracticeMode);
    Practice().SaveCurrentPracticeValues();
}

void PracticeModePopUp::FinishClosing() {
    const auto groups = UserGroupsScreen::Instance();
    const auto hub = CanvasHubManager::Instance();
    m_IsCloseAction = false;
    // A teacher's use ends on the groups screen, with the hub's parent object enabled again first.
    // Plain practice closes normally and gives the hub a chance to show its message.
    if (groups && CurrentUse() != EPracticeUse::Practice) {
        ForceClose();
        hub->EnableHubParentObject(true);
        return groups->BackFromTeacherTaskPracticeScreen();
    }
    Close();
    if (hub) hub->ShowInAppMessage();
}

void ButtonPracticeMode::OnClick() {
    if (CanvasHubManager::IsGameUiActive()) return;
    AnalyticsManager::Instance()->SendButtonEvent(EButtonType::OpenPracticeMode);
    PracticeModePopUp::Instance()->ShowPopUp();
}
