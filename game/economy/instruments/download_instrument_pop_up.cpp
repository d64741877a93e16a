/*
 * Shows a bar that fills by itself and then leaves through OnExit, if instruments are missing and
 * the device is online. Both overloads look for what is missing first, so the connection is asked
 * about only when there is something to show.
 */
#include "game/economy/instruments/download_instrument_pop_up.h"

#include "game/backend/server_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/ui/widgets/progress_bar.h"

COMPONENT(DownloadInstrumentPopUp, PopUpController, progressBar)

bool DownloadInstrumentPopUp::ShowPopUp(int songId) {
    return !SongDataManager::Instance()->IsSongInstrumentsDownloaded(songId) && ShowIfOnline();
}

bool DownloadInstrumentPopUp::ShowPopUp(const std::vector<std::string>& instrumentIDs) {
    const auto isThere = [](const std::string& id) { return InstrumentManager::Instance()->IsAvailable(id); };
    // An empty list counts as complete, so it opens nothing.
    return !std::ranges::all_of(instrumentIDs, isThere) && ShowIfOnline();
}

bool DownloadInstrumentPopUp::ShowIfOnline() {
    if (!ServerManager::Instance()->IsOnlineConnection()) return false;
    Open();
    // Back to zero before Fill, or a second opening would start with a full bar.
    progressBar->Deactivate();
    progressBar->SetProgressValue(0);
    Fill();
    return true;
}

Routine DownloadInstrumentPopUp::Fill() {
    while (IsFading()) co_await Frame();
    progressBar->FillUpToProgressValue(1);
    while (progressBar->IsFillingUp()) co_await Frame();
    OnExit();
}
