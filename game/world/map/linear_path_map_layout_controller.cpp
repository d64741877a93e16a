/*
 * Builds the path of one song's levels and keeps what is open on it in step with the save and the
 * last puzzle's result. The base class drives it in a fixed order: CreateAssets, CreateLayout,
 * UpdateLevelUnlocks, UpdateLevelVisuals and at last OnRunning. Results arrive through the fields
 * of GameController, progress through MapSave. Level numbers count from 1, while m_LevelButtons
 * and GetLevelPosition count from 0, so using a level's number as an index gives the level after
 * it.
 */
#include "game/world/map/linear_path_map_layout_controller.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/assets/cache_clouds.h"
#include "game/core/context/area_tuners.h"
#include "game/core/context/debug_messages.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/owed_rewards.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "game/ui/exclamation_manager.h"
#include "game/world/map/level_button.h"
#include "game/world/map/map_camera_swipe.h"
#include "game/world/map/map_character_solo.h"
#include "game/world/map/map_return_manager.h"
#include "game/world/map/map_save.h"
#include "game/world/map/map_sign_post.h"
#include "game/world/scenery/decorations.h"
#include "game/world/scenery/landscape.h"

COMPONENT(LinearPathMapLayoutController, MapLayoutController, levelButton, signpostConcert, signpostComposer,
          transformNPCAntagonist, scenery, parentLevelContainer, pathHeights, leftBoundaryMarginX, isCameraZoomedIn, isSkyClouds,
          tutorialTapBackToHub, tutorialExclamationBackToHub)

namespace {
constexpr float SIGNPOST_FOCUS_OFFSET = -2.2f, CAMERA_ZOOMED_IN_SIGNPOST_FOCUS_OFFSET = 0.5f;
constexpr float CAMERA_ZOOMED_IN_LEVEL_FOCUS_OFFSET = 1.635f;
constexpr float AntagonistBeyondBounds = 1.4f;
constexpr float ClearBeforeLevel = 1.6f;  // to each side no plant may cover its number and stars

GameController& Game() { return *GameController::Instance(); }
void Trace(const auto&... pieces) { Debug_Messages::ShowMessage(EDebugMessageType::WorldLayoutLevelUnlock, pieces...); }

// Progress can arrive where no map exists, and while the return queue is at work the map is left
// alone.
void ShowProgress() {
    const auto map = LinearPathMapLayoutController::Instance();
    if (map && !MapReturnManager::IsAtWork()) map->ShowWhatHasCome();
}

const ReconnectionRow reconnection({.turn = EReconnection::SongProgress, .load = ShowProgress});

void TracePlayedLevel() {
    Trace("Level Selected: ", Game().isMapLevelSelected ? "true" : "false");
    Trace("Show Next Level Unlock: true");
    Trace("Song Pack: ", Game().currentSongPackID);
    Trace("Selected Level Number: ", Game().currentLevelNumber);
}
}  // namespace

// ---- Building

void LinearPathMapLayoutController::CreateAssets() {
    if (tutorialTapBackToHub) tutorialTapBackToHub->SetActive(false);
    if (isSkyClouds) CacheClouds::Instance()->CreateMapBackgroundClouds();
}

Routine LinearPathMapLayoutController::CreateLayout() {
    const int count = MapSave::LevelCount();
    Game().lastMapLevelNumber = count;
    Game().currentMapConcertUnlockLevel = SongDataManager::GetConcertUnlockMapLevel(count);
    Game().currentPuzzleOctaveLift = SongDataManager::Instance()->GetPuzzleOctaveLift(Game().currentSongPackID);
    // RefreshLevelStates opens a level by the stars of the one before, which the first level
    // lacks, so it is opened here, before its button is made.
    if (count > 0 && MapSave::State(1) == LevelState::locked) MapSave::SetState(1, LevelState::unlocked);
    for (int level = 1; level <= count; ++level) {
        CreateLevelObject(level, level == count);
        co_await ServiceStep();
    }
    PlaceSignposts();

    // Needs the composer's signpost in place. With the signpost at x 30 and half a view of 5, the
    // picture ends at 35 and the antagonist stands at 36.4, just out of sight.
    const float right = signpostComposer->Owner().Position().x + cameraSwipeInput->CameraHalfWidth();
    cameraSwipeInput->SetScreenBounds(GetLevelPosition(0).x - leftBoundaryMarginX, right, 0, 0);
    transformNPCAntagonist->SetPositionXY({right + AntagonistBeyondBounds, transformNPCAntagonist->Position().y});
    co_await scenery->Strew(right);
    // Clearing has to follow Strew, which lays out what is hidden here around the signposts and
    // levels.
    for (MapSignPost* signpost : {signpostConcert, signpostComposer}) signpost->HideDecorations();
    for (int index = 0; index < count; ++index) {
        MapDecorationFilter::HideDecorationX(GetLevelPosition(index).x, ClearBeforeLevel, GetLevelPosition(index).y);
    }
}

