/*
 * Carries out one scene switch at a time as a chain of awaited routines. LoadSceneAsync checks the
 * request and starts OnLoadScene, which unloads the old scene, loads the next, locks its input,
 * runs the prepare shares, uncovers the screen, releases the input and runs the arrive shares.
 * m_IsSceneLoading is set all the while, and a request that comes in between waits in m_HeldBack
 * until FinishSwitch starts it. A switch that fails ends in FinishSwitch too. At start-up
 * LoadAtStartUp goes the same way for the common assets and the first game scene.
 */
#include "game/core/scenes/scene_launcher.h"

#include "engine/data/numbers.h"
#include "engine/drawing/drawing.h"
#include "engine/objects/fault_guard.h"
#include "engine/objects/scene.h"
#include "game/analytics/analytics_manager.h"
#include "game/backend/account/player_account_screen.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/input/world_input.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/loading_time_utils.h"
#include "game/core/scenes/scene_arrival.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/sound/set_music_track.h"
#include "game/core/util/time_utils.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/puzzle/cards/puzzle_song_info_pop_up.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/debug/debug_overlays.h"

RECORD(SceneDetails, type, name)
COMPONENT(SceneLauncher, Component, gameLaunchScene, commonAssetsScene, firstGameScene, noFadeOutScenes, sceneDetails,
          enableUnloadSceneAssets)

namespace {
constexpr int MostTriesAtStartUp = 2;  // for each scene; a fault may pass

void LogDuration(bool isWanted, std::string_view what, ESceneType scene, float since) {
    if (isWanted) Log::Info(what, ": ", Enum::Name(scene), " - ", Numbers::General(Time::Real() - since));
}

// No finger reaches a scene that is still being set up. The puzzle looks after that itself.
void LockInput(ESceneType scene, bool isLocked) {
    if (scene == ESceneType::Puzzle) return;
    auto* input = GUIController::Instance()->FindInputController();
    if (input && isLocked) input->Pause();
    if (input && !isLocked) input->Continue();
    GUIController::Instance()->EnableEventSystem(!isLocked);
}

Routine ReadPictures() {
    Drawing::ReadPagesAhead();
    while (Drawing::IsReadingAhead()) co_await ServiceStep();
}

// For these Uncover leaves the cover on. The hub's is lifted in its arrive share, after the input
// has been released.
bool FadesItselfIn(ESceneType scene) { return scene == ESceneType::Hub || IsMapScene(scene) || scene == ESceneType::EmptyScene; }

Routine Uncover(ESceneType scene) {
    const Tuner& tuner = *Tuner::Instance();
    if (tuner.outputSceneFadeInDuration) LoadingTimeUtils::OutputLoadingTime(Join("SCENE FADER - ", Enum::Name(scene)));
    if (tuner.outputScenePreloadDuration) LoadingTimeUtils::StartLoadingTime();
    if (!SceneFader::Instance() || FadesItselfIn(scene)) co_return;
    SceneFader::Instance()->SetSceneFadeIn(scene);
    while (!SceneFader::Instance()->IsFinishedFading()) co_await ServiceStep();
}

// After a success `recover` isn't called, since OnLoadScene has then called FinishSwitch itself.
Routine RunOrRecover(SceneLauncher& launcher, Routine work, std::function<void()> recover) {
    try {
        co_await work;
        co_return;
    } catch (...) {
        FaultGuard::Report(&launcher, std::current_exception(), "OnLoadScene");
    }
    recover();
}
}  // namespace

void SceneLauncher::OnStart() { StartGame(); }

void SceneLauncher::StartGame() {
    if (!Scene::Named(gameLaunchScene)) return;
    // A second StartGame replaces the routine of the first, so two never load side by side.
    StopRoutines("LoadAtStartUp");
    LoadAtStartUp();
}

Routine SceneLauncher::LoadAtStartUp() {
    const auto isBusy = [this] { return m_IsSceneLoading || ServerManager::Instance()->IsCheckingDependancy(); };
    for (const ESceneType scene : {commonAssetsScene, firstGameScene}) {
        while (isBusy()) co_await Frame();
        const ESceneType before = currentSceneType;
        for (int tries = 0; tries < MostTriesAtStartUp && !Scene::Named(NameOf(scene)); ++tries) {
            // A switch that failed has already moved currentSceneType on. Without the way back,
            // the second try would take the failed scene for its own predecessor.
            currentSceneType = before;
            LoadSceneAsync(scene);
            while (isBusy()) co_await Frame();
        }
    }
}

