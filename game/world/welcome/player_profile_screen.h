#pragma once

#include "game/ui/popups/pop_up_controller.h"

class PlayerProfileModule;

// Lets a player change name and age. In the hub it takes the profile's place, and gives it back.
class PlayerProfileScreen : public SingletonComponent<PlayerProfileScreen, PopUpController> {
public:
    Ref<PlayerProfileModule> playerProfileModule;

    void GiveOldPlayerName(std::optional<std::string> name);  // before Show
    void Show();
    void RefreshContent();
    void Exit();

    void OnExit() override { OnButtonExit(); }
    void OnButtonExit();
    void OnSaveProfile();
    void OnButtonAlreadyMember();

protected:
    void OnClosed() override;

private:
    Routine SaveProfileAction();
};
