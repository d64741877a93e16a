#pragma once

#include "game/puzzle/types/bird/birdie_base_controller.h"

class IntervalAnimalController;
class NoteIntervalObject;
class SnapController;

// The bird of the interval puzzle: it jumps onto the one slot, and the answer sounds in turns with the mole's.
class BirdieIntervalController : public BirdieBaseController {
public:
    void Init(PuzzleBaseController& levelController) override;
    void Activate() override;
    void PuzzleVictoryFlyAway() override;

private:
    void CreateResultBlock();
    Routine StartJumping(Ref<Object> answerObject);
    Routine OnCorrectInterval(Ref<Object> answerObject);
    Routine OnWrongInterval(Ref<Object> answerObject);
    void ShowResultBlock(Object& answerObject);
    void ThrowOut(Object& answerObject);

    Ref<IntervalAnimalController> m_Mole;
    Ref<Object> m_FixedNoteObject;
    Ref<SnapController> m_SnapController;
    Ref<NoteIntervalObject> m_IntervalBlockScript;  // shows both notes after the right answer
};