void SceneLauncher::LoadSceneAsync(ESceneType sceneType) {
    if (m_IsSceneLoading) {
        // One place only, so the latest request wins: if the hub and then a puzzle are asked for
        // during a load, the puzzle follows it.
        m_HeldBack = sceneType;
        return;
    }
    TimeScaleUtils::ResetTime();
    // Checked before m_IsSceneLoading is set, since StayInScene doesn't go through FinishSwitch.
    if (NameOf(sceneType).empty() || !Scene::Exists(NameOf(sceneType))) return StayInScene(sceneType);
    m_IsSceneLoading = true;

    // Behind a switch that fails the screen would stay covered. Where the way to the hub fails too, what there is of it opens.
    RunOrRecover(*this, OnLoadScene(sceneType), [this] {
        const bool isStartUp = currentSceneType == commonAssetsScene || currentSceneType == firstGameScene;
        // When the way from a map to the hub fails, previousSceneType is still the map, and the
        // hub is tried once more. That try has the hub as both previous and current scene, so a
        // further fault ends here instead of looping. The start-up scenes are left to
        // LoadAtStartUp, which has its own count of tries.
        const bool isSecondTry = IsHub() && previousSceneType == ESceneType::Hub;
        if (!isStartUp && !isSecondTry) m_HeldBack = ESceneType::Hub;
        FaultGuard::Run(this, [this] { LockInput(currentSceneType, false); });
        FaultGuard::Run(this, [this] {
            // Stays covered where another switch follows at once.
            if (const auto fader = SceneFader::Instance(); fader && !m_HeldBack) fader->SetFadeState(ESceneFadeState::FadeIn);
        });
        FinishSwitch();
    });
}

// All waits are service steps: a scene that pauses the game while it is set up must not stop the switch.
Routine SceneLauncher::OnLoadScene(ESceneType next) {
    using enum Debug_LoadScene::ESpan;
    Debug_LoadScene::SetStartTime(Total);
    const bool isAnnounced = next != commonAssetsScene && next != firstGameScene;
    // From here on IsHub, IsPuzzle and the like answer for the next scene, though the old one is
    // still loaded.
    previousSceneType = std::exchange(currentSceneType, next);
    GameController::ClearCachedObjects();
    if (isAnnounced) {
        SendScreenVisitEvent();
        OnStartLoading().Raise(next);
        GameController::Instance()->isHubLibraryOpen = GameController::Instance()->isSequencerLibraryOpen = false;
    }
    co_await UnloadPreviousScene();
    if (const auto save = SaveManager::Instance()) save->FlushData();
    Debug_LoadScene::SetStartTime(SceneLoad);
    co_await LoadNextScene();
    Debug_LoadScene::NextSpan(InputDisable);

    LockInput(next, true);
    // Raised before the prepare shares have run and while the screen is still covered, so a
    // listener can't count on what they set up.
    if (isAnnounced && previousSceneType != ESceneType::Core) OnFinishLoading().Raise();
    Debug_LoadScene::NextSpan(CommonCamera);
    if (const auto canvases = CommonAssetsManager::Instance()) canvases->UpdateCanvasCamera();
    Debug_LoadScene::NextSpan(InitScene);
    // Carries the outcome out of the handler, in which co_await isn't allowed.
    bool isSetUp = false;
    try {
        co_await InitWithNextScene();
        isSetUp = true;
    } catch (...) {
        FaultGuard::Report(this, std::current_exception(), "InitWithNextScene");
    }
    Debug_LoadScene::SetEndTime(InitScene);
    // A scene that couldn't be set up is never shown; the hub replaces it behind the same cover.
    // The hub itself is opened as far as it got, for there is nothing to fall back on.
    if (!isSetUp && isAnnounced && !IsHub()) {
        m_HeldBack = ESceneType::Hub;  // still covered
    } else {
        if (isAnnounced) co_await ReadPictures();
        co_await Uncover(next);
    }
    LockInput(next, false);
    Debug_LoadScene::SetEndTime(Total);
    // Left out only where the set-up failed and another scene follows. A hub with a failed set-up
    // still needs its arrive share, which uncovers it.
    if (!m_HeldBack || isSetUp) co_await OnTriggerWithNextScene();
    // Comes last, so that a scene requested during an arrive share is held back until all of them
    // are done.
    FinishSwitch();
}

Routine SceneLauncher::UnloadPreviousScene() {
    // The common assets stay loaded beside every later scene, so there is nothing to take away
    // after them.
    if (previousSceneType == ESceneType::Core || previousSceneType == commonAssetsScene) co_return;
    const float start = Time::Real();
    SceneJob last;
    for (const SceneDetails& row : sceneDetails) {  // also what lies there behind a switch that has failed
        if (row.type != commonAssetsScene && Scene::Named(row.name)) last = Scene::Unload(row.name);
    }
    // The launch scene goes with the splash. Once it is gone, StartGame returns without doing
    // anything.
    if (previousSceneType == ESceneType::Splash) last = Scene::Unload(gameLaunchScene);
    while (!last.IsDone()) co_await ServiceStep();
    LogDuration(Tuner::Instance()->outputSceneUnloadDuration, "Scene Unloaded", previousSceneType, start);
}

