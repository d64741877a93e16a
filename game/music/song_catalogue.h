#pragma once

#include "game/core/stand_in.h"
#include "game/types/music_types.h"

// The song packs aren't loaded yet: every id is a built-in pack of one world, without levels.
class SongDataManager : public ResidentStandIn<SongDataManager> {
public:
    int songPackCountMax = 10'000;
    EWorldType genre = EWorldType::Natural;
    int levelCount = 0;
    bool isNewCustomSongPack = false, isNewUnlockedSongsAvailable = false;

    // The id under which a pack's progress is saved; the first for the difficulty and mode that are being played.
    int GetSongPackIdByDifficulty(int songPackId) const;
    int GetSongPackIdByDifficulty(int songPackId, ESongDifficulty difficulty, ESongMode mode) const;
    bool IsCurrentlyMySongPack() const;
    bool IsCurrentlyPracticeMode() const;

    virtual EWorldType GetSongPackGenre(int /*songId*/) const { return genre; }
    virtual int GetSongPackLevelCount(int /*songId*/) const { return levelCount; }
    virtual bool IsNewCustomSongPack(int /*songId*/) const { return isNewCustomSongPack; }  // from the backend
    bool IsNewUnlockedSongsAvailable() const { return isNewUnlockedSongsAvailable; }
    virtual void ActivateSongPackScale(int /*songId*/) {}
    virtual void ValidateData() {}
};

class SequencerImportSongManager : public ResidentStandIn<SequencerImportSongManager> {
public:
    virtual void AnalyzeAndExport(int /*songPackId*/) {}  // the pack's concert becomes the composer's song
};
