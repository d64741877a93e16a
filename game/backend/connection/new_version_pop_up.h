#pragma once

#include "game/ui/popups/pop_up_controller.h"

// The backend knows a newer build of the game. The game's time stands still while it shows.
class NewVersionPopUp : public SingletonComponent<NewVersionPopUp, PopUpController> {
public:
    Ref<Object> parentButtonClose, buttonStore;
    Ref<Text> textMessage;

    void Show();
    void Exit();
    void OnExit() override { Exit(); }
    void OnGoToStore();
};