Routine SceneLauncher::LoadNextScene() {
    const float start = Time::Real();
    const auto role = currentSceneType == commonAssetsScene ? Scene::ERole::Beside : Scene::ERole::Main;
    const SceneJob load = Scene::Load(NameOf(currentSceneType), role);
    while (!load.IsDone()) co_await ServiceStep();
    LogDuration(Tuner::Instance()->outputSceneLoadDuration, "Scene Loaded", currentSceneType, start);

    // After the load, so that what both scenes use isn't read twice.
    if (!IsPuzzle() && (previousSceneType == ESceneType::Splash || (IsHub() && enableUnloadSceneAssets))) {
        const float releaseStart = Time::Real();
        Assets::DropUnused();
        LogDuration(Tuner::Instance()->outputResourceUnloadDuration, "Resources Unloaded", previousSceneType, releaseStart);
    }
}

Routine SceneLauncher::InitWithNextScene() {
    SaveManager& save = *SaveManager::Instance();
    // Ending the pause comes before starting one: from puzzle to puzzle both lines can run, and
    // the heart timer must stand still afterwards.
    if (previousSceneType == ESceneType::Puzzle) save.FinishHeartTimeProgressPause();
    if (IsPuzzle() && !save.IsFullHearts()) save.StartHeartTimeProgressPause();
    for (const SceneArrival* row : SceneArrivalRow::All()) {
        // Unguarded here: a fault ends the whole set-up, and OnLoadScene decides what becomes of
        // the scene.
        if (row->scene == CurrentSceneType() && row->prepare) co_await row->prepare();
    }
    if (IsMap() && PuzzleSongInfoPopUp::Instance()) PuzzleSongInfoPopUp::Instance()->RefreshContentOnSceneLoad();
}

Routine SceneLauncher::OnTriggerWithNextScene() {
    for (const SceneArrival* row : SceneArrivalRow::All()) {
        if (row->scene != CurrentSceneType() || !row->arrive) continue;
        // Guarded row by row, so one failed share doesn't keep the next from running.
        try {
            co_await row->arrive();
        } catch (...) {
            FaultGuard::Report(this, std::current_exception(), "OnTriggerWithNextScene");  // the screen is open all the same
        }
    }
}

void SceneLauncher::FinishSwitch() {
    // Cleared before the held request is started, or LoadSceneAsync would only hold it back again.
    // The exchange empties m_HeldBack for the same reason: the new switch must begin with nothing
    // waiting.
    m_IsSceneLoading = false;
    if (const auto next = std::exchange(m_HeldBack, std::nullopt)) LoadSceneAsync(*next);
}

// The old scene is still there, so undo what the entry did to it.
void SceneLauncher::StayInScene(ESceneType missing) {
    Log::Warning("there is no scene for ", Enum::Name(missing));
    if (const auto instruments = InstrumentManager::Instance()) instruments->SetAllMuted(false);
    if (const auto music = SetMusicTrack::Instance()) music->Play();
    if (const auto fader = SceneFader::Instance()) fader->SetFadeState(ESceneFadeState::FadeIn);
}

bool SceneLauncher::IsNoFadeOutScene() const { return std::ranges::count(noFadeOutScenes, currentSceneType) > 0; }

void SceneLauncher::SendScreenVisitEvent() const { AnalyticsManager::Instance()->SendScreenVisitEvent(currentSceneType); }

// True only if it has just opened the account screen. Someone signed in, a missing connection or a
// screen that is already open all give false.
bool SceneLauncher::ActivatePrivateStudyModeSignIn() {
    PlayerAccountScreen* account = PlayerAccountScreen::Instance();
    const ServerManager& server = *ServerManager::Instance();
    // Until the next start a pupil stays signed in on a device that is no longer shared.
    const bool isAnyone = PlayerSignInManager::Instance()->IsSocialLoggedIn() || server.IsMultiAccountDevice();
    if (isAnyone || !SaveManager::Instance()->IsPrivateStudyMode()) return false;
    if (!server.IsValidConnection() || !account || account->IsOpen()) return false;
    account->Show();
    return true;
}

const std::string& SceneLauncher::NameOf(ESceneType type) const {
    // Static, because a reference is returned. A type without a row gets this empty name, which
    // LoadSceneAsync takes as a missing scene.
    static const std::string none;
    const auto row = std::ranges::find(sceneDetails, type, &SceneDetails::type);
    return row == sceneDetails.end() ? none : row->name;
}
