/*
 * Runs the snake whose slots hold the chord. A press squeezes the neck by changing the spring's
 * target scale; full slots are then judged, and partly filled ones cause a short dip. A right
 * answer turns the blocks into one result chord, while a wrong one hides the loose blocks until
 * the unstable chord gives them back. Meanwhile the frame code keeps seated blocks in line with
 * the neck and lets dragged ones pass. The idle flag and the wrong-answer flag tie these parts
 * together, and the bird reads the latter before it presses again.
 */
#include "game/puzzle/types/chord/snakebro_controller.h"

#include "engine/drawing/sprite_renderer.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/context/game_controller.h"
#include "game/core/util/presence.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/cache_puzzle_objects.h"
#include "game/puzzle/pieces/chord_object.h"
#include "game/puzzle/pieces/floating_bird_behaviour.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/pieces/snap_guide_controller.h"
#include "game/puzzle/pieces/unstable_chord_controller.h"
#include "game/puzzle/screen/content_get.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/chord/birdie_chord_press_controller.h"
#include "game/puzzle/types/chord/snakebro_grabbable_head_controller.h"
#include "game/puzzle/types/chord/snakebro_spring_controller.h"

COMPONENT(SnakebroController, Component, headBodyTransform, snaps, pressDuration, neutral, happy, sad, face, eyes,
          correctAnswerSpringScale, birdieJumpPosition)

namespace {

constexpr float PressStartScale = 1.5f, PressedScale = 1;
constexpr float HappySeconds = 10, SadSeconds = 3, DisturbedSeconds = 2;
constexpr float DipSeconds = 0.1f, ReboundSeconds = 0.25f, RiseBeforeBlocksReturn = 0.5f;
constexpr float ChordAboveHead = 1.13f, ResultSpeed = 6, UnstableSpeed = 8;
constexpr Vector3 ResultFloatTarget{0, 1.5f, 0};
constexpr int FramesBetweenLeans = 161;  // at most
constexpr float RestingStretch = 0.02f;  // within this of its length the neck counts as resting

const std::string& InstrumentName() { return GameController::Instance()->currentPuzzleInstrument; }
// The answer is the first group of the solution, so this needs a running puzzle whose answer has
// been created.
const NoteGroup& Solution() { return PuzzleBaseController::Instance()->SolutionNotes().at(0); }
NoteObject* BlockIn(const SnapController& slot) {
    return slot.currentlySnapped ? slot.currentlySnapped->Get<NoteObject>() : nullptr;
}

void SetHeight(Object& object, float scale) { object.SetLocalScale({object.LocalScale().x, scale, 1}); }

}  // namespace

void SnakebroController::OnCreate() {
    const std::vector<SnapController*> slots = Owner().GetAllInChildren<SnapController>();
    // The order in which the slots are found counts: other code compares them with the solution by
    // index.
    snaps.assign(slots.begin(), slots.end());
    m_SnakebroSpringController = Owner().GetInChildren<SnakebroSpringController>();
    m_GrabbableHeadController = Owner().GetInChildren<SnakebroGrabbableHeadController>();
}

// A dragged block passes those in the slots: between two of them there is hardly room, and from above no way at all.
void SnakebroController::OnStep() {
    const auto puzzle = PuzzleBaseController::Instance();
    if (!puzzle) return;
    const auto& colliders = puzzle->TotalNoteBlockColliders();
    // The first block is held and the second sits in a slot. The test is one-sided, so it is made
    // both ways round below.
    const auto passes = [](const Collider& held, const Collider& seated) {
        return !held.Get<Grabbable>()->IsFree() && seated.Get<Grabbable>()->snappedTo;
    };
    // Visits each pair once, six pairs for four colliders. The setting is written in both cases,
    // so two blocks collide again as soon as the held one is let go.
    for (size_t first = 0; first < colliders.size(); ++first) {
        for (size_t second = 0; second < first; ++second) {
            Collider &a = *colliders[first], &b = *colliders[second];
            Physics::SetIgnored(a, b, passes(a, b) || passes(b, a));
        }
    }
}

