#pragma once
// The forced hints: all is dimmed but the creature, and nothing goes on until it is tapped.

#include "game/tutorials/puzzle/puzzle_tutorial_controller.h"

class PuzzleCreature;

class CreatureTapTutorial : public PuzzleTutorialController {
protected:
    void OnLateFrame() override;
    void OnBegin() override;
    Routine Demonstrate() override;
    bool IsTutorialDone() override { return m_IsTapped || !m_Targets.creature; }
    bool IsHeldUp() const override { return IsInvisible(); }

    virtual void Speak(PuzzleCreature& creature);  // its bubble
    virtual void OnTapped(PuzzleCreature& creature) = 0;

private:
    void SetDictationTapped();

    bool m_IsTapped = false, m_WasPaused = false;
};

// The musician, who plays what is to be built.
class DictationTutorialController : public CreatureTapTutorial {
protected:
    void OnTapped(PuzzleCreature& creature) override;
};

// The mole, who rings both bells.
class IntervalTutorialController : public CreatureTapTutorial {
protected:
    float StartDelay() const override { return TutorialDelay(); }
    void OnTapped(PuzzleCreature& creature) override;
};

// The musician again, when the one-by-one mode is first switched on. The builder starts it, and all other hands hide meanwhile.
class OneByOneTutorialController : public SingletonComponent<OneByOneTutorialController, CreatureTapTutorial> {
public:
    static bool IsAlive() { return Instance() && Instance()->IsStarted() && !Instance()->IsFinished(); }

protected:
    bool NewestWins() const override { return true; }
    bool IsInvisible() const override { return false; }
    void Speak(PuzzleCreature& creature) override;
    void OnTapped(PuzzleCreature& creature) override;
};
