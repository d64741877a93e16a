/*
 * Drives the start-up as a chain of routines. Run walks the states in order, Pass picks the
 * routine for each, and RunStep starts a state's rows, waits until none is busy and finishes them.
 * m_LastStep marks how far it has come, so that Run can be begun anew after a fault or a skip,
 * while m_CurrentLoadingState tells what goes on right now, the waits for the bar included. SetUp
 * has to come first, as it works out the size of a bar step. At the end StartGame picks the
 * screen.
 */
#include "game/core/startup/splash_screen.h"

#include "engine/interface/text.h"
#include "engine/objects/fault_guard.h"
#include "game/analytics/analytics_manager.h"
#include "game/core/context/debug_messages.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/loading_time_utils.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/first_scene_logic.h"
#include "game/ui/widgets/progress_bar.h"

COMPONENT(SplashScreen, Component, textDebug)

namespace {
using EState = ELoadingState;

constexpr int WholeBar = 100;  // the weight that fills the bar to its end
constexpr int FramesBeforeFadeOut = 5;
constexpr EState StepOnSharedDevices = EState::MultiAccountUserPopUp;  // without it one child would play in another's game
constexpr const char* TutorialId = "Splash_Screen";

// Every other step from PurchaseManagerLoad to DailyRewards weighs 1.
constexpr EState WeightlessStates[] = {EState::DatabasePlayerSocialStatsInit,
                                       EState::PlayerSignInCredentialsBackup,
                                       EState::PracticeModeManager,
                                       EState::PracticeModePopUp,
                                       EState::PublishedSongItems,
                                       EState::DatabaseStudyGroups,
                                       EState::DatabaseErrorReport,
                                       EState::MusicalJourney,
                                       EState::DatabaseDevTools,
                                       EState::WaitForDatabase};

constexpr EState ReportedStates[] = {
    EState::PurchaseManagerLoad, EState::SongPackData, EState::PlayerData,      EState::InstrumentData,
    EState::InstrumentAssets,    EState::PlayerSignIn, EState::ConnectToServer, EState::Ready};

bool IsDebugOutput() { return FirstSceneLogic::Instance()->isSplashDebugOutput; }

}  // namespace

void SplashScreen::OnStart() {
    GameController::Instance()->Initialize();
    Run();
}

// After a fault it goes on behind the step that failed.
Routine SplashScreen::Run() {
    for (const EState state : Enum::Values<EState>()) {
        // m_LastStep begins as LoadingBar, so the first run starts with Invalid, the set-up; a
        // later run passes over what is done.
        if (state <= m_LastStep) continue;
        // Marked before the step runs, so that a fault or a skip inside it resumes behind it. The
        // step on shared devices is marked only once it has ended, and is therefore run again.
        if (state != StepOnSharedDevices) m_LastStep = state;
        co_await Pass(state);
        m_LastStep = state;
    }
    StartGame();
}

Routine SplashScreen::Pass(EState state) {
    switch (state) {
        case EState::Invalid: return SetUp();
        case EState::WaitBeforeFadeOut: return WaitBeforeFadeOut();
        case EState::ScreenFadeOut: return CoverScreen();
        case EState::Ready: return RunStep(state);
        default: return Load(state);
    }
}

Routine SplashScreen::SetUp() {
    SaveManager::Instance()->Initialize();
    // Must precede the first increase, since m_LoadingBarStep is 0 until here. 33 states weigh 1;
    // with no barSteps from the rows and 2 extra steps the sum is 35, and each step moves the bar
    // by 1/35.
    m_LoadingBarStep = 1.f / static_cast<float>(GetLoadingStepsTotal() + FirstSceneLogic::Instance()->splashBarExtraLoadingSteps);
    LoadingBarIncrease(1);
    co_await WaitForBar();
    LoadingTimeUtils::StartLoadingTime();
    SceneLauncher::Instance()->SendScreenVisitEvent();
    AnalyticsManager::Instance()->SendTutorialStartEvent(TutorialId);
    co_await RunStep(EState::Invalid);
    LoadingTimeUtils::StartExtraTime();
}

Routine SplashScreen::Load(EState state) {
    SetDebugText(Enum::Name(state));
    if (IsDebugOutput()) co_await Frame();  // so that the name is on the screen if the step hangs
    co_await RunStep(state);
    // FinalSteps goes straight to the end, whatever the steps before have added up to.
    if (GetLoadingSteps(state) == WholeBar) {
        LoadingBarFillUp();
    } else {
        LoadingBarIncrease(GetLoadingSteps(state));
    }
    co_await WaitForBar();
}

Routine SplashScreen::WaitBeforeFadeOut() {
    Enter(EState::WaitBeforeFadeOut);
    for (int frame = 0; frame < FramesBeforeFadeOut; ++frame) co_await Frame();
}

Routine SplashScreen::CoverScreen() {
    Enter(EState::ScreenFadeOut);
    SceneFader::Instance()->FadeOutUnlessCovered(true);
    while (!SceneFader::Instance()->IsFinishedFading()) co_await Frame();
    if (Tuner::Instance()->debugSplashLoadingTimes) LoadingTimeUtils::OutputExtraTime("TOTAL TIME");
    SaveManager::Instance()->SetBuildVersion(Tuner::Instance()->buildVersionAndroid);
}

