/*
 * Brings the game from wherever it stands to a settled screen. GoTo starts it if there is no scene
 * launcher yet, ends the first-time tutorial, fills in the level or song that the wanted scene
 * needs, asks for a fade and waits until nothing covers the screen. What is chosen goes into the
 * game's singletons, so it has to stand there before the fade is asked for. The two loading rows
 * keep messages and daily presents out of tests that don't want them.
 */
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/loading_step.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/outreach/in_app_messages_manager.h"
#include "game/ui/common_assets_manager.h"
#include "game/ui/exclamation_manager.h"
#include "tests/driver/hint_flags.h"
#include "tests/driver/hub_greetings.h"
#include "tests/driver/player.h"

namespace {
constexpr float LongestSwitch = 120;  // seconds: longer than the start-up waits for a silent backend

const LoadingStepRow quietHub({.state = ELoadingState::InAppMessages,
                               .start = [] { InAppMessagesManager::Instance()->isLoaded = !HubMessages::AreWanted(); },
                               .order = -1});

// The &= can only switch presents off: where a test wants them, the tuner's own value stays.
const LoadingStepRow noPresent({.state = ELoadingState::DailyRewards,
                                .start = [] { Tuner::Instance()->enableDailyReward &= DailyPresents::AreWanted(); },
                                .order = -1});

void FinishTutorial() {
    GameController::Instance()->SkipFirstTimeFlow();
    SetHintsDue(false);
    SaveManager::Instance()->SaveTutorial_FTUE(EFirstTimeUserExperience::Finished);
    ExclamationManager::Instance()->RemoveExclamationType(EExclamationType::Map_Button_Hub);
}

void ChooseAnyLevel() {
    GameController& game = *GameController::Instance();
    if (game.currentWorldType == EWorldType::MaxCount) game.currentWorldType = EWorldType::Natural;
    game.mapSongDifficulty = ESongDifficulty::Easy;
    game.SetCurrentLevelParameters(2, 1);
    SongDataManager::Instance()->ActivateSongPackScale(2);
}

// The first pack of that map's world, unless one of its songs is chosen already.
void ChooseSongOf(ESceneType map) {
    using enum ESceneType;
    // A map scene that is missing here makes at() throw std::out_of_range.
    const std::map<ESceneType, EWorldType> worlds{{MapUniversal, EWorldType::Natural},
                                                  {MapPop, EWorldType::Pop},
                                                  {MapClassical, EWorldType::Classic},
                                                  {MapRock, EWorldType::Rock},
                                                  {MapElectronic, EWorldType::Electronic}};
    GameController& game = *GameController::Instance();
    const SongDataManager& songs = *SongDataManager::Instance();
    // Pack 0 means that nothing is chosen. A chosen pack counts only if its genre is this map's; a
    // song of the player's own is left alone whatever the map.
    const bool isChosen = game.currentSongPackID != 0 && songs.GetSongPackGenre(game.currentSongPackID) == worlds.at(map);
    if (isChosen || SongDataManager::IsCurrentlyMySongPack()) return;
    for (const SongData* song : songs.GetSongPacks(worlds.at(map))) {
        if (song->songId == SongData::TutorialSongId) continue;
        game.currentSongPackID = song->songId;
        game.mapSongDifficulty = songs.GetSongPackDifficulty(song->songId);
        return songs.ActivateSongPackScale(song->songId);
    }
}

bool IsScreenSettled() {
    if (SceneLauncher::CurrentSceneType() < ESceneType::Hub || SceneLauncher::IsSceneLoading()) return false;
    if (SceneLauncher::CurrentSceneType() == ESceneType::CommonAssets) return false;
    // A fade that was asked for but hasn't begun counts as unsettled; otherwise a wait right after
    // FadeToNextScene would end on the old scene.
    return !GUIController::Instance()->IsSwitchRequested() &&
           !CommonAssetsManager::Instance()->IsCanvasEnabled(ECommonAsset::SceneFader);
}
}  // namespace

void Player::LaunchGame() {
    if (!m_Engine) StartEngine();
    LoadScene("FirstScreen");
}

ESceneType Player::StartGame() {
    LaunchGame();
    return WaitForScreen();
}

ESceneType Player::RestartGame() {
    if (m_Engine) Quit();
    return StartGame();
}

// Throws after 120 seconds of waiting rather than going on under a cover, and gives the scene that
// it came to rest in.
ESceneType Player::WaitForScreen() {
    if (!WaitUntil(IsScreenSettled, LongestSwitch)) {
        throw std::runtime_error(Join("the screen stays covered in ", Enum::Name(SceneLauncher::CurrentSceneType())));
    }
    return SceneLauncher::CurrentSceneType();
}

void Player::GoToHub() { GoTo(ESceneType::Hub); }

void Player::GoTo(ESceneType scene) {
    if (!SceneLauncher::Instance()) {
        // The row has to exist before StartGame, so that FinishTutorial can run as a step of this
        // very start. The check after this block is for a game that was running already.
        const LoadingStepRow experienced({.state = ELoadingState::Ready, .start = FinishTutorial});
        StartGame();
    }
    if (SaveManager::Instance()->IsTutorialFirstTime()) FinishTutorial();
    if (scene == ESceneType::Puzzle && GameController::Instance()->currentLevelNumber < 1) ChooseAnyLevel();
    if (IsMapScene(scene)) ChooseSongOf(scene);
    if (SceneLauncher::CurrentSceneType() != scene) GUIController::Instance()->FadeToNextScene(scene);
    WaitForScreen();
}
