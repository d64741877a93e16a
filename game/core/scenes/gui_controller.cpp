#include "game/core/scenes/gui_controller.h"

#include "engine/interface/event_system.h"
#include "engine/objects/fault_guard.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/core/context/game_controller.h"
#include "game/core/input/world_input.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_helpers.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/core/util/time_utils.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/economy/wheel/spin_wheel.h"
#include "game/flow/settings_pop_up.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/library/songs/sequencer_import_song_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/progression/daily/daily_rewards_pop_up.h"
#include "game/progression/level_up_pop_up.h"
#include "game/puzzle/cards/level_confirmation_pop_up.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "game/tutorials/ftue_tutorial_manager.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/exclamation_manager.h"
#include "game/ui/popups/blockers.h"
#include "game/world/hub/canvas_hub_manager.h"

COMPONENT(GUIController, Component)

namespace {
constexpr int TutorialSongPackId = 1;

std::optional<ESceneType> MapOf(EWorldType world) {
    switch (world) {
        case EWorldType::Natural: return ESceneType::MapUniversal;
        case EWorldType::Pop: return ESceneType::MapPop;
        case EWorldType::Classic: return ESceneType::MapClassical;
        case EWorldType::Rock: return ESceneType::MapRock;
        case EWorldType::Electronic: return ESceneType::MapElectronic;
        default: return std::nullopt;
    }
}

// A pack from the backend comes as a song.
Routine CutLevels(int songPackId) {
    MySongAnalyzeManager& levels = *MySongAnalyzeManager::Instance();
    levels.AnalyzeCustomSongPack(songPackId);
    while (levels.IsAnalyzing()) co_await ServiceStep();
    GameController::Instance()->currentMySongLevelCount = levels.MapLevelCount();
    if (const auto* pack = ServerCustomSongPackManager::Instance()->GetSongPack(songPackId)) {
        NoteManager::Instance()->SetCurrentSongInfoScaleType(pack->SongInfoScaleType());
    }
}
}  // namespace

// ---- The switch

void GUIController::OnFrame() {
    if (SceneLauncher::IsSceneLoading()) return;
    if (m_IsWaitingToFadeOut) return StartFadeOut();
    if (!m_IsFadingOutScreen) return;
    if (m_NeedsCover) SceneFader::Instance()->FadeOutUnlessCovered();  // again, if the scene has uncovered itself meanwhile
    if (SceneFader::Instance()->IsFinishedFading()) OnLoadNextScene();
}

void GUIController::FadeToNextScene(ESceneType nextScene) {
    if (const auto instruments = InstrumentManager::Instance()) instruments->SetAllMuted(true);
    m_SongPackSelection.Stop();
    m_IsWaitingToFadeOut = true;
    m_NextScene = nextScene;
}

void GUIController::StartFadeOut() {
    SceneFader& fader = *SceneFader::Instance();
    if (m_IsForceSceneFadeOut && fader.IsFadedOut()) fader.EnableLoadingIndicator(true);
    m_NeedsCover = m_IsForceSceneFadeOut || !SceneLauncher::Instance()->IsNoFadeOutScene();
    if (m_NeedsCover) fader.FadeOutUnlessCovered();
    m_IsForceSceneFadeOut = m_IsWaitingToFadeOut = false;
    m_IsFadingOutScreen = true;
}

void GUIController::OnLoadNextScene() {
    m_IsFadingOutScreen = false;
    FaultGuard::Run(this, [this] {
        if (const auto scene = SceneAddressableManager::Instance()) scene->OnSceneFadeOut();
        TimeScaleUtils::ResumeTime();
        FTUE_Tutorial_Manager::Instance()->GoToGameScene(m_NextScene);
        if (const auto marks = ExclamationManager::Instance()) marks->GoToGameScene(m_NextScene);
        CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::ExitLevel, false);
        if (const auto popUp = LevelConfirmationPopUp::Instance()) popUp->Clear();
        if (const auto popUp = LostHeartsPopUp::Instance()) popUp->Clear();
        if (const auto popUp = LevelUpPopUp::Instance()) popUp->Clear();
    });
    SceneLauncher::Instance()->LoadSceneAsync(m_NextScene);  // in any case, since the screen is covered by now
}

// ---- Entries

void GUIController::Hub(bool isForceSceneFadeOut) {
    Hub();
    m_IsForceSceneFadeOut = isForceSceneFadeOut;
}

void GUIController::MapScreen(EWorldType world) {
    if (const auto map = MapOf(world)) FadeToNextScene(*map);
}

void GUIController::ReturnToMap(bool isForceSceneFadeOut) {
    m_IsForceSceneFadeOut = isForceSceneFadeOut;
    MapScreen(GameController::Instance()->currentWorldType);
}

void GUIController::Performance(int songPackId) {
    GameController::Instance()->currentSongPackID = songPackId;
    GameController::Instance()->currentWorldType = SongDataManager::Instance()->GetSongPackGenre(songPackId);
    Concert();
}

void GUIController::CustomSongPackPerformance(int songPackId) {
    SequencerManager::Instance()->LoadCustomSongPack(songPackId);
    Performance(songPackId);
}

void GUIController::MySongPerformance(const std::string& songId) {
    GameController& game = *GameController::Instance();
    SequencerManager& song = *SequencerManager::Instance();
    song.LoadMyOrSharedSongWithId(songId);
    game.currentWorldType = InstrumentManager::GetWorldTypeFromInstruments(song.GetTrackInstrumentNames());
    game.currentSongPackID = -1;
    game.currentMySondID = songId;
    game.currentMySongName = UserSongManager::Instance()->GetMyOrSharedSongNameWithId(songId);
    Concert();
}