Routine SplashScreen::RunStep(EState state) {
    // One copy of the rows serves the whole step, so start, isBusy and finish go through the same
    // rows in the same order.
    const std::vector<LoadingStep> rows = LoadingStepRow::Of(state);
    Enter(state);
    for (const LoadingStep& row : rows) {
        // Guarded row by row, so that one failing start doesn't keep the others from theirs.
        if (row.start) FaultGuard::Run(this, row.start);
    }
    // One frame always passes between the starts and the first question, even for a state without
    // rows.
    co_await Frame();
    while (IsAnyBusy(rows)) co_await Frame();
    for (const LoadingStep& row : rows) {
        if (row.finish) FaultGuard::Run(this, row.finish);
    }
}

// A step that fails is over: the game begins without it.
bool SplashScreen::IsAnyBusy(const std::vector<LoadingStep>& rows) const {
    bool isBusy = false;
    // A row that throws leaves the flag as it was and so counts as not busy. Once one row is busy,
    // those behind it aren't asked in this frame.
    for (const LoadingStep& row : rows) FaultGuard::Run(this, [&] { isBusy = isBusy || (row.isBusy && row.isBusy()); });
    return isBusy;
}

void SplashScreen::SkipStep() {
    // The hanging routines must end first, or they would run on beside the new Run.
    StopRoutines();
    GoOn();
}

void SplashScreen::OnRoutineFailed(std::string_view) { GoOn(); }

Routine SplashScreen::GoOn() {
    // The frame in between keeps a step that is repeated after each fault, as the one on shared
    // devices is, from being tried over and over within a single frame.
    co_await Frame();
    co_await Run();
}

Routine SplashScreen::WaitForBar() {
    // The wait counts as a state of its own, so CurrentLoadingState() reads LoadingBar between two
    // steps.
    Enter(EState::LoadingBar);
    co_await Frame();
    while (IsLoadingBarIncreasing()) co_await Frame();
}

void SplashScreen::Enter(EState state) {
    // Entering a state closes the one before it. LoadingBar and Invalid lie at the bottom of the
    // enum and get no time of their own; on leaving LoadingBar the clock starts afresh, so the
    // bar's filling isn't charged to the next step.
    const EState left = std::exchange(m_CurrentLoadingState, state);
    if (left > EState::Invalid) StepDebugLoadingTime(Enum::Name(left));
    if (left == EState::LoadingBar) LoadingTimeUtils::StartLoadingTime();
    if (std::ranges::count(ReportedStates, state) > 0) AnalyticsManager::Instance()->SendSplashScreenLoadingEvent(state);
}

void SplashScreen::StartGame() {
    SaveManager& save = *SaveManager::Instance();
    GUIController& entries = *GUIController::Instance();
    save.FixOldTutorialMapFlow();
    if (Tuner::Instance()->skipTutorial) GameController::Instance()->SkipFirstTimeFlow();
    // Three ways in: welcome screen seen and tutorial behind the player, the hub; seen but still
    // in the tutorial, the song pack; not seen yet, the welcome screen.
    if (save.IsScreenVisitedNewWelcomeScreen() && !save.IsTutorialFirstTime()) return entries.Hub();

    Debug_Messages::ShowMessage(EDebugMessageType::Tutorial, "Init Tuorial");
    if (save.IsScreenVisitedNewWelcomeScreen()) return entries.SongPackSelected();
    AnalyticsManager::Instance()->SendTutorialCompleteEvent(TutorialId);
    entries.WelcomeScreen();
}

// ---- The bar

void SplashScreen::LoadingBarIncrease(int steps) {
    if (const auto bar = ProgressBarInstance::Instance()) {
        bar->FillUpToProgressValue(steps, bar->ProgressValue() + m_LoadingBarStep * static_cast<float>(steps));
    }
}

void SplashScreen::LoadingBarFillUp() {
    if (const auto bar = ProgressBarInstance::Instance()) bar->FillUpToProgressValue(1);
}

bool SplashScreen::IsLoadingBarIncreasing() const {
    // Without a bar this is false, so WaitForBar ends after its one frame.
    return ProgressBarInstance::Instance() && ProgressBarInstance::Instance()->IsFillingUp();
}

int SplashScreen::GetLoadingSteps(EState state) {
    // Asked first, because FinalSteps lies behind DailyRewards and the range below would give it
    // 0. That range compares enum values, so a state's place in the enum decides whether it can
    // have weight.
    if (state == EState::FinalSteps) return WholeBar;
    if (state < EState::PurchaseManagerLoad || state > EState::DailyRewards) return 0;
    return std::ranges::count(WeightlessStates, state) > 0 ? 0 : 1;
}

int SplashScreen::GetLoadingStepsTotal() {
    int total = 0;
    for (const EState state : Enum::Values<EState>()) {
        // FinalSteps is left out, or its 100 would shrink every step: 1/135 of the bar in place of
        // 1/35.
        if (state != EState::FinalSteps) total += GetLoadingSteps(state);
        // SetUp asks barSteps before any row has been started, so the answer can't depend on what
        // a step of the start-up loads.
        for (const LoadingStep& row : LoadingStepRow::Of(state)) total += row.barSteps ? row.barSteps() : 0;
    }
    return total;
}

// ---- For developers

void SplashScreen::SetDebugText(std::string_view message) {
    if (IsDebugOutput() && textDebug) textDebug->SetText(std::string(message));
}

void SplashScreen::StepDebugLoadingTime(std::string_view description) {
    if (Tuner::Instance()->debugSplashLoadingTimes)
        LoadingTimeUtils::OutputLoadingTime(Join("SPLASH LOADING TIME: ", description));
}
