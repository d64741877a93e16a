/*
 * Judges the blocks in a river puzzle and lets the bird jump over them. Activate gathers the
 * answer from the slots or from the water, ordered from the left, and refuses to jump unless the
 * blocks are ready. StartJumping then waits for the zoom, plans how far the bird gets and with
 * what outcome, starts the music and follows the hops. EndJumps settles the result: a correct
 * answer finishes the puzzle, a wrong block sinks, and an incomplete answer just ends the try. The
 * list of answer objects is shared by all these steps, so it has to be gathered before any of them
 * runs.
 */
#include "game/puzzle/types/river/birdie_river_controller.h"

#include "engine/physics/physics.h"
#include "game/core/context/tuner.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/river/interacts_with_water.h"
#include "game/puzzle/types/river/river_controller.h"
#include "game/puzzle/types/river/water_physics.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"

COMPONENT(BirdieRiverController, BirdieBaseController)

namespace {
// Measured from edge to edge: with a quarter 2 wide, a gap has to be wider than 1.5 to count.
constexpr float LeastGap = 0.75f;  // of a quarter's width, between two blocks

bool HasSlots() { return Tuner::Instance()->IsRiverPuzzleNoteSlots(); }
}  // namespace

RiverController& BirdieRiverController::River() const { return *m_PuzzleController->Get<RiverController>(); }

void BirdieRiverController::Init(PuzzleBaseController& levelController) {
    BirdieBaseController::Init(levelController);
    // Kept before StartJumping can replace the mass, so that SetDefaultMass can bring it back.
    m_DefaultMass = m_Body->mass;
    // EnableFixedWaterNoteFloat goes through the answer objects, so they are gathered here
    // although nobody has answered yet.
    GatherFromWater();
    EnableFixedWaterNoteFloat(false);
}

void BirdieRiverController::Activate() {
    PrepareNoteMovementForJumping();
    FindMelodyAnswerObjects();
    // A solo free jump needs no block in the water, but the river has to be calm in either case.
    const bool canJump = (Tuner::Instance()->IsRiverPuzzleSoloFreeJump() || IsAnswerAfloat()) && IsRiverCalm();
    if (!canJump || !CollectAnswerColliders()) {
        BirdieBaseController::Activate(false);
        OnFirstNoteEmpty();
        return;
    }
    BirdieBaseController::Activate(true);
    for (Object* object : m_AnswerObjects) {
        if (const auto piece = object->Get<Grabbable>()) piece->SetFree();
    }
    // EndJumps unlocks the blocks again unless the answer was correct.
    PuzzleBaseController::FreezeHorizontalMovement(m_AnswerObjects);
    m_BirdieController->DisableNoteCollisions();
    StartJumping();
}

// ---- The answer

void BirdieRiverController::PrepareNoteMovementForJumping() {
    if (HasSlots()) BirdieBaseController::PrepareNoteMovementForJumping();
}

const BirdieBaseController::Objects& BirdieRiverController::FindMelodyAnswerObjects() {
    if (HasSlots()) {
        GatherFromSlots();
    } else {
        GatherFromWater();
    }
    return m_AnswerObjects;
}

void BirdieRiverController::GatherFromSlots() {
    m_AnswerObjects = m_PuzzleController->SongNoteStepObjects();
    for (Ref<Object>& step : m_AnswerObjects) {
        const auto slot = step->Get<SnapController>();
        Object* block = slot ? slot->currentlySnapped.Get() : nullptr;
        // The block takes the place of its step only if it lies within the slot's width. Otherwise
        // the step object stays in the list as a placeholder, which AnswerEqualsSolution
        // recognises by its missing NoteObject.
        if (block && std::abs(block->Position().x - step->Position().x) <= slot->GetSnapGridColliderWidth()) step = block;
    }
    SortFromLeft(m_AnswerObjects);
}

void BirdieRiverController::GatherFromWater() {
    const std::vector<Object*> swimming = WaterPhysics::Instance()->SubmergedObjects();
    m_AnswerObjects.assign(swimming.begin(), swimming.end());
    // Sorted first, since EndAtGap compares each block with its left neighbour and takes its index
    // for its step.
    SortFromLeft(m_AnswerObjects);
    if (!m_PuzzleController->isFreeSolution) EndAtGap();
}

void BirdieRiverController::EndAtGap() {
    for (int index = 0; index < std::ssize(m_AnswerObjects); ++index) {
        // The first block beyond a gap is dropped together with everything to its right; if that
        // is the first block of all, the answer is empty.
        if (IsBeyondGap(index)) return m_AnswerObjects.resize(index);
    }
}

bool BirdieRiverController::IsBeyondGap(int index) const {
    const auto settledStep = River().SettledStep(*m_AnswerObjects[index]);
    // A settled block has a known step, which decides alone: one settled at step 3 but found at
    // index 2 shows that a block before it is missing.
    if (settledStep) return *settledStep != index;
    // With as many blocks as steps none can be missing, however they are spaced. Past this line,
    // index is also sure to be a step of the solution.
    if (m_AnswerObjects.size() >= m_PuzzleController->SolutionNotes().size()) return false;
    return LeavesGap(index) || LiesAtLaterStep(index);
}

