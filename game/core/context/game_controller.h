#pragma once

#include <string>

#include "game/core/context/way_back.h"
#include "game/types/core_types.h"
#include "game/types/level_type.h"
#include "game/types/music_types.h"

// What one screen leaves for the next. It outlives every scene, is never saved, and is as new at each start.
class GameController {
public:
    static GameController* Instance();  // never none

    // ---- The song and level that are played
    EWorldType currentWorldType = EWorldType::MaxCount;
    ELevelType currentLevelType = ELevelType::Empty;
    int currentSongPackID = 0;         // -1 for an own song or a practice run
    bool isNewCustomSongPack = false;  // from the backend; it has currentMySongLevelCount levels
    std::string currentMySondID;       // empty unless an own song is played
    std::string currentMySongName;
    bool isCurrentMySongShared = false;  // that song is another player's published one
    int currentMySongLevelCount = 0;
    int currentMapConcertUnlockLevel = 0;
    ESongDifficulty mapSongDifficulty = ESongDifficulty::Tutorial;
    ESongMode mapSongMode = ESongMode::Default;
    int currentLevelNumber = -1;   // from 1
    int currentPuzzleNumber = -1;  // from 0
    bool isMapLevelSelected = false, isLastMapLevelSelected = false;
    int lastMapLevelNumber = 0;
    int currentPuzzleTempo = 90;
    std::string currentPuzzleInstrument;
    int currentPuzzleOctaveLift = 0;      // instruments add it to the notes that they play
    bool isPuzzleNoteTapEnabled = false;  // a note block was tapped: a note that starts again cuts the sounding one
    int currentMistakes = 0;
    float currentLevelTime = 0, bestLevelTime = 0;  // seconds
    bool isPlayPuzzlesPublishedSong = false;

    // ---- What the map shows after a level, and then clears
    bool showLostHeartsPopUp = false, showLevelCompletePopUp = false, showSongCompletePopUp = false;
    bool showNextLevelUnlock = false;
    int levelCompleteStars = 0, levelCompleteRewardCoins = 0, levelCompleteRewardExp = 0;
    int mapLevelStarsPreviously = 0;

    WayBack wayBack;

    // ---- Open screens and modes
    bool isHubLibraryOpen = false, isSequencerLibraryOpen = false;
    EPerformanceMode performanceMode = EPerformanceMode::Concert;
    ECheatType currentCheatType = ECheatType::PlayerReset;

    void Initialize();  // no level is under way
    void SetCurrentLevelParameters(int levelNumber);
    void SetCurrentLevelParameters(int songPackId, int levelNumber);
    void StartLoadingLevel();  // after its parameters are set
    void StartLoadingPracticeModeLevel() { StartLoadingLevel(); }
    int GetStarRanking() const;      // 1 to 3, by currentMistakes
    bool IsStudyTaskActive() const;  // the composer's song belongs to a task of a study group
    bool IsStudentPlayPracticeTask() const { return wayBack.to == EWayBack::StudentPractice; }

    // ---- Ways around the first-time flow; these are saved
    void SkipWelcomeScreen();
    void SkipTutorialPuzzles();  // with the free instruments; only at the flow's first step
    void SkipFirstTimeFlow();

    static void ClearCachedObjects();  // frees the pools of a scene or a puzzle
};
