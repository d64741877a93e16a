/*
 * Runs the start of a map scene and leaves the layout, unlocking and visuals to derived classes.
 * Init turns touches off, lets the map be built and updated, waits for the scene to finish loading
 * and hands over to Run. Run fades in, starts the music, turns touches on and calls OnRunning.
 */
#include "game/world/map/map_layout_controller.h"

#include "game/concert/stage/cache_audience.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/input/touch_input.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/loading_time_utils.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/sound/set_music_track.h"
#include "game/progression/owed_rewards.h"
#include "game/world/hub/hub_world_object.h"
#include "game/world/map/map_camera_swipe.h"
#include "game/world/map/map_character_solo.h"
#include "game/world/sky/sky_manager.h"

COMPONENT(MapLayoutController, Component, worldType, setMusicTrack, cameraSwipeInput, mapCharacterSolo)

namespace {
// A result that never came to its own map must not show on another one.
void ForgetOldResult() {
    GameController& game = *GameController::Instance();
    game.Initialize();
    game.showLevelCompletePopUp = game.showSongCompletePopUp = false;
    game.levelCompleteRewardExp = 0;
    // Rewards still owed are paid here, though their pop-ups will no longer be shown.
    OwedRewards::PayAll();
}
}  // namespace

void MapLayoutController::OnStart() {
    SceneLauncher::OnStartLoading().Add(this, [this](ESceneType) {
        const auto audience = CacheAudience::Instance();
        if (audience && worldType == EWorldType::Rock) audience->DisableObjects(ECachedAssetPipeline::RockAudience);
    });
    Init();
}

void MapLayoutController::OnDestroy() {
    // A map that goes while it holds the interface locked must release it, or the lock would
    // outlast the map.
    if (m_HasLockedInterface && GUIController::Instance()) EnableEventSystem(true);
}

Routine MapLayoutController::Init() {
    EnableControls(false);
    GameController::Instance()->currentWorldType = worldType;
    CreateAssets();

    if (const auto sky = SkyManager::Instance()) sky->SetMapSkyColor(worldType);
    co_await CreateLayout();
    // Has to come before the unlocks, which read the result flags cleared here.
    if (SceneLauncher::PreviousSceneType() != ESceneType::Puzzle) ForgetOldResult();
    UpdateLevelUnlocks();
    UpdateLevelVisuals();
    // Follows both updates, because they still need the result of the puzzle.
    GameController::Instance()->Initialize();
    // Waits at least one frame, even if loading is already over.
    do {
        co_await Frame();
    } while (SceneLauncher::IsSceneLoading());
    Run();
}

void MapLayoutController::Run() {
    // An own song also plays in a world that is still locked, to which the hub shall not turn.
    if (HubWorldObject::IsWorldOpen(worldType)) SaveManager::Instance()->SaveLatestAccessedWorld(worldType);
    // No fade-in when a switch to another scene has already been requested.
    if (!GUIController::Instance()->IsSwitchRequested()) SceneFader::Instance()->SetFadeState(ESceneFadeState::FadeIn);
    if (Tuner::Instance()->outputScenePreloadDuration) LoadingTimeUtils::OutputLoadingTime("MAP PRELOAD");
    setMusicTrack->Play();
    EnableControls(true);
    OnRunning();
}

MapCharacterSolo& MapLayoutController::PlayerCharacter() const { return *mapCharacterSolo; }

void MapLayoutController::EnableControls(bool isEnabled) {
    const auto driver = TouchInput::Instance();
    if (!driver) return;
    // Touches under way are flushed before the driver goes off.
    if (!isEnabled) driver->FlushGameWorldTouches();
    driver->SetOn(isEnabled);
}

void MapLayoutController::EnableEventSystem(bool enable) {
    m_HasLockedInterface = !enable;
    GUIController::Instance()->EnableEventSystem(enable);
}
