#pragma once

#include "game/ui/popups/pop_up_controller.h"

class SongBadgeController;

// The card after a song's last level: its name and its badge. The map's return queue opens it, and holds the world's input.
class MapSongCompletePopUp : public SingletonComponent<MapSongCompletePopUp, PopUpController> {
public:
    std::string textTutorialMapComplete;
    Ref<Text> textSongName;
    Ref<SongBadgeController> songBadgeScript;

    void ShowPopUp();
    void InitMedals(int songPackId);
    void OnExit() override;

protected:
    void OnClosed() override { SetUseFader(true); }
    void EnableWorldInput(bool) override {}

private:
    std::string SongName() const;
};
