/*
 * Recognizes two gestures in the touches on the map and passes the matching cheat to the
 * GUIController; CheatActivationScene later carries out the one the GameController holds. A touch
 * down records where and when the press began, and the touch up decides: first whether it was the
 * long press, then whether it completes a run of taps. The component subscribes to the WorldInput
 * once and then needs no more frames.
 */
#include "game/ui/debug/map_cheats.h"

#include "engine/drawing/camera.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/input/world_input.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_helpers.h"

COMPONENT(Debug_GameStateCommands, Component, levelUnlockTapsCount, tapSeconds, tapDistance, holdSeconds, holdDistance)
COMPONENT(CheatActivationScene, Component)

namespace {
constexpr float WaitBeforeCheat = 0.25f, WaitAfterCheat = 0.1f;

Vector2 CameraPosition() { return Camera::Main()->Owner().Position().XY(); }
}  // namespace

void Debug_GameStateCommands::OnCreate() {
    // An inactive object gets no frames, so OnFrame never subscribes to the touches.
    if (!Tuner::Instance()->enableCheats) Owner().SetActive(false);
}

void Debug_GameStateCommands::OnFrame() {
    const auto input = Object::FindFirst<WorldInput>();
    // The input may not exist yet; the component stays on and looks again in the next frame.
    if (!input) return;
    input->onTouchDown.Add(this, &Debug_GameStateCommands::OnTouchDown);
    input->onTouchUp.Add(this, &Debug_GameStateCommands::OnTouchUp);
    SetOn(false);
}

void Debug_GameStateCommands::OnTouchDown(Object* touch) {
    m_HoldPosition = touch->Position().XY();
    m_PreviousMapCameraPos = CameraPosition();
    m_PressTime = Time::Real();
}

void Debug_GameStateCommands::OnTouchUp(Object* touch) {
    const Vector2 place = touch->Position().XY();
    // The long press is tested first, so a release that resets the player isn't also counted as a
    // tap.
    if (Tuner::Instance()->enableCheatReset && IsResetGesture(place)) {
        GUIController::Instance()->CheatActivation(ECheatType::PlayerReset);
    } else if (Tuner::Instance()->enableCheatUnlockAll && CountTap(place)) {
        GUIController::Instance()->CheatActivation(ECheatType::MapUnlock);
    }
}

// A dragged map stays under the finger, so the camera must have rested too.
bool Debug_GameStateCommands::IsResetGesture(Vector2 place) const {
    return Time::Real() - m_PressTime >= holdSeconds && (place - m_HoldPosition).Length() <= holdDistance &&
           (CameraPosition() - m_PreviousMapCameraPos).Length() <= holdDistance;
}

bool Debug_GameStateCommands::CountTap(Vector2 place) {
    // Measured from the previous release, not from the first of the run, so a run may drift slowly
    // across the map. A tap too late or too far away isn't lost: it starts a new run at 1.
    const bool isInRun = (place - m_PreviousPosition).Length() <= tapDistance && Time::Real() - m_PreviousTapTime <= tapSeconds;
    m_TapsCount = isInRun ? m_TapsCount + 1 : 1;
    m_PreviousPosition = place;
    m_PreviousTapTime = Time::Real();
    // With the default of 7, the first six taps return false and the seventh returns true. The
    // count then goes back to 0, so an eighth tap begins another run.
    if (m_TapsCount < levelUnlockTapsCount) return false;
    m_TapsCount = 0;
    return true;
}

Routine CheatActivationScene::Activate() {
    co_await Seconds(WaitBeforeCheat);
    SaveManager& save = *SaveManager::Instance();
    // Whatever isn't MapUnlock resets the progress, so a new cheat type needs a branch of its own
    // here.
    if (GameController::Instance()->currentCheatType == ECheatType::MapUnlock) {
        save.UnlockCurrentSongPack();
    } else {
        save.ResetPlayerProgress();
    }
    co_await Seconds(WaitAfterCheat);
    Get<SceneExit>()->ReturnToMap();
}
