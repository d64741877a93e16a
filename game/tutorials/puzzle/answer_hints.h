#pragma once
// The hints that show how an answer is put together, and sent.

#include "engine/drawing/animation/curve.h"
#include "game/tutorials/puzzle/puzzle_tutorial_controller.h"

class PuzzleNotePillarController;
class SnapController;

// A tap on the bird; on the snake only while the chord is right.
class SoloTapTutorialController : public PuzzleTutorialController {
protected:
    Routine Demonstrate() override { return Tap(BirdSpot()); }
    bool IsHeldUp() const override;
    bool IsTutorialDone() override;
};

// Shows move after move until the answer stands, and then, where it TapsBird, the tap on the bird.
// An answer that is undone before that tap brings the moves back.
class AnswerTutorial : public PuzzleTutorialController {
public:
    float arcHeight = 1.2f;  // of a block's way, over those in between

protected:
    Routine Demonstrate() final;
    void OnDemonstrationEnd() final { m_IsAtBird = false; }
    bool IsHeldUp() const final;
    bool IsTutorialDone() override;
    float RepeatDelay() const override { return m_IsAnswerInPlace ? TutorialDelay() : TutorialDelay() / 3; }

    virtual bool IsAnswerInPlace() = 0;
    virtual Routine ShowNextMove() = 0;
    virtual bool TapsBird() const { return true; }

    Routine FillSlot(Ref<SnapController> slot, Ref<Object> block);  // first clears it of a wrong one
    float ArcFrom(Vector3 start, Vector3 end) const;
    static bool IsFilled(const SnapController& slot);

private:
    bool m_IsAnswerInPlace = false;
    bool m_IsAtBird = false;
};

// One block into one slot; in a river, each block to its place, and the bird.
class NoteDragTutorialController : public AnswerTutorial {
public:
    bool isWaterTarget = false;

protected:
    void OnBegin() override;
    bool IsAnswerInPlace() override;
    Routine ShowNextMove() override;
    bool TapsBird() const override { return isWaterTarget; }
};

// One block into one slot, and the bird.
class FirstLevelTutorialController : public NoteDragTutorialController {
protected:
    float StartDelay() const override { return TutorialDelay(); }
    bool TapsBird() const override { return true; }
};

// Every slot from the left, and the bird; on the snake other hints come before the bird.
class SolveMelodyTutorialController : public AnswerTutorial {
protected:
    float StartDelay() const override { return TutorialDelay(); }
    bool IsAnswerInPlace() override { return !SlotToFill(); }
    Routine ShowNextMove() override;
    bool TapsBird() const override;

private:
    SnapController* SlotToFill() const;
    Object* BlockFor(const SnapController& slot) const;
};

// Every pillar from the left to its height, and the bird.
class NotePillarTutorialController : public AnswerTutorial {
public:
    Curve curveHandDownUpMovement;
    float durationHandDownUpMovement = 1;

protected:
    bool IsAnswerInPlace() override;
    Routine ShowNextMove() override;
    void OnEnd() override { HideBubble(); }

private:
    PuzzleNotePillarController* PillarToMove() const;
    void ShowBubble();
    void HideBubble();

    bool m_IsBubbleDue = true;  // at first, and after each run of the bird
    bool m_IsHideSpeechBubble = false;
};

// From its block to its slot, until it is told to stop. No puzzle has an inventory, so no builder makes it.
class InventoryDragTutorialController : public PuzzleTutorialController {
public:
    void SetFinished() override { m_IsStopped = true; }

protected:
    Routine Demonstrate() override { return Drag(SpotOn(m_Targets.block), SpotOn(m_Targets.slot)); }
    bool IsTutorialDone() override { return m_IsStopped; }

private:
    bool m_IsStopped = false;
};
