#pragma once

#include "game/core/scenes/gui_controller.h"
#include "game/core/stand_in.h"

class SequencerImportSongManager : public ResidentStandIn<SequencerImportSongManager> {
public:
    virtual void AnalyzeAndExport(int /*songPackId*/) {}  // the pack's concert becomes the composer's song
    virtual void OnImportSong(int songPackId) {           // the same, and the composer opens
        AnalyzeAndExport(songPackId);
        GUIController::Instance()->Sequencer();
    }
};
