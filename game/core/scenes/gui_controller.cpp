/*
 * Takes a request for another main scene and carries it out over several frames. An entry records
 * what the scene needs and raises a flag; OnFrame then starts the cover, waits for the fader and
 * hands the stored scene to SceneLauncher. Nothing moves on while the launcher is loading, so a
 * request made then is taken up afterwards. The rest switches the world input and the event system
 * on and off and changes the drag threshold.
 */
#include "game/core/scenes/gui_controller.h"

#include "engine/interface/event_system.h"
#include "engine/objects/fault_guard.h"
#include "game/core/context/game_controller.h"
#include "game/core/input/world_input.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_helpers.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/scenes/scene_ways.h"
#include "game/core/util/time_utils.h"

COMPONENT(GUIController, Component)

// ---- The switch

void GUIController::OnFrame() {
    if (SceneLauncher::IsSceneLoading()) return;
    if (m_IsWaitingToFadeOut) return StartFadeOut();
    if (!m_IsFadingOutScreen) return;
    if (m_NeedsCover) SceneFader::Instance()->FadeOutUnlessCovered();  // again, if the scene has uncovered itself meanwhile
    if (SceneFader::Instance()->IsFinishedFading()) OnLoadNextScene();
}

void GUIController::FadeToNextScene(ESceneType nextScene) {
    SceneWays::Get().silence();
    m_SongPackSelection.Stop();
    m_IsWaitingToFadeOut = true;
    m_NextScene = nextScene;
}

void GUIController::StartFadeOut() {
    SceneFader& fader = *SceneFader::Instance();
    // Over a cover that already stands no new fade starts, and it is the end of a fade-out that
    // otherwise turns the indicator on.
    if (m_IsForceSceneFadeOut && fader.IsFadedOut()) fader.EnableLoadingIndicator(true);
    // Without a cover the fader has no fade to finish, so OnFrame starts the load in the next
    // frame.
    m_NeedsCover = m_IsForceSceneFadeOut || !SceneLauncher::Instance()->IsNoFadeOutScene();
    if (m_NeedsCover) fader.FadeOutUnlessCovered();
    m_IsForceSceneFadeOut = m_IsWaitingToFadeOut = false;
    m_IsFadingOutScreen = true;
}

void GUIController::OnLoadNextScene() {
    // Cleared first: where the launcher has no such scene it stays put without loading, and a flag
    // still set would bring OnFrame back here.
    m_IsFadingOutScreen = false;
    FaultGuard::Run(this, [this] {
        if (const auto scene = SceneAddressableManager::Instance()) scene->OnSceneFadeOut();
        TimeScaleUtils::ResumeTime();
        SceneWays::Get().leave(m_NextScene);
    });
    SceneLauncher::Instance()->LoadSceneAsync(m_NextScene);  // in any case, since the screen is covered by now
}

// ---- Entries

void GUIController::Hub(bool isForceSceneFadeOut) {
    Hub();
    // May follow the request, since StartFadeOut reads the flag only from OnFrame.
    m_IsForceSceneFadeOut = isForceSceneFadeOut;
}

std::optional<ESceneType> GUIController::MapOf(EWorldType world) {
    switch (world) {
        case EWorldType::Natural: return ESceneType::MapUniversal;
        case EWorldType::Pop: return ESceneType::MapPop;
        case EWorldType::Classic: return ESceneType::MapClassical;
        case EWorldType::Rock: return ESceneType::MapRock;
        case EWorldType::Electronic: return ESceneType::MapElectronic;
        default: return std::nullopt;
    }
}

void GUIController::MapScreen(EWorldType world) {
    if (const auto map = MapOf(world)) FadeToNextScene(*map);
}

void GUIController::ReturnToMap(bool isForceSceneFadeOut) {
    m_IsForceSceneFadeOut = isForceSceneFadeOut;
    MapScreen(GameController::Instance()->currentWorldType);
}

void GUIController::Performance(int songPackId) {
    SceneWays::Get().playPack(songPackId);
    Concert();
}

void GUIController::CustomSongPackPerformance(int songPackId) {
    SceneWays::Get().playBackendPack(songPackId);
    Concert();
}

void GUIController::MySongPerformance(const std::string& songId) {
    SceneWays::Get().playMySong(songId);
    Concert();
}

void GUIController::PracticeModePerformance() {
    SceneWays::Get().playPracticeRun();
    Concert();
}

void GUIController::YoutubePlayer() {
    m_IsForceSceneFadeOut = true;
    FadeToNextScene(ESceneType::YoutubePlayer);
}

void GUIController::CheatActivation(ECheatType cheatType) {
    GameController::Instance()->currentCheatType = cheatType;
    FadeToNextScene(ESceneType::CheatActivation);
}

// The splash can't run twice, so behind the first screen lies the hub.
void GUIController::BackToPrevious() {
    const ESceneType previous = SceneLauncher::PreviousSceneType();
    FadeToNextScene(previous == ESceneType::Splash ? ESceneType::Hub : previous);
}

void GUIController::SongPackSelected(ESongDifficulty difficulty, ESongMode mode) {
    SceneWays::Get().preparePack(difficulty, mode);
    // Drops a switch that is waiting or fading, so that the routine started below decides where to
    // go. Its handle is kept because IsSwitchRequested counts a running selection as a request.
    m_IsWaitingToFadeOut = m_IsFadingOutScreen = false;
    m_SongPackSelection.Stop();
    m_SongPackSelection = SceneWays::Get().openPack(*this);
}

void GUIController::SongPackSelectedAsyncLoading(ESongDifficulty difficulty, ESongMode mode) {
    SceneWays::Get().preparePack(difficulty, mode);
    SceneWays::Get().loadPack();
}

// ---- Input

void GUIController::EnableInputController(bool enable) {
    WorldInput* input = FindInputController();
    if (!input) return;
    input->Owner().SetActive(enable);
    input->ResetSwiping();
}

// The search also fills m_WorldInput, which the right-hand side then reads.
bool GUIController::IsEnabledInputController() { return FindInputController() && m_WorldInput->Owner().IsActive(); }

WorldInput* GUIController::FindInputController() {
    if (m_WorldInput) return m_WorldInput.Get();
    // Inactive objects are searched too, because EnableInputController switches off the very
    // object that is looked for here.
    if (const Object* object = Object::Find(WorldInputName, EFind::AlsoInactive)) m_WorldInput = object->Get<WorldInput>();
    return m_WorldInput.Get();
}

void GUIController::EnableEventSystem(bool enable) {
    if (const auto events = EventSystem::Instance()) events->Owner().SetActive(enable);
}

void GUIController::SetPixelDragTreshold(int pixels) {
    EventSystem* events = EventSystem::Instance();
    if (!events) return;
    // Kept from the first change only. With 10 at first, then 40 and then 60, the reset still goes
    // back to 10.
    if (!m_DefaultPixelDragTreshold) m_DefaultPixelDragTreshold = events->dragThreshold;
    events->dragThreshold = static_cast<float>(pixels);
}

void GUIController::ResetPixelDragTreshold() {
    // Before the first SetPixelDragTreshold there is no kept value, and the threshold stays as it
    // is.
    if (EventSystem::Instance() && m_DefaultPixelDragTreshold)
        EventSystem::Instance()->dragThreshold = *m_DefaultPixelDragTreshold;
}

bool GUIController::IsGameUiActive() const { return SceneWays::Get().isGameUiActive(); }