bool BirdieRiverController::LeavesGap(int index) const {
    if (index == 0) return false;  // no child measures off where the first one belongs
    const Rect before = m_AnswerObjects[index - 1]->Get<Collider>()->Bounds(),
               own = m_AnswerObjects[index]->Get<Collider>()->Bounds();
    return own.min.x - before.max.x > LeastGap * River().QuarterWidth();
}

// A wrong one for the next step may be right where it lies.
bool BirdieRiverController::LiesAtLaterStep(int index) const {
    const auto block = m_AnswerObjects[index]->Get<NoteObject>();
    // A block that fits the step at its own index is taken for that step, wherever it lies.
    if (!block || FitsStep(*block, index)) return false;
    const auto away = [&](int step) {
        return std::abs(block->Owner().Position().x - m_PuzzleController->GetSolutionSnapTargetPosition(step).x);
    };
    // A later step has to be nearer than the block's own step and within half a quarter. With a
    // quarter 2 wide, a block 1.8 from its own step and 0.4 from the next gets a limit of 1, so
    // the next step claims it if the note fits.
    const float nearest = std::min(away(index), River().QuarterWidth() / 2);
    for (int step = index + 1; step < std::ssize(m_PuzzleController->SolutionNotes()); ++step) {
        if (away(step) < nearest && FitsStep(*block, step)) return true;
    }
    return false;
}

bool BirdieRiverController::IsAnswerAfloat() const {
    // An empty answer passes here and in IsRiverCalm. An object without InteractsWithWater fails
    // here but doesn't disturb the calm.
    return std::ranges::all_of(m_AnswerObjects, [](const Object* object) {
        const auto swimmer = object->Get<InteractsWithWater>();
        return swimmer && swimmer->IsSubmerged();
    });
}

bool BirdieRiverController::IsRiverCalm() const {
    return std::ranges::all_of(m_AnswerObjects, [](const Object* object) {
        const auto swimmer = object->Get<InteractsWithWater>();
        return !swimmer || swimmer->IsReady();
    });
}

bool BirdieRiverController::AnswerEqualsSolution(const Objects& answer) {
    if (!BirdieBaseController::AnswerEqualsSolution(answer)) return false;
    if (m_PuzzleController->isFreeSolution) return true;
    const bool hasEmptySlot = std::ranges::any_of(answer, [](const Object* object) { return !object->Get<NoteObject>(); });
    // A correct beginning isn't enough: every step needs a block, unless any solution is allowed.
    return !hasEmptySlot && answer.size() >= m_PuzzleController->SolutionNotes().size();
}

// ---- The jumps

void BirdieRiverController::PlanJumps() {
    // Forgets the last try; otherwise LandOn would skip a first landing on the index where that
    // one ended.
    m_PreviousLandingIndex = -1;
    m_LastJumpIndex = m_LastSolutionNoteBlockIndex;
    m_Outcome = AnswerEqualsSolution(m_AnswerObjects) ? EOutcome::Correct : EOutcome::Incomplete;
    const int wrong = m_FirstWrongStepIndex;
    // With no wrong block in reach the bird goes to the last one, and the outcome stays correct or
    // incomplete.
    if (wrong < 0 || wrong > m_LastSolutionNoteBlockIndex) return;
    // One-by-one mode asks only for the notes up to the current one. If that is step 2 and the
    // wrong block lies at 4, the bird stops at 2 and the wrong block isn't held against the child.
    if (m_PuzzleController->IsOneByOneModeActivated() && m_PuzzleController->RiverNoteToSolveIndex() < wrong) {
        m_LastJumpIndex = m_PuzzleController->RiverNoteToSolveIndex();
        return;
    }
    m_Outcome = EOutcome::Wrong;
    m_LastJumpIndex = wrong;
}

Routine BirdieRiverController::StartJumping() {
    if (HasSlots()) m_Body->mass = Tuner::Instance()->riverSoloJumpMass;
    SetNoteMovementForJumping(m_AnswerObjects, true);
    co_await WaitForAutoZoom();

    // Planned after the zoom and before the curve, the track notes and the firework, which all
    // depend on the outcome or the last index.
    PlanJumps();
    const bool isCorrect = m_Outcome == EOutcome::Correct;
    EnableFixedWaterNoteFloat(true);
    m_BirdieController->CreateJumpCurve(m_AnswerObjects, m_LastJumpIndex, m_DefaultJumpDuration);
    if (const auto hints = PuzzleTutorialManager::Instance(); hints && isCorrect) hints->SetPuzzleSolved();
    // The tracks get their notes before PlayPuzzleTracks starts them.
    UpdateRiverTrackNotes(isCorrect, m_LastJumpIndex);
    PuzzleScreenController::Instance()->SetPuzzleAnswerFirework(isCorrect);
    m_BirdieController->EnableRiverGravityScale(true);
    m_PuzzleController->PlayPuzzleTracks();
    co_await Step();

    ShowJumpStartEffects();
    m_BirdieController->SetJumpAnimation(false);
    co_await HopOverAnswer();
    EndJumps();
}