// To be called for 1, 2, 3 and so on without gaps, since the button is appended and later found at
// level - 1.
void LinearPathMapLayoutController::CreateLevelObject(int level, bool isLast) {
    Object& object = Instantiate(*levelButton, {.parent = &Owner(), .position = GetLevelPosition(level - 1)});
    object.SetName(Join(levelButton->Name(), "_", level));
    object.SetActive(true);
    m_LevelButtons.emplace_back(object.Get<LevelButton>())->Init(*this, level, isLast);
}

Vector3 LinearPathMapLayoutController::GetLevelPosition(int levelIndex) const {
    // The heights repeat: with three of them, index 4 takes height 4 % 3 = 1. An index past the
    // last level is allowed, and the signposts stand on such places.
    const float height = pathHeights.empty() ? 0 : pathHeights.at(levelIndex % pathHeights.size());
    return parentLevelContainer->Position() +
           Vector3(TunerMap::Instance()->levelMarkerDistance * static_cast<float>(levelIndex), height);
}

void LinearPathMapLayoutController::PlaceSignposts() {
    // At least 1, so that before - 1 is a valid index. With a concert after level 3, the signpost
    // stands midway between index 2 and index 3, which are levels 3 and 4.
    const int before = std::max(Game().currentMapConcertUnlockLevel, 1);
    const bool isSingleLevel = LevelCount() == 1;  // has its band around it, so the concert takes the place of a second one
    const Vector3 betweenLevels = (GetLevelPosition(before - 1) + GetLevelPosition(before)) / 2;
    signpostConcert->Owner().SetPosition(isSingleLevel ? GetLevelPosition(1) : betweenLevels);
    signpostComposer->Owner().SetPosition(GetLevelPosition(isSingleLevel ? 2 : LevelCount()));
    for (MapSignPost* signpost : {signpostConcert, signpostComposer}) signpost->Init(*this);
}

// ---- What is open

void LinearPathMapLayoutController::UpdateLevelUnlocks() {
    if (LevelCount() == 0) return;
    if (Game().showNextLevelUnlock) UnlockAfterLevel();
    if (Game().showSongCompletePopUp && Game().currentLevelNumber >= LevelCount()) signpostComposer->Unlock();
    OpenSignposts();
}

void LinearPathMapLayoutController::UnlockAfterLevel() {
    TracePlayedLevel();
    const int played = Game().currentLevelNumber;
    if (played < LevelCount()) {
        Trace("Unlocking Next Level");
        // The played number serves as the index of the next level: after level 3, at(3) is the
        // button of level 4.
        m_LevelButtons.at(played)->UnlockLevel();
    } else if (Game().mapLevelStarsPreviously == 0) {
        // Reached only from the last level, and only if it had no stars before, so playing it
        // again pays nothing.
        m_PaidSongDiamonds = OwedRewards::PaySongDiamonds();
        Game().showSongCompletePopUp = m_IsSongJustCompleted = true;
    }
}

void LinearPathMapLayoutController::OpenSignposts() {
    if (!signpostComposer->IsShowUnlockVisuals() && IsLastLevelDone()) signpostComposer->SetUnlocked(true);
    // Finds the highest level with stars, or 0 if there are none. If that is 4 and the concert
    // level is 4 too, the signpost still stays shut while the button of level 5 waits to open.
    int highest = LevelCount();
    while (highest > 0 && MapSave::Stars(highest) == 0) --highest;
    const int concertLevel = Game().currentMapConcertUnlockLevel;
    // The level that opens after it opens the concert too, before the player's eyes.
    const bool opensLater = concertLevel < LevelCount() && m_LevelButtons.at(concertLevel)->IsWaitingToOpen();
    if (signpostComposer->IsUnlocked() || (highest >= concertLevel && !opensLater)) signpostConcert->SetUnlocked(true);
}

// Stars on the last level are enough, except in the tutorial pack, which never counts as done.
// Without stars, the saved state of that level's last puzzle decides, but not for a My Song pack.
// An empty puzzle list gives false before an index of -1 could be used.
bool LinearPathMapLayoutController::IsLastLevelDone() const {
    if (SongDataManager::IsCurrentlyTutorialSongPack()) return false;
    if (MapSave::Stars(LevelCount()) > 0) return true;
    if (SongDataManager::IsCurrentlyMySongPack()) return false;
    const int pack = Game().currentSongPackID;
    const auto puzzles = Game().isNewCustomSongPack ? MySongAnalyzeManager::Instance()->GetSongLevelPuzzles(LevelCount())
                                                    : SongDataManager::Instance()->GetSongLevelPuzzles(pack, LevelCount());
    return !puzzles.empty() && IsSolved(SaveManager::Instance()->GetPuzzleState(pack, LevelCount(), std::ssize(puzzles) - 1));
}

