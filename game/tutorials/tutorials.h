/*
 * Gives puzzles a tutorial interface whose default methods do nothing and return empty or false,
 * so callers can go through it without any guidance appearing. Behaviour comes from overriding the
 * virtual methods.
 */
#pragma once

#include "engine/objects/component.h"
#include "game/core/stand_in.h"
#include "game/types/core_types.h"
#include "game/types/tutorial_types.h"

class PuzzleTutorialManager : public StandIn<PuzzleTutorialManager> {
public:
    // CurrentTutorialType returns MaxValue until something assigns another type, so callers must
    // be ready for it.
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
    // Static, so it can be asked before there is an instance; it only turns Instance() into a
    // bool.
    static bool IsAlive() { return Instance(); }
};
