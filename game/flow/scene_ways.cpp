// Joins the ways between scenes to the features that they lead through, above all the way into a song pack.
#include "game/core/scenes/scene_ways.h"

#include "game/backend/account/parent_age_gate.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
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

namespace {
constexpr int TutorialSongPackId = 1;

// ---- Any switch

void Silence() {
    if (const auto instruments = InstrumentManager::Instance()) instruments->SetAllMuted(true);
}

void Leave(ESceneType next) {
    // The tutorial and the marks are told which scene comes next; the pop-ups are cleared only
    // where they exist.
    FTUE_Tutorial_Manager::Instance()->GoToGameScene(next);
    if (const auto marks = ExclamationManager::Instance()) marks->GoToGameScene(next);
    CommonAssetsManager::Instance()->EnableCanvas(ECommonAsset::ExitLevel, false);
    if (const auto popUp = LevelConfirmationPopUp::Instance()) popUp->Clear();
    if (const auto popUp = LostHeartsPopUp::Instance()) popUp->Clear();
    if (const auto popUp = LevelUpPopUp::Instance()) popUp->Clear();
}

bool IsGameUiActive() {
    if (UiButtonBlocker::Instance() && UiButtonBlocker::Instance()->IsBlocking()) return true;
    if (IsAnyShowing<DailyRewardsPopUp, SettingsPopUp, LostWifiPopUp, ParentAgeGate>()) return true;
    if (IsAnyOpen<SpinWheel>()) return true;
    // A hub whose main canvas is off is showing another of its screens. Where there is no canvas
    // manager the answer is no.
    return CanvasHubManager::Instance() && !CanvasHubManager::Instance()->IsHubMainCanvasEnabled();
}

// ---- Into the concert

void PlayPack(int songPackId) {
    GameController::Instance()->currentSongPackID = songPackId;
    // The world follows from the pack, so both are set together.
    GameController::Instance()->currentWorldType = SongDataManager::Instance()->GetSongPackGenre(songPackId);
}

void PlayBackendPack(int songPackId) {
    SequencerManager::Instance()->LoadCustomSongPack(songPackId);
    PlayPack(songPackId);
}

void PlayMySong(const std::string& songId) {
    GameController& game = *GameController::Instance();
    SequencerManager& song = *SequencerManager::Instance();
    song.LoadMyOrSharedSongWithId(songId);
    // Needs the song loaded above: the world is worked out from the instruments of its tracks, as
    // a player's song has no pack to take it from. For the same reason the pack id becomes -1.
    game.currentWorldType = InstrumentManager::GetWorldTypeFromInstruments(song.GetTrackInstrumentNames());
    game.currentSongPackID = -1;
    game.currentMySondID = songId;
    game.currentMySongName = UserSongManager::Instance()->GetMyOrSharedSongNameWithId(songId);
}

void PlayPracticeRun() {
    SequencerManager::Instance()->LoadPracticeModeSong();
    GameController::Instance()->performanceMode = EPerformanceMode::Concert;
}

// ---- Into the current song pack

void PreparePack(ESongDifficulty difficulty, ESongMode mode) {
    GameController& game = *GameController::Instance();
    // Has to come first, because the world, the saved world and the scale below go by this id: a
    // first-time player gets the tutorial pack, whichever was chosen.
    if (SaveManager::Instance()->IsTutorialFirstTime()) game.currentSongPackID = TutorialSongPackId;
    game.currentWorldType = SongDataManager::Instance()->GetSongPackGenre(game.currentSongPackID);
    game.mapSongDifficulty = difficulty;
    game.mapSongMode = mode;
    SaveManager::Instance()->SaveLatestAccessedWorld(game.currentWorldType);
    SongDataManager::Instance()->ActivateSongPackScale(game.currentSongPackID);
}

bool IsIntroDue() {
    const GameController& game = *GameController::Instance();
    const int id = game.currentSongPackID;
    // The tutorial pack never gets an intro. The others are looked up by pack, difficulty and
    // mode, so PreparePack must have stored these before.
    return id != TutorialSongPackId &&
           SaveManager::Instance()->IsSongPackPerformanceIntro(id, game.mapSongDifficulty, game.mapSongMode);
}

// A pack from the backend comes as a song.
Routine CutLevels(int songPackId) {
    MySongAnalyzeManager& levels = *MySongAnalyzeManager::Instance();
    levels.AnalyzeCustomSongPack(songPackId);
    while (levels.IsAnalyzing()) co_await ServiceStep();
    // The count is read only once the analysis is over, however many steps that takes.
    GameController::Instance()->currentMySongLevelCount = levels.MapLevelCount();
    // The manager may not have the pack; the scale type then stays as it was.
    if (const auto* pack = ServerCustomSongPackManager::Instance()->GetSongPack(songPackId)) {
        NoteManager::Instance()->SetCurrentSongInfoScaleType(pack->SongInfoScaleType());
    }
}

void EnterLevels(GUIController& screens) {
    if (SaveManager::Instance()->IsTutorialFirstTime()) {
        // A first-time player goes straight into level 1 and doesn't see the map.
        GameController::Instance()->SetCurrentLevelParameters(1);
        return screens.Puzzle();
    }
    if (GUIController::MapOf(GameController::Instance()->currentWorldType)) return screens.ReturnToMap(true);
    screens.Hub(true);  // a pack of no world has no map, and the screen is covered already
}

Routine OnSongPackSelected(GUIController& screens) {
    const int songPackId = GameController::Instance()->currentSongPackID;
    const bool isIntroDue = IsIntroDue();
    const bool isFromBackend = SongDataManager::Instance()->IsNewCustomSongPack(songPackId);
    // Done before the branch, so that the level count is set for the intro as well as for the map.
    if (isFromBackend) co_await CutLevels(songPackId);
    // The intro ends the routine here: no cover, no loading of the pack as a song, no preview
    // tracks and no map. Whether it is due was asked before the first wait, so a later change of
    // pack or mode doesn't reach this decision.
    if (isIntroDue) {
        GameController::Instance()->performanceMode = EPerformanceMode::Intro;
        if (isFromBackend) co_return screens.CustomSongPackPerformance(songPackId);
        co_return screens.Performance(songPackId);
    }

    // Turning the pack into a song takes a moment, which passes behind the cover.
    co_await SceneFader::Instance()->Cover();
    SequencerManager& song = *SequencerManager::Instance();
    if (isFromBackend) {
        song.LoadCustomSongPack(songPackId);
    } else {
        SequencerImportSongManager::Instance()->AnalyzeAndExport(songPackId);
    }
    // Takes the sequencer's tracks, so it has to follow the loading above, and it comes before
    // EnterLevels leaves for another screen.
    SongPreviewManager::Instance()->CreatePuzzleSongTracks(song.Tracks());
    EnterLevels(screens);
}

void LoadPack() {
    GameController& game = *GameController::Instance();
    // A shorter way than OnSongPackSelected: no intro, no cover and no preview tracks, and the
    // pack isn't asked whether it comes from the backend.
    SequencerImportSongManager::Instance()->AnalyzeAndExport(game.currentSongPackID);
    if (SaveManager::Instance()->IsTutorialFirstTime()) {
        game.SetCurrentLevelParameters(1);
        SceneLauncher::Instance()->LoadSceneAsync(ESceneType::Puzzle);
    } else if (const auto map = GUIController::MapOf(game.currentWorldType)) {
        // Only a world with a map loads a scene here; for one without, the current scene stays.
        SceneLauncher::Instance()->LoadSceneAsync(*map);
    }
}

// Built as a static object before the game starts, so it holds functions only, which look up their
// managers when they run.
const TableRow<SceneWays> ways({
    .silence = Silence,
    .leave = Leave,
    .isGameUiActive = IsGameUiActive,
    .playPack = PlayPack,
    .playBackendPack = PlayBackendPack,
    .playMySong = PlayMySong,
    .playPracticeRun = PlayPracticeRun,
    .preparePack = PreparePack,
    .openPack = OnSongPackSelected,
    .loadPack = LoadPack,
});
}  // namespace