void LinearPathMapLayoutController::UpdateLevelVisuals() {
    // After a puzzle, UpdateLevelUnlocks has already dealt with the next level. From elsewhere the
    // states are mended first, because the buttons are drawn from them.
    if (SceneLauncher::PreviousSceneType() != ESceneType::Puzzle) RefreshLevelStates();
    for (const Ref<LevelButton>& button : m_LevelButtons) button->UpdateVisuals();
    // The first button that reports itself as next ends the search, so those behind it are not
    // asked.
    for (const Ref<LevelButton>& button : m_LevelButtons) {
        if (button->SetLatestLevelEffects()) break;
    }
}

void LinearPathMapLayoutController::ShowWhatHasCome() {
    UpdateLevelVisuals();
    OpenSignposts();
}

// A game that ended between a level and its map has left the next level locked.
void LinearPathMapLayoutController::RefreshLevelStates() {
    for (int level = 2; level <= LevelCount(); ++level) {
        if (!MapSave::IsShut(level) || MapSave::Stars(level - 1) == 0) continue;
        MapSave::SetState(level, LevelState::unlocked);
        // The latest level moves on only if it stood right before the opened one: with stars on 4
        // and level 5 shut, a latest level of 4 becomes 5, but 2 stays 2.
        if (MapSave::LatestLevel() == level - 1) MapSave::SetLatestLevel(level);
    }
}

bool LinearPathMapLayoutController::LevelUnlockCheckConcertSignpost(int levelToUnlock) {
    // The concert opens together with the level after its own: for concert level 4, this is true
    // for level 5 alone.
    if (levelToUnlock != Game().currentMapConcertUnlockLevel + 1) return false;
    signpostConcert->Unlock();
    return true;
}

// ---- Where the player stands

void LinearPathMapLayoutController::OnRunning() {
    AnalyticsManager::Instance()->ActivateSongGameplayTime();
    FocusOnCurrentLevel();
    Game().currentLevelNumber = GetLatestPlayedLevel();
    // The return queue starts last, when the bird, the camera and the current level number are
    // already set.
    MapReturnManager::Instance()->Activate();
}

int LinearPathMapLayoutController::GetLatestPlayedLevel() const {
    // Keeps the saved number within the path: a saved 7 on five levels gives 5, and 4 if the
    // button of level 5 is still waiting to open.
    int latest = std::max(std::min(MapSave::LatestLevel(), LevelCount()), 1);
    if (latest > 1 && m_LevelButtons.at(latest - 1)->IsWaitingToOpen()) --latest;  // the bird is still to walk there
    for (int level = latest; level >= 1; --level) {
        // Steps back over levels that are neither unlocked nor solved. If none qualifies, the
        // number found above is returned after all.
        if (MapSave::State(level) == LevelState::unlocked || IsSolved(MapSave::State(level))) return level;
    }
    return latest;
}

void LinearPathMapLayoutController::UpdateSelectedLevelEffect() {
    const int latest = GetLatestPlayedLevel();
    for (const Ref<LevelButton>& button : m_LevelButtons) button->ShowSelectedLevelEffect(button->LevelNumber() == latest);
}

void LinearPathMapLayoutController::FocusOnCurrentLevel() {
    if (LevelCount() == 0) return;
    const int latest = GetLatestPlayedLevel();
    UpdateSelectedLevelEffect();
    mapCharacterSolo->Owner().SetPosition(m_LevelButtons.at(latest - 1)->playerPosition->Position());
    mapCharacterSolo->ShowPlaySign(true);
    const float signpostOffset = isCameraZoomedIn ? CAMERA_ZOOMED_IN_SIGNPOST_FOCUS_OFFSET : SIGNPOST_FOCUS_OFFSET;
    // Used as an index, the latest level aims the camera at the place after it: level 3 gives the
    // position of level 4. After the last level there is no further button, so the aim is shifted
    // by the signpost offset instead.
    Focus(GetLevelPosition(latest).x + (latest == LevelCount() ? signpostOffset : 0));
}

void LinearPathMapLayoutController::Focus(float x) {
    // Zoomed in, the aim lies 1.635 further left. On the last level both offsets add up to 0.5 -
    // 1.635 = -1.135 from the place after it.
    cameraSwipeInput->FocusOnLevelButton(isCameraZoomedIn ? x - CAMERA_ZOOMED_IN_LEVEL_FOCUS_OFFSET : x);
}

void LinearPathMapLayoutController::ActivateTutorial_FTUE() {
    if (SaveManager::Instance()->TutorialState_FTUE() != EFirstTimeUserExperience::BackToHub) return;
    if (tutorialTapBackToHub) tutorialTapBackToHub->SetActive(true);
    if (!tutorialExclamationBackToHub->IsShowing()) tutorialExclamationBackToHub->Refresh();
}
