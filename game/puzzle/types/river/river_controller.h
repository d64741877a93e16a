#pragma once

#include "game/puzzle/engine/builder/puzzle_base_controller.h"

class PuzzleRhythmData;

// A rhythm of quarter notes on two drums. Its blocks fall onto the bank, and are laid into the river in the right order.
class RiverController : public PuzzleBaseController {
public:
    virtual void Create(const PuzzleRhythmData& record);

    Routine ShootNotes() override;
    using PuzzleBaseController::ShootNote;
    void ShootNote(Object& block) override;  // a sunk one falls in anew

    Vector3 GetSolutionSnapTargetPosition(int index) override;

    float QuarterWidth() const { return m_GridSlotSize; }
    std::optional<int> SettledStep(const Object& block) const;  // none of one that still drifts

    // The bird has landed on it, and it is right: it stays at that step for good, unless another block already does.
    void SettleBlock(const Objects& answerObjects, int index);

protected:
    struct RiverStep {
        Vector3 position;
        bool isPrePlaced = false;
        Ref<SnapController> slot = {};
        Ref<NoteObject> settledBlock = {};  // that no finger moves
    };

    void BuildGround() override;
    virtual void CreateRiverSolution(const PuzzleRhythmData& record);
    Vector3 CalculateNoteBlockPosition(Note note, int index, float lengthMultiplier) override;
    void SetStartGroundPosition(Vector2 firstBlock, float nextBlockY, float lengthMultiplier) override;
    void SetEndGroundPosition(Vector2 lastBlock, float previousBlockY, float lengthMultiplier) override;
    void RandomizeFloatingNotes(Objects& floatingNotes) override;
    void InitAsLastThing() override;
    Vector2 PileBeforeStart() const override;
    void InitNoteDragWaterTutorial() override;

private:
    // Above the screen, over the near bank.
    struct DropLine {
        float left = 0, right = 0, next = 0, y = 0;
    };

    void BuildNoteSnaps();
    void BuildStep(int index);
    void CreateNotes();
    void SetNoteStartingLocations();
    void PutIntoWater(int index);
    void CollectGuideEffects();
    void CreateOrderedRiverSnapList();
    void UpdateNoteDropPosition();
    int RowsOnBank(int columns) const;  // of those that have yet to fall
    float WidthOf(const Object& block) const;
    Vector2 NextDropPosition(const Object& block);
    Vector2 LowestDropPosition(const Object& block) const;  // for one that comes back
    void Drop(Object& block, Vector2 position, float torque);
    void PlaceBank(Object& bank, Vector2 block, float side, float lengthMultiplier) const;
    float SwimmingHeight() const;  // of a block's middle
    float LengthOf(int index) const;
    bool IsRest(int index) const { return FirstNote(m_SolutionNotes.at(index)) == Note::Z; }
    NoteObject* FindWaitingBlock(int index) const;  // one for that step that isn't in the scene yet

    // river_hint.cpp. A move without a place: the answer is whole; with a place and no block: that has yet to fall.
    PuzzleHintTargets NextMove() const;
    PuzzleHintTargets MoveOntoBank(NoteObject& block) const;
    PuzzleHintTargets MoveInto(size_t step, Object* block, const std::vector<NoteObject*>& kept) const;
    PuzzleHintTargets MakeRoomAt(size_t crowded, const std::vector<NoteObject*>& kept, int way) const;
    Object* UppermostOnBank(size_t step) const;  // of the blocks that suit it
    bool Suits(const NoteObject& block, size_t step) const;
    float HalfWidth(size_t step) const;
    Vector3 PlaceBetween(const std::vector<NoteObject*>& kept, size_t step) const;

    std::vector<RiverStep> m_Steps;
    Ref<Object> m_RiverTransform;
    DropLine m_DropLine;
    float m_GridSlotSize = 0;
};

// The rhythm of a melody of the catalogue, with its lengths and rests.
class RiverMelodyController : public RiverController {
protected:
    void InitMelody() override {}
    void CreateRiverSolution(const PuzzleRhythmData& record) override;
};
