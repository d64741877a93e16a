#pragma once

#include <string>
#include <vector>

#include "game/core/stand_in.h"
#include "game/music/music_types.h"

// The composer's song.
class SequencerManager : public ResidentStandIn<SequencerManager> {
public:
    int gridNoteLengthSteps = 4;
    float tempo = 120;

    float GetGridSlotDuration() const { return 60 / tempo / static_cast<float>(gridNoteLengthSteps); }  // seconds
    virtual void CreateDefaultData() {}
    virtual void ResetSongLoadTypes() {}
    virtual void LoadCustomSongPack(int /*songPackId*/) {}
    virtual void LoadMyOrSharedSongWithId(const std::string& /*songId*/) {}
    virtual void LoadPracticeModeSong() {}
    std::vector<std::string> GetTrackInstrumentNames() const { return {}; }
    std::vector<class SequencerTrackData*> Tracks() const { return {}; }

    bool IsImportedSong() const { return false; }
    bool IsCustomSongPack() const { return false; }
    EWorldType ImportedSongWorldType() const { return EWorldType::Natural; }
    virtual void ActivateSongScaleKey() {}                          // makes its scale and key the current ones
    virtual std::string GetTemplateSongName() const { return ""; }  // one that no song of the player bears
    virtual bool IsExistsMySong(const std::string& /*songName*/) const { return false; }
};
