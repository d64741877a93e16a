#pragma once

#include "engine/objects/component.h"
#include "game/types/core_types.h"
#include "game/types/tutorial_types.h"

enum class EShopScreen;

// Guides a new player from the welcome to the first song. The step itself is the save's; each hook moves it on only from
// the one step that waits for it, so all of them rest once it is Finished.
class FTUE_Tutorial_Manager : public SingletonComponent<FTUE_Tutorial_Manager> {
public:
    void Init();  // after the save was read
    void AdvanceTutorial();

    // ---- Hooks
    void MapLevelCompleted();
    void GoToGameScene(ESceneType nextScene);
    void GoToHub();
    void GoToLibrary();
    void GoToLibraryScreen(EShopScreen nextScreen);
    void GoToSongs();
    void SelectHubIsland();
    bool SelectFirstSong();  // true where that ended the guide
    void CompleteHubButtonLibrary();
    void CompleteHubButtonSequencer();
    void LibraryUnlocked();
    bool PurchaseSong();

    // ---- Reports of the first song. Puzzles count from 0.
    void SendFirstTimeUserEvent_LevelStart();
    void SendFirstTimeUserEvent_LevelStep(int puzzleNumber);
    void SendFirstTimeUserEvent_LevelComplete();

private:
    bool AdvanceFrom(EFirstTimeUserExperience step);
};
