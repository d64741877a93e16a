#pragma once

#include <string>

#include "game/music/theory/note.h"
#include "game/types/economy_types.h"
#include "game/types/music_types.h"

// A song pack of the catalogue. Read its row, then call Init once.
class SongData {
public:
    static constexpr int TutorialSongId = 1, NeverListedLevel = 99;

    // ---- The row
    int songId = 0;
    std::string category;  // "Universal", "Pop", "Classical", "Rock" or "Electronic"
    std::string scale;     // "Minor_F_Sharp"
    int tempo = 0;
    std::string songName, artist;
    std::string priceType;
    int priceValue = 0;
    int playerLevel = 0;  // from which it is unlocked
    int mapLevelCount = 0;
    std::string isBackgroundTracks;
    std::string introduction;

    // ---- What the catalogue finds out later
    int puzzleOctaveLift = 0;
    bool isDifficultyEasy = false, isDifficultyMedium = false, isDifficultyHard = false;  // as its puzzles name them
    bool isShowExclamation = false;  // the last level-up unlocked it; not stored

    void Init();

    EWorldType WorldType() const { return m_WorldType; }
    ::ScaleType ScaleType() const { return m_ScaleType; }
    Note ScaleKey() const { return m_ScaleKey; }
    EPriceType PriceType() const { return m_PriceType; }
    bool IsBackgroundTracks() const { return isBackgroundTracks != "False"; }
    int SongLevelCount() const { return mapLevelCount; }
    int PerformanceLevelNumber() const { return mapLevelCount; }  // the level whose puzzles make up its concert

    void AddDifficulty(ESongDifficulty difficulty);
    ESongDifficulty GetDifficulty() const;  // Medium before Hard before Easy
    void ActivateSongPackScale() const;
    int CompareTo(const SongData& otherSong) const;  // -1, 0 or 1: by world, player level, currency and price

private:
    EWorldType m_WorldType = EWorldType::MaxCount;
    ::ScaleType m_ScaleType = ::ScaleType::MaxCount;
    Note m_ScaleKey = Note::Z;
    EPriceType m_PriceType = EPriceType::Coins;
};
