/*
 * Shows the message about a newer build and leads to the store. Show stops the game's time and
 * Exit lets it run again, so the two belong together.
 */
#include "game/backend/connection/new_version_pop_up.h"

#include "engine/device/device.h"
#include "engine/interface/text.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/time_utils.h"
#include "game/ui/popups/base_pop_up.h"

COMPONENT(NewVersionPopUp, PopUpController, parentButtonClose, buttonStore, textMessage, OnGoToStore)

namespace {
std::string StoreAddress() {
    const Tuner& tuner = *Tuner::Instance();
    // Without an app id there is no address: the button is hidden and OnGoToStore does nothing.
    return tuner.androidAppId.empty() ? "" : tuner.GetStoreUrl_Android();
}
}  // namespace

void NewVersionPopUp::Show() {
    const Tuner& tuner = *Tuner::Instance();
    textMessage->SetText(tuner.messageForcedUpdate);
    // A forced update can't be closed by the player.
    parentButtonClose->SetActive(!tuner.isForcedUpdate);
    buttonStore->SetActive(!StoreAddress().empty());
    Base().isUseFader = SceneLauncher::IsSplash();  // elsewhere the connecting overlay darkens and blocks
    Open(true);
    TimeScaleUtils::PauseTime();
}

void NewVersionPopUp::Exit() {
    // A call without an open pop-up must not resume a time that something else has paused.
    if (!IsShowing()) return;
    ForceClose();
    EnableWorldInput(true);
    TimeScaleUtils::ResumeTime();
}

void NewVersionPopUp::OnGoToStore() {
    if (StoreAddress().empty()) return;
    SaveManager::Instance()->SetSongDataForceUpdate(true);
    Device::OpenAddress(StoreAddress());
}
