/*
 * Small components that tie a scene's objects to the switch: one wakes objects as the scene is
 * left, one uncovers it on arrival, and one passes button clicks on to the GUIController.
 */
#include "game/core/scenes/scene_helpers.h"

#include "game/core/context/game_controller.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"

COMPONENT(SceneAddressableManager, Component, sceneEndAddressableObjects)
COMPONENT(FadeInOnArrival, Component)
COMPONENT(SceneExit, Component, Hub, BackToPrevious, ReturnToMap, GoTo)

void SceneAddressableManager::OnSceneFadeOut() {
    for (const Ref<Object>& object : sceneEndAddressableObjects) {
        if (object) object->SetActive(true);
    }
}

void FadeInOnArrival::OnFrame() {
    if (SceneLauncher::IsSceneLoading()) return;
    if (const auto fader = SceneFader::Instance()) fader->SetFadeState(ESceneFadeState::FadeIn);
    // One fade-in per arrival: left on, it would start a FadeIn in every frame and open any later
    // cover at once.
    SetOn(false);
}

void SceneExit::Hub() { GUIController::Instance()->Hub(); }

void SceneExit::BackToPrevious() { GUIController::Instance()->BackToPrevious(); }

void SceneExit::ReturnToMap() {
    if (GameController::Instance()->currentWorldType == EWorldType::MaxCount) return Hub();
    GUIController::Instance()->ReturnToMap();
}

void SceneExit::GoTo(ESceneType scene) { GUIController::Instance()->FadeToNextScene(scene); }
