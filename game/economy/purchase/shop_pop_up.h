#pragma once

#include "game/ui/popups/pop_up_controller.h"

// What the shop's pages and pop-ups share: the counters are true when one comes or goes, the hub's widgets rest while any
// shows, and none outlasts its scene.
class ShopPopUp : public PopUpController {
public:
    void ForceClose() override;  // a purchase that waited for coins is forgotten

protected:
    void OnStart() override;
    void Open();
    void OnClosed() override;
};