// While the neck is out of its length, the blocks are folded with it; else they would crowd each other out of the slots.
void SnakebroController::OnLateFrame() {
    // Undoes the folding of the last frame before anything else, so that a block which has left
    // its slot since then gets its full height back too.
    for (const Ref<Object>& block : std::exchange(m_SquashedBlocks, {})) {
        if (block) SetHeight(*block, 1);
    }
    // A neck at scale 1 with a resting scale of 1.25 has a stretch of 0.8, and its blocks are
    // drawn at 0.8 of their height.
    const float stretch = Spring().Owner().LocalScale().y / Spring().restingScaleY;
    if (std::abs(stretch - 1) < RestingStretch) return;
    for (const Ref<SnapController>& slot : snaps) {
        Object* block = slot->currentlySnapped;
        // A block in the player's hand keeps its place and height, even if its slot still refers
        // to it.
        if (!block || !block->Get<Grabbable>()->IsFree()) continue;
        block->SetPositionXY(slot->Owner().Position().XY());
        block->Get<RigidBody>()->velocity = {};
        // Capped at 1: a neck that is too long carries the blocks along but doesn't make them
        // taller.
        SetHeight(*block, std::min(stretch, 1.f));
        m_SquashedBlocks.push_back(block);
    }
}

SnakebroSpringController& SnakebroController::Spring() const { return *m_SnakebroSpringController; }
SnakebroGrabbableHeadController& SnakebroController::Head() const { return *m_GrabbableHeadController; }
ContentGetNoteBlock* SnakebroController::NoteBlockGetEffect() const { return m_NoteBlockGetEffect; }
void SnakebroController::ReleaseSpringDrag() { Head().SetDragged(false); }
void SnakebroController::EnableReferenceSound(bool enable) { Spring().SetSoundEnabled(enable); }

// ---- The slots

std::vector<Object*> SnakebroController::GetSnappedNoteObjects() const {
    std::vector<Object*> blocks;
    for (const Ref<SnapController>& slot : snaps) {
        if (slot->currentlySnapped) blocks.push_back(slot->currentlySnapped);
    }
    return blocks;
}

// The notes are in slot order, but empty slots leave no gap: C, nothing, G gives a group of two.
// The place in the group is therefore the slot's index only when all slots are filled.
NoteGroup SnakebroController::SnappedNotes() const {
    NoteGroup group;
    for (const Object* block : GetSnappedNoteObjects()) group.notes.push_back(block->Get<NoteObject>()->GetNote());
    return group;
}

bool SnakebroController::AllSnapsContainNotes() const { return GetSnappedNoteObjects().size() == snaps.size(); }
bool SnakebroController::AnswerIsCorrect() const { return SnappedNotes() == Solution(); }

void SnakebroController::SetMovementForSoloJumps(bool enable) {
    for (Object* block : GetSnappedNoteObjects()) block->Get<NoteObject>()->SetMovementForSoloJumps(enable);
}

void SnakebroController::HideSnapGrids() {
    for (const Ref<SnapController>& slot : snaps) slot->ShowSnapGrid(false);
}

void SnakebroController::RefreshNoteFaces() {
    if (m_PuzzleResultBlock) m_PuzzleResultBlock->RefreshNoteFace();
}

// A filled slot plays the guide of its block; an empty one plays its own, and only while its grid
// can be seen. After the puzzle is solved nothing is shown.
void SnakebroController::ShowDictationGuideEffect() {
    const auto puzzle = PuzzleBaseController::Instance();
    if (puzzle && puzzle->IsPuzzleSolved()) return;
    if (puzzle) puzzle->ShowAllSnapGuideEffects();
    for (const Ref<SnapController>& slot : snaps) {
        const NoteObject* block = BlockIn(*slot);
        SnapGuideController* guide = block ? block->snapGuideController : slot->snapGuideEffect;
        if (guide && (block || slot->IsVisibleSnapGrid())) guide->Play();
    }
}

// ---- Sound

void SnakebroController::PlaySnappedNotes() {
    const NoteGroup group = SnappedNotes();
    if (group.notes.empty() || IsAnyOpen<PuzzlePauseMenuController>()) return;
    InstrumentManager::Instance()->PlayMultiple(InstrumentName(), group.notes);
    for (const Ref<SnapController>& slot : snaps) {
        if (slot->currentlySnapped) CachePuzzleEffects::Instance()->ShowEffect(EffectType::Notes, slot->Owner().Position().XY());
    }
}

// ---- The press