void GUIController::PracticeModePerformance() {
    SequencerManager::Instance()->LoadPracticeModeSong();
    GameController::Instance()->performanceMode = EPerformanceMode::Concert;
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

// ---- Song packs

void GUIController::SongPackSelected(ESongDifficulty difficulty, ESongMode mode) {
    PrepareSongPack(difficulty, mode);
    const int id = GameController::Instance()->currentSongPackID;
    const bool isIntroDue = id != TutorialSongPackId && SaveManager::Instance()->IsSongPackPerformanceIntro(id, difficulty, mode);
    m_IsWaitingToFadeOut = m_IsFadingOutScreen = false;
    m_SongPackSelection.Stop();
    m_SongPackSelection = OnSongPackSelected(id, isIntroDue);
}

void GUIController::SongPackSelectedAsyncLoading(ESongDifficulty difficulty, ESongMode mode) {
    PrepareSongPack(difficulty, mode);
    GameController& game = *GameController::Instance();
    SequencerImportSongManager::Instance()->AnalyzeAndExport(game.currentSongPackID);
    if (SaveManager::Instance()->IsTutorialFirstTime()) {
        game.SetCurrentLevelParameters(1);
        SceneLauncher::Instance()->LoadSceneAsync(ESceneType::Puzzle);
    } else if (const auto map = MapOf(game.currentWorldType)) {
        SceneLauncher::Instance()->LoadSceneAsync(*map);
    }
}

void GUIController::PrepareSongPack(ESongDifficulty difficulty, ESongMode mode) {
    GameController& game = *GameController::Instance();
    if (SaveManager::Instance()->IsTutorialFirstTime()) game.currentSongPackID = TutorialSongPackId;
    game.currentWorldType = SongDataManager::Instance()->GetSongPackGenre(game.currentSongPackID);
    game.mapSongDifficulty = difficulty;
    game.mapSongMode = mode;
    SaveManager::Instance()->SaveLatestAccessedWorld(game.currentWorldType);
    SongDataManager::Instance()->ActivateSongPackScale(game.currentSongPackID);
}

Routine GUIController::OnSongPackSelected(int songPackId, bool isPerformanceIntro) {
    const bool isFromBackend = SongDataManager::Instance()->IsNewCustomSongPack(songPackId);
    if (isFromBackend) co_await CutLevels(songPackId);
    if (isPerformanceIntro) {
        GameController::Instance()->performanceMode = EPerformanceMode::Intro;
        if (isFromBackend) co_return CustomSongPackPerformance(songPackId);
        co_return Performance(songPackId);
    }

    // Turning the pack into a song takes a moment, which passes behind the cover.
    co_await SceneFader::Instance()->Cover();
    SequencerManager& song = *SequencerManager::Instance();
    if (isFromBackend) {
        song.LoadCustomSongPack(songPackId);
    } else {
        SequencerImportSongManager::Instance()->AnalyzeAndExport(songPackId);
    }
    SongPreviewManager::Instance()->CreatePuzzleSongTracks(song.Tracks());
    EnterSongPack();
}

void GUIController::EnterSongPack() {
    if (SaveManager::Instance()->IsTutorialFirstTime()) {
        GameController::Instance()->SetCurrentLevelParameters(1);
        return Puzzle();
    }
    if (MapOf(GameController::Instance()->currentWorldType)) return ReturnToMap(true);
    Hub(true);  // a pack of no world has no map, and the screen is covered already
}

// ---- Input

void GUIController::EnableInputController(bool enable) {
    WorldInput* input = FindInputController();
    if (!input) return;
    input->Owner().SetActive(enable);
    input->ResetSwiping();
}

bool GUIController::IsEnabledInputController() { return FindInputController() && m_WorldInput->Owner().IsActive(); }

WorldInput* GUIController::FindInputController() {
    if (m_WorldInput) return m_WorldInput.Get();
    if (const Object* object = Object::Find(WorldInputName, EFind::AlsoInactive)) m_WorldInput = object->Get<WorldInput>();
    return m_WorldInput.Get();
}

void GUIController::EnableEventSystem(bool enable) {
    if (const auto events = EventSystem::Instance()) events->Owner().SetActive(enable);
}

void GUIController::SetPixelDragTreshold(int pixels) {
    EventSystem* events = EventSystem::Instance();
    if (!events) return;
    if (!m_DefaultPixelDragTreshold) m_DefaultPixelDragTreshold = events->dragThreshold;
    events->dragThreshold = static_cast<float>(pixels);
}

void GUIController::ResetPixelDragTreshold() {
    if (EventSystem::Instance() && m_DefaultPixelDragTreshold)
        EventSystem::Instance()->dragThreshold = *m_DefaultPixelDragTreshold;
}

bool GUIController::IsGameUiActive() const {
    if (UiButtonBlocker::Instance() && UiButtonBlocker::Instance()->IsBlocking()) return true;
    if (IsAnyShowing<DailyRewardsPopUp, SettingsPopUp, LostWifiPopUp, ParentAgeGate>()) return true;
    if (IsAnyOpen<SpinWheel>()) return true;
    return CanvasHubManager::Instance() && !CanvasHubManager::Instance()->IsHubMainCanvasEnabled();
}
