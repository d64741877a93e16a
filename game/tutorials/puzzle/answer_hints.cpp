/*
 * Works out which move the hand shows next on the way to a solved puzzle, and when the hint is
 * over. In AnswerTutorial, IsTutorialDone notes whether the answer stands, Demonstrate picks the
 * next move or the tap on the bird by that note, and IsHeldUp holds the hand back when the note no
 * longer fits. The subclasses derive their move from the present state of the puzzle and keep no
 * list of steps, so whatever the player does in between is taken into account.
 */
#include "game/tutorials/puzzle/answer_hints.h"

#include "engine/physics/rigid_body.h"
#include "game/analytics/puzzle_analytics.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_info_bubble_manager.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"

COMPONENT(SoloTapTutorialController, PuzzleTutorialController)
COMPONENT(AnswerTutorial, PuzzleTutorialController, arcHeight)
COMPONENT(NoteDragTutorialController, AnswerTutorial, isWaterTarget)
COMPONENT(FirstLevelTutorialController, NoteDragTutorialController)
COMPONENT(SolveMelodyTutorialController, AnswerTutorial)
COMPONENT(NotePillarTutorialController, AnswerTutorial, curveHandDownUpMovement, durationHandDownUpMovement)
COMPONENT(InventoryDragTutorialController, PuzzleTutorialController)

namespace {
constexpr float ClearOfBlocks = 1;
constexpr float FastestSwell = 0.5f;  // units a second
constexpr float LeastArc = 0.6f;      // lifts a block off the edge on which it is stuck
constexpr Vector3 OutOfSlot{-0.6f, 1.5f}, OutOfSnake{-2, 0.3f};

PuzzleAnalytics::TutorialSteps& StepsFollowed() { return PuzzleAnalytics::Instance()->tutorialSteps; }

bool Suits(const NoteObject& block, const SnapController& slot) {
    // A slot with a multiplier of 0 or less takes any length. A joker does not suit even where its
    // notes match.
    const bool hasLength = slot.LengthMultiplier() <= 0 || block.NoteLengthMultiplier() == slot.LengthMultiplier();
    return hasLength && !block.IsJokerNote() && block.noteGroup.notes == slot.CorrectNotes();
}

// Only what swims counts as a part of the answer, and the hand would show the same place for a second block.
bool IsFallingIntoRiver() {
    return IsRiverPuzzleKind() &&
           std::ranges::any_of(PuzzleBaseController::Instance()->NoteObjectScripts(), [](const NoteObject* block) {
               // Sinking at 0.3 units a second passes for the swell; at 0.8 the block is still
               // falling.
               return block->Owner().IsActive() && block->Owner().Get<RigidBody>()->velocity.y < -FastestSwell;
           });
}

// The one-by-one mode asks for a single step at a time.
bool IsAsked(const SnapController& slot) {
    const PuzzleBaseController& puzzle = *PuzzleBaseController::Instance();
    return !puzzle.IsOneByOneModeActivated() || puzzle.CurrentSnapToSolve() == &slot;
}
}  // namespace

bool SoloTapTutorialController::IsHeldUp() const {
    return PuzzleTutorialController::IsHeldUp() || (IsPuzzleKind(ELevelType::Chord) && !IsChordRight());
}

bool SoloTapTutorialController::IsTutorialDone() {
    if (IsBirdRunning()) StepsFollowed().isSoloTap = true;
    return IsBirdRunning();
}

// ---- AnswerTutorial

Routine AnswerTutorial::Demonstrate() {
    // Notes which of the two is being shown, so that IsHeldUp can tell a bird tap whose answer was
    // undone from a move that is still needed.
    m_IsAtBird = m_IsAnswerInPlace;
    return m_IsAtBird ? Tap(BirdSpot()) : ShowNextMove();
}

bool AnswerTutorial::IsHeldUp() const {
    return PuzzleTutorialController::IsHeldUp() || (m_IsAtBird && !m_IsAnswerInPlace) ||  // a crowded river throws blocks out
           IsFallingIntoRiver();
}

