#pragma once

#include "engine/objects/component.h"
#include "game/types/level_type.h"
#include "game/types/tutorial_types.h"

class Dimmer;
class PuzzleCreature;
class PuzzleTutorialController;

// What a creature says at the start or the end of a puzzle: of the first of a kind, or else of one puzzle of one song.
struct PuzzleInfoBubble {
    std::vector<ELevelType> puzzleType;
    std::string message;
    bool isLeftAligned = false, isPillarPuzzle = false;
    int songId = 0, level = 0, puzzle = 0;
};

// Says which hints the first puzzle of a kind gets, runs them one after another, and dims the screen for the forced ones.
class PuzzleTutorialManager : public SingletonComponent<PuzzleTutorialManager> {
public:
    using Group = std::vector<EPuzzleTutorialType>;

    Group tutorialGroupScale, tutorialGroupMelody, tutorialGroupRhythm, tutorialGroupInterval, tutorialGroupChord;
    Group tutorialGroupCompose, tutorialGroupNotePillar;
    std::vector<PuzzleInfoBubble> firstPuzzleTutorialBubbleStart, firstPuzzleTutorialBubbleEnd;
    std::string puzzleStartConfirmationExtremeRhythm, puzzleEndConfirmationFirstTutorial;
    Ref<Dimmer> dimmer;                          // with a DisabledSprite; it keeps fingers off the controls below it
    Ref<Object> buttonTutorialClick;             // fills its hole
    bool isPuzzleTutorialNoteDragValid = false;  // the last drag hint found its task still undone
    Event<> onTutorialClick;

    // ---- The run of hints
    Group GetPuzzleTutorials() const;                       // for the current puzzle
    void SetPuzzleNpcController(PuzzleCreature* creature);  // lends it the dimmer; it may be none
    void BootUpPuzzleTutorials();                           // the first begins once the bird is ready
    void SetPuzzleSolved();
    void DisableActiveTutorials();
    void EnableTutorialVisuals(bool enable);
    void StopTutorial(EPuzzleTutorialType type);
    bool IsActiveTutorials() const { return m_Run.IsRunning(); }
    EPuzzleTutorialType CurrentTutorialType() const;  // MaxValue where none runs

    // ---- A forced tap
    void ShowForcedDictationTap(PuzzleCreature& creature);
    void HideForcedTutorial();
    void OnClick() { onTutorialClick.Raise(); }
    bool IsForcing() const { return m_IsForcing; }

    // ---- Bubbles; false where it has nothing to say
    bool ShowPuzzleStartBubble(const PuzzleCreature& creature);
    bool ShowPuzzleEndBubble(Object* top, Object* bottom) { return ShowBubble(firstPuzzleTutorialBubbleEnd, top, bottom); }

protected:
    void OnLateFrame() override;

private:
    Routine RunPuzzleTutorials();
    bool IsSkipped(EPuzzleTutorialType type, EPuzzleTutorialType previous) const;
    static bool ShowBubble(const std::vector<PuzzleInfoBubble>& bubbles, Object* top, Object* bottom);

    std::vector<Ref<PuzzleTutorialController>> m_ActivePuzzleTutorials;
    Ref<PuzzleTutorialController> m_Current;
    Ref<PuzzleCreature> m_Creature;
    RoutineHandle m_Run;
    bool m_IsForcing = false;
};
