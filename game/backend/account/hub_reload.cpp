/*
 * Rebuilds the hub by loading an empty scene and then the hub again, behind the scene fader. Input
 * goes off before the fader is awaited, so nothing can be pressed while it is still closing.
 */
#include "game/backend/account/hub_reload.h"

#include "game/backend/account/player_account_screen.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"

namespace {
Routine Reload(SceneLauncher& launcher) {
    GUIController::Instance()->EnableInputController(false);
    co_await SceneFader::Instance()->Cover();
    if (IsAnyShowing<PlayerAccountScreen>()) PlayerAccountScreen::Instance()->ForceClose();
    launcher.LoadSceneAsync(ESceneType::EmptyScene);
    launcher.LoadSceneAsync(ESceneType::Hub);  // held back until the first has arrived
}
}  // namespace

void ReloadHub() {
    SceneLauncher& launcher = *SceneLauncher::Instance();
    Reload(launcher);
}