bool AnswerTutorial::IsTutorialDone() {
    // Asked even while the bird runs and the result is dropped, because the pillars' version also
    // looks after its speech bubble and has to notice the bird.
    const bool isInPlace = IsAnswerInPlace();
    if (!IsBirdRunning()) m_IsAnswerInPlace = isInPlace;  // a block may sink into place behind a bird that was sent too soon
    if (!m_IsAnswerInPlace) return false;
    StepsFollowed().isNoteDrag = true;
    // Without the bird, the answer alone ends the hint. With it, the bird must run as well, and in
    // the one-by-one mode even that does not end it, since the next step wants its own answer.
    if (!TapsBird()) return true;
    if (!IsBirdRunning()) return false;
    StepsFollowed().isSoloTap = true;
    return !PuzzleBaseController::Instance()->IsOneByOneModeActivated();
}

Routine AnswerTutorial::FillSlot(Ref<SnapController> slot, Ref<Object> block) {
    // Taking a wrong block out is a showing of its own. The slot is filled in a later one, once it
    // is free.
    if (Object* wrong = slot->currentlySnapped) {
        // A wrong block at (3, 2) is drawn to (2.4, 3.5), or to (1, 2.3) on chords and intervals.
        const Vector3 away = IsPuzzleKind(ELevelType::Chord, ELevelType::Interval) ? OutOfSnake : OutOfSlot;
        co_await Drag(SpotOn(wrong), {.offset = wrong->Position() + away});
    } else if (block) {
        const Vector3 from = block->Position(), to = slot->Owner().Position();
        // From height 0 to a slot at 2, with the highest block at 3, the hand must pass at 4; the
        // straight way is at 1 there, so the arc is 3. Where ArcFrom gives more, that wins.
        const float overAll = PuzzleBaseController::Instance()->HighestNoteBlockPos().y + ClearOfBlocks;
        // The arc counts from the straight way, which is halfway down there.
        co_await Drag(SpotOn(block), SpotOn(&slot->Owner()), std::max(overAll - (from.y + to.y) / 2, ArcFrom(from, to)));
    }
}

float AnswerTutorial::ArcFrom(Vector3 start, Vector3 end) const {
    // A drag straight up bows by 0.6, one of 0.3 sideways by 0.9, and from 0.6 on the default
    // arcHeight of 1.2 is the limit.
    return std::min(arcHeight, std::abs(end.x - start.x) + LeastArc);
}

bool AnswerTutorial::IsFilled(const SnapController& slot) {
    // An empty slot and one with a wrong block are both unfilled; FillSlot tells them apart.
    const NoteObject* block = slot.currentlySnapped ? slot.currentlySnapped->Get<NoteObject>() : nullptr;
    return block && Suits(*block, slot);
}

// ---- NoteDragTutorialController

void NoteDragTutorialController::OnBegin() {
    PuzzleTutorialManager::Instance()->isPuzzleTutorialNoteDragValid = !IsAnswerInPlace();
}

bool NoteDragTutorialController::IsAnswerInPlace() {
    // A missing block or slot counts as in place, so that Demonstrate does not choose a move that
    // needs both.
    if (!isWaterTarget) return !m_Targets.block || !m_Targets.slot || IsFilled(*m_Targets.slot->Get<SnapController>());
    PuzzleBaseController::Instance()->InitNoteDragTutorials();  // the river names its next move
    return !m_Targets.place;
}

Routine NoteDragTutorialController::ShowNextMove() {
    if (!isWaterTarget) {
        co_await FillSlot(m_Targets.slot->Get<SnapController>().Get(), m_Targets.block);
    } else if (m_Targets.block) {
        // Read once, so the drag keeps its aim even if a check names another place meanwhile.
        const Vector3 place = *m_Targets.place;
        co_await Drag({m_Targets.block}, {.offset = place}, ArcFrom(m_Targets.block->Position(), place));
    }
}

// ---- SolveMelodyTutorialController

Routine SolveMelodyTutorialController::ShowNextMove() {
    if (SnapController* slot = SlotToFill()) co_await FillSlot(slot, BlockFor(*slot));
}

bool SolveMelodyTutorialController::TapsBird() const { return !IsPuzzleKind(ELevelType::Chord); }

SnapController* SolveMelodyTutorialController::SlotToFill() const {
    for (const Ref<Object>& object : m_Targets.slots) {
        SnapController* slot = object ? object->Get<SnapController>() : nullptr;
        // In the one-by-one mode other slots are passed over, so the answer stands as soon as the
        // current slot is right.
        if (slot && IsAsked(*slot) && !IsFilled(*slot)) return slot;
    }
    return nullptr;
}

