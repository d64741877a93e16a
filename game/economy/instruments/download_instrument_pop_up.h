#pragma once

#include "game/ui/popups/pop_up_controller.h"

class ProgressBar;

// A bar for instruments that aren't on the device. All of them ship with the game, so no screen opens it, and there is
// nothing to wait for: the bar fills, and it closes.
class DownloadInstrumentPopUp : public SingletonComponent<DownloadInstrumentPopUp, PopUpController> {
public:
    Ref<ProgressBar> progressBar;

    // False, and nothing shows, offline or where nothing is missing.
    bool ShowPopUp(int songId);
    bool ShowPopUp(const std::vector<std::string>& instrumentIDs);

private:
    bool ShowIfOnline();
    Routine Fill();
};
