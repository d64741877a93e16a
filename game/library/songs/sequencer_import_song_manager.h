#pragma once

#include "engine/objects/component.h"

// Makes a song of a pack of the catalogue: a track for each tune of its concert.
class SequencerImportSongManager : public SingletonComponent<SequencerImportSongManager> {
public:
    void AnalyzeAndExport(int songPackId);  // it becomes the loaded song, and its scale the current one
    void OnImportSong(int songPackId) { OnImportSongLogic(songPackId); }  // the same behind the cover, and the composer opens

private:
    Routine OnImportSongLogic(int songPackId);
};
