#pragma once

#include "engine/objects/component.h"
#include "game/core/stand_in.h"
#include "game/types/core_types.h"
#include "game/types/tutorial_types.h"

// The guided first play-through.
class FTUE_Tutorial_Manager : public ResidentStandIn<FTUE_Tutorial_Manager> {
public:
    virtual void Init();  // after the save was read
    virtual void AdvanceTutorial();
    virtual void CompleteHubButtonSequencer() {}
    virtual void GoToGameScene(ESceneType /*nextScene*/) {}
    virtual void SendFirstTimeUserEvent_LevelStart() {}
    virtual void SendFirstTimeUserEvent_LevelStep(int /*puzzle*/, int /*lastPuzzle*/) {}
    virtual void SendFirstTimeUserEvent_LevelComplete() {}
    virtual void MapLevelCompleted() {}
};

class PuzzleTutorialManager : public StandIn<PuzzleTutorialManager> {
public:
    EPuzzleTutorialType currentTutorialType = EPuzzleTutorialType::MaxValue;
    std::string puzzleStartConfirmationExtremeRhythm, puzzleEndConfirmationFirstTutorial;

    EPuzzleTutorialType CurrentTutorialType() const { return currentTutorialType; }
    virtual void EnableTutorialVisuals(bool /*enable*/) {}
    virtual void DisableActiveTutorials() {}
    virtual std::vector<EPuzzleTutorialType> GetPuzzleTutorials() const { return {}; }  // for the current puzzle
    virtual void SetPuzzleNpcController(Component* /*creature*/) {}
    virtual void BootUpPuzzleTutorials(Component& /*avatar*/) {}
    virtual void ClearActiveTutorials() {}
    virtual void SetPuzzleSolved() {}
    virtual bool ShowPuzzleEndBubble(Object* /*top*/, Object* /*bottom*/) { return false; }  // false where it has nothing to say
};

class OneByOneTutorialController : public StandIn<OneByOneTutorialController> {
public:
    static bool IsAlive() { return Instance(); }
};

// A hand that points at a button.
class TutorialButtonTap : public Component {
public:
    virtual void OnClick() {}
};

// A hand that shows a swipe.
class TutorialTapSwipe : public Component {
public:
    virtual void SetSwipeAnchoredPositions(Vector2 /*start*/, Vector2 /*end*/) {}
    virtual void Activate() {}
    virtual void ManualDeactivate() {}
};
