#pragma once

#include "game/core/stand_in.h"

class SequencerImportSongManager : public ResidentStandIn<SequencerImportSongManager> {
public:
    virtual void AnalyzeAndExport(int /*songPackId*/) {}  // the pack's concert becomes the composer's song
};
