#pragma once

#include "game/backend/connection/server_connector_pop_up.h"
#include "game/core/util/presence.h"
#include "game/ui/popups/pop_up_controller.h"

enum class EGroupResult;

// What the pop-ups over the study groups' screen share.
class GroupPopUp : public PopUpController {
public:
    static void ForceCloseAll();  // every one that shows
    // Says in plain words why a job of the groups' manager has not worked; `failed` is for a line that didn't answer.
    static void ShowFailure(EGroupResult result, const std::string& failed = "");

    using Waiting = Shown<ServerConnectorPopUp>;  // around every job of that manager

protected:
    // Tells why a job hasn't worked. The pop-up stays for another try, unless its group is gone.
    void OnFailure(EGroupResult result);
};