void SnakebroController::Press(BirdieChordPressController& birdie) {
    // The end of an earlier press would move the neck under this one.
    StopRoutines("PressCoroutine");
    // Lets IdleBreathe straighten the neck while it is pressed. The coroutines started below set
    // it back at their end.
    m_IsIdling = false;
    // Only a full set of slots is judged. A partial one spawns no chord and leaves the
    // wrong-answer flag alone.
    if (AllSnapsContainNotes()) {
        PressCoroutine(&birdie, AnswerIsCorrect());
    } else {
        DisturbCoroutine();
    }
    // The coroutine spends the press duration before it clears the slots. By then the right blocks
    // are fixed, and DeactivateWrongAnswerNotes leaves them where they are.
    SetCorrectNotesToFixed();
    PlaySnappedNotes();
}

// Each block is compared with the solution at its own slot. For C, E, G with C, F, G in the slots,
// C and G become fixed and F stays loose, so the next attempt needs just the third.
void SnakebroController::SetCorrectNotesToFixed() {
    for (size_t index = 0; index < snaps.size(); ++index) {
        const NoteObject* block = BlockIn(*snaps[index]);
        if (!block || block->IsFixed() || block->GetNote() != Solution().notes.at(index)) continue;
        block->GetGrabbable()->SetFixed(true, block->GetNote());
        snaps[index]->ShowSnapGrid(false);
    }
}

Routine SnakebroController::PressCoroutine(Ref<BirdieChordPressController> birdie, bool answerIsCorrect) {
    m_IsActiveWrongAnswer = !answerIsCorrect;
    // The share goes from 1 to 0, so the target height falls evenly from 1.5 to 1 and is 1.25
    // halfway. With a duration of 0 the loop is skipped, which also avoids the division.
    for (float left = pressDuration; left > 0; left -= Time::Delta()) {
        Spring().currentTargetScaleY = Lerp(PressedScale, PressStartScale, left / pressDuration);
        co_await Frame();
    }
    // The bird may be gone after the frames spent waiting, hence the check.
    if (birdie) birdie->JumpOffPress(answerIsCorrect);
    SetExpression(answerIsCorrect ? happy : sad, answerIsCorrect ? HappySeconds : SadSeconds);
    Spring().currentTargetScaleY = answerIsCorrect ? correctAnswerSpringScale * Spring().restingScaleY : PressStartScale;
    // For a wrong answer this also sets the duration of the unstable chord, which the wait further
    // down reads.
    SpawnChord(answerIsCorrect);
    co_await Seconds(ReboundSeconds);
    if (!answerIsCorrect) {
        Spring().currentTargetScaleY = PressedScale;
        // Counted from the spawning, the neck begins to rise after the rebound time plus this
        // wait. A chord that lives 3 seconds gives 0.25 + 2.5 = 2.75, so the neck is on its way up
        // shortly before the chord ends.
        co_await Seconds(m_UnstableChordDuration - RiseBeforeBlocksReturn);
    }
    Spring().currentTargetScaleY = Spring().restingScaleY;
    m_IsIdling = true;
}

Routine SnakebroController::DisturbCoroutine() {
    SetExpression(sad, DisturbedSeconds);
    Spring().currentTargetScaleY = PressedScale;
    co_await Seconds(DipSeconds);
    Spring().currentTargetScaleY = Spring().restingScaleY;
    m_IsIdling = true;
}

// The notes are passed on as a copy made beforehand, because both ways empty slots. The loop comes
// afterwards for the same reason: emptied slots take blocks again, and those with a fixed block
// stay shut.
void SnakebroController::SpawnChord(bool answerIsCorrect) {
    if (answerIsCorrect) {
        SpawnResultChord(SnappedNotes());
    } else {
        SpawnUnstableChord(SnappedNotes());
    }
    for (const Ref<SnapController>& slot : snaps) {
        const NoteObject* block = BlockIn(*slot);
        slot->Get<BoxCollider>()->SetOn(!block || !block->IsFixed());
    }
}

// Needs a block in each slot, as it follows currentlySnapped without a check. The block is fetched
// before the slot lets go of it, so that it can still be handed back to the cache.
void SnakebroController::SpawnResultChord(const NoteGroup& notes) {
    for (const Ref<SnapController>& slot : snaps) {
        Object& block = *slot->currentlySnapped;
        slot->ReleaseSnappedObject();
        CachePuzzleObjects::Instance()->SetObjectFree(block);
    }
    Object& chord = PlaceChord(*PuzzleScreenController::Instance()->prefabChordResult, ResultSpeed);
    m_PuzzleResultBlock = chord.Get<ChordObject>();
    m_PuzzleResultBlock->SetNotes(notes);
    if (const auto floater = chord.Get<FloatingBirdBehaviour>()) floater->freeFloatTarget = ResultFloatTarget;
    m_NoteBlockGetEffect = chord.Get<ContentGetNoteBlock>();
    m_NoteBlockGetEffect->Activate();
}