// One from a wrong slot comes before a loose one, and of those the highest, since others may be stuck between the steps.
Object* SolveMelodyTutorialController::BlockFor(const SnapController& slot) const {
    Object* loose = nullptr;
    for (const Ref<Object>& object : m_Targets.blocks) {
        const NoteObject* block = object && object->IsActive() ? object->Get<NoteObject>() : nullptr;
        if (!block || block->IsFixed() || !Suits(*block, slot)) continue;
        // A block that already fills its own slot is passed over. If two slots want the same note,
        // solving the second does not rob the first.
        if (block->SnappedTo() && !IsFilled(*block->SnappedTo()->Get<SnapController>())) return object;
        if (!block->SnappedTo() && (!loose || object->Position().y > loose->Position().y)) loose = object;
    }
    return loose;
}

// ---- NotePillarTutorialController

bool NotePillarTutorialController::IsAnswerInPlace() {
    const auto isDragged = [](const Object* pillar) {
        return pillar && pillar->Get<PuzzleNotePillarController>()->IsPillarDragged();
    };
    // A dragged pillar shows that the player has understood, so the bubble goes; a run of the bird
    // makes it due again for the next move.
    if (std::ranges::any_of(m_Targets.pillars, isDragged)) HideBubble();
    if (IsBirdRunning()) m_IsBubbleDue = true;
    return !PillarToMove();
}

Routine NotePillarTutorialController::ShowNextMove() {
    const Ref<PuzzleNotePillarController> pillar = PillarToMove();
    if (!pillar) co_return;
    if (std::exchange(m_IsBubbleDue, false)) ShowBubble();
    const Vector3 start = pillar->tutorialTargetStart->Position();
    // The hand travels what the pillar still lacks: from 1 to a solution at 3 it goes up by 2,
    // from 4 down by 1.
    const Vector3 end = start + Vector3{0, pillar->SolutionHeight() - pillar->Owner().Position().y};
    // If either end fails its test, this showing is spent on moving the view, and the drag is left
    // to a later one.
    if (!IsInReach({.offset = start}) || !IsInView({.offset = end})) {
        co_await BringIntoView();
        co_return;
    }
    co_await MoveTo({.offset = start});
    co_await FlickAndHold();
    PlayDragSound();
    // The last frame may overshoot, as from 0.98 to 1.01 of a second, and the clamp holds it at
    // the curve's end. A duration of 0 skips the loop and with it the division.
    for (float time = 0; time < durationHandDownUpMovement;) {
        co_await Step();
        time += Time::Delta();
        Owner().SetPositionXY(
            Lerp(start, end, curveHandDownUpMovement.Evaluate(Clamp01(time / durationHandDownUpMovement))).XY());
    }
    co_await ReleaseFlick();
}

PuzzleNotePillarController* NotePillarTutorialController::PillarToMove() const {
    for (const Ref<Object>& object : m_Targets.pillars) {
        PuzzleNotePillarController* pillar = object ? object->Get<PuzzleNotePillarController>() : nullptr;
        if (pillar && !pillar->IsEmptyNote() && !pillar->IsPillarDisabled() && !pillar->IsAtSolution()) return pillar;
    }
    return nullptr;
}

void NotePillarTutorialController::ShowBubble() {
    for (const Ref<Object>& pillar : m_Targets.pillars) {
        // Old drag marks must go first, or the next IsAnswerInPlace would take the new bubble down
        // at once.
        if (pillar) pillar->Get<PuzzleNotePillarController>()->ClearPillarDragged();
    }
    m_IsHideSpeechBubble =
        PuzzleInfoBubbleManager::Instance()->ShowSpeechBubbleNPCTopBottom(EPuzzleInfoBubbleType::NPC_Note_Pillar_Tutorial);
}

void NotePillarTutorialController::HideBubble() {
    // The flag holds what the show call returned, so this can be called at any time, and does
    // nothing where no bubble was raised.
    if (std::exchange(m_IsHideSpeechBubble, false)) PuzzleInfoBubbleManager::Instance()->HideBubbles();
}