void BirdieRiverController::LandOn(int index) {
    // The exchange remembers the landing and compares it in one go, so a block reported repeatedly
    // is treated once.
    if (index < 0 || std::exchange(m_PreviousLandingIndex, index) == index) return;
    // The wrong block gets neither its colour nor a settled place; EndJumps sinks it.
    if (m_Outcome == EOutcome::Wrong && index == m_FirstWrongStepIndex) return;
    Object& object = *m_AnswerObjects.at(index);
    m_BirdieController->ShowParticleEffect(EffectType::NoteBlockJump, object.Position());
    NoteObject& block = *object.Get<NoteObject>();
    block.ShowCorrectNoteColor();
    block.HighlightSprite();
    River().SettleBlock(m_AnswerObjects, index);
}

void BirdieRiverController::EndJumps() {
    // Makes up for a last landing that wasn't handled during the hops; if it was, LandOn ignores
    // it.
    if (m_Outcome != EOutcome::Wrong) LandOn(m_BirdieController->GetLastNoteLandingIndex());
    FinalNoteBlockJump(m_Outcome == EOutcome::Correct);
    if (m_Outcome == EOutcome::Correct) {
        // Returns with the blocks still frozen, as there is no next try to free them for.
        OnJumpingOnCorrectAnswer(FinalJumpTime(m_LastJumpIndex));
        return;
    }
    StopSoloJumpTracks();
    SetNoteMovementForJumping(m_AnswerObjects, false);
    if (m_Outcome == EOutcome::Wrong) {
        SinkWrongBlock(*m_AnswerObjects.at(m_FirstWrongStepIndex)->Get<NoteObject>());
        ShowWrongNoteBlockEffect();
        OnJumpingOnWrongAnswer();
    } else {
        OnJumpingOnPartialAnswer();
    }
    PuzzleBaseController::UnlockMovement(m_AnswerObjects);
}

void BirdieRiverController::FinalNoteBlockJump(bool isCorrect) {
    if (!isCorrect) return;
    if (m_PuzzleController->IsOneByOneModeActivated())
        m_PuzzleController->ConfirmAnsweredRiverNote(m_PuzzleController->RiverNoteToSolveIndex());
    PuzzleNoteShuffleManager::Instance()->PuzzleFinished();
}

void BirdieRiverController::SinkWrongBlock(NoteObject& block) {
    if (block.IsFixedWaterBlock() || block.IsFixed() || block.IsTouchInteractionDisabled()) return;
    // The slot lets go of the block before it sinks, so that it doesn't go on holding it.
    if (Object* slot = block.SnappedTo()) slot->Get<SnapController>()->ReleaseSnappedObject();
    block.WaterInteraction()->SetLevelController(m_PuzzleController);
    block.WaterInteraction()->Sink();
    block.isMuted = true;
}

void BirdieRiverController::UpdateRiverTrackNotes(bool answerIsCorrect, int lastIndex) {
    if (answerIsCorrect) return m_PuzzleController->UpdatePuzzleTrackNotes(m_AnswerObjects);
    // The end of the range is exclusive, hence the + 1: a last index of 2 plays blocks 0, 1 and 2,
    // so the music goes no further than the bird.
    m_MainTrackPlaybackNotes.assign(m_AnswerObjects.begin(), m_AnswerObjects.begin() + lastIndex + 1);
    m_PuzzleController->UpdatePuzzleTrackNotes(m_MainTrackPlaybackNotes, lastIndex);
}

void BirdieRiverController::ReadyForNextTry() {
    BirdieBaseController::ReadyForNextTry();
    EnableFixedWaterNoteFloat(false);
}

void BirdieRiverController::EnableFixedWaterNoteFloat(bool enable) {
    // Concerns only rivers with slots whose fixed blocks can't be moved. There the blocks float
    // during the jumps and are held again by ReadyForNextTry.
    if (!HasSlots() || !TunerPuzzles::Instance()->isRiverPuzzleFixedUnmovableBlock) return;
    for (const Object* object : m_AnswerObjects) {
        if (const auto block = object->Get<NoteObject>()) block->EnableFixedWaterNoteFloat(enable);
    }
}

void BirdieRiverController::SetDefaultMass() { m_Body->mass = m_DefaultMass; }

void BirdieRiverController::DeactivateNoteCollisionSounds() { m_PuzzleController->EnableNoteBlockCollisionSounds(false); }

void BirdieRiverController::ActivateNoteCollisionSounds() { m_PuzzleController->EnableNoteBlockCollisionSounds(true); }