void SnakebroController::SpawnUnstableChord(const NoteGroup& notes) {
    // The loose blocks leave first, so they are not seen together with the chord that stands for
    // them.
    DeactivateWrongAnswerNotes();
    UnstableChordController& chord =
        *PlaceChord(*PuzzleScreenController::Instance()->prefabUnstableChord, UnstableSpeed).Get<UnstableChordController>();
    chord.Init(this, InstrumentName(), notes);
    m_UnstableChordDuration = chord.lifeTimeChord;
}

// Sets x and y and leaves z as the template has it. A chord without a rigid body stays where it is
// put, unless something else moves it.
Object& SnakebroController::PlaceChord(const Template& chord, float upwardSpeed) {
    Object& placed = Instantiate(chord, {.parent = Owner().Parent()});
    placed.SetPositionXY(headBodyTransform->Position().XY() + Vector2{0, ChordAboveHead});
    if (const auto body = placed.Get<RigidBody>()) body->velocity = {0, upwardSpeed};
    return placed;
}

// The blocks are hidden, not destroyed, and remembered for SpawnWrongAnswerNotes. Fixed ones keep
// their slots.
void SnakebroController::DeactivateWrongAnswerNotes() {
    m_WrongAnswerNonFixedNotes.clear();
    for (const Ref<SnapController>& slot : snaps) {
        const NoteObject* block = BlockIn(*slot);
        if (!block || block->IsFixed()) continue;
        slot->ReleaseSnappedObject();
        m_WrongAnswerNonFixedNotes.push_back(&block->Owner());
        block->Owner().SetActive(false);
    }
}

void SnakebroController::SpawnWrongAnswerNotes(Object& unstableChord) {
    // The list is emptied as it is taken, so a second call brings nothing back twice.
    for (const Ref<Object>& block : std::exchange(m_WrongAnswerNonFixedNotes, {})) {
        if (!block) continue;
        // The blocks come back where the chord is now, not at their old slots, and float on from
        // there.
        block->SetPositionXY(unstableChord.Position().XY());
        block->SetActive(true);
        block->Get<FloatingBirdBehaviour>()->SetFloatingTarget();
        block->Get<NoteObject>()->SetSortingOrderDefault();
    }
    // From here on BirdieChordPressController::Activate may press again.
    m_IsActiveWrongAnswer = false;
}

// ---- Looks

void SnakebroController::SetExpression(const Asset<Sprite>& sprite, float duration) {
    // An earlier expression still running would put the neutral face back in the middle of this
    // one: a sad face of 2 seconds would cut short a happy one of 10.
    StopRoutines("ExpressionCo");
    ExpressionCo(sprite, duration);
}

Routine SnakebroController::ExpressionCo(Asset<Sprite> sprite, float duration) {
    face->sprite = sprite;
    // The eyes are a separate object and are hidden for as long as the other face is shown.
    eyes->SetActive(false);
    co_await Seconds(duration);
    face->sprite = neutral;
    eyes->SetActive(true);
}

Routine SnakebroController::IdleBreathe() {
    float lean = Random::Float(-1, 1);  // degrees
    for (int frames = 0;; ++frames) {
        co_await Frame();
        Object& neck = Spring().Owner();
        // Brings the angle into the range from -180 up to 180, so that 359 counts as -1 and the
        // neck takes the short way.
        const float angle = Repeat(neck.LocalAngle() + 180, 360) - 180;
        // During a press, or when tilted by 2 degrees or more, the neck loses a hundredth of its
        // angle in each frame. Otherwise it leans gently, within one degree to either side.
        if (!m_IsIdling || std::abs(angle) >= 2) {
            neck.SetLocalAngle(angle * 0.99f);
            continue;
        }
        // Moves by at most one degree a second, and the clamp stops it exactly at the wanted lean.
        neck.SetLocalAngle(angle + Clamp(lean - angle, -Time::Delta(), Time::Delta()));
        // The random part makes the pauses uneven. Up to about 60 frames the sum can't reach the
        // limit, and at 161 it surely does.
        if (frames + Random::Int(0, 100) < FramesBetweenLeans) continue;
        lean = Random::Float(-1, 1);
        frames = 0;
    }
}
