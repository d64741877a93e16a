// The fixed blocks, rests and slots of a PuzzleBaseController, and the switches over all of its blocks.

#include <algorithm>

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/cache_puzzle_objects.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/melody_object.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/pieces/snap_guide_controller.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/river/water_physics.h"
#include "game/ui/behaviours/params.h"

namespace {
constexpr float SlotDepth = 0.5f;
constexpr float LongerThanAnyNote = 100;

std::string Stamp(const NoteGroup& group) {
    return group.stamp.empty() ? std::string(Enum::Name(PuzzleBaseController::FirstNote(group))) : group.stamp;
}

// One of the block's sides lies within the area's width, and its top or its bottom within its height.
bool Obstructs(const Rect& block, const Rect& area) {
    // Sides that merely touch from outside don't count, but shared edges do: for an area from 0 to
    // 2, a block from -1 to 0 is clear of it, while one from 0 to 2 is across.
    const bool isAcross =
        (block.min.x >= area.min.x && block.min.x < area.max.x) || (block.max.x > area.min.x && block.max.x <= area.max.x);
    const bool isLevel =
        (block.max.y > area.min.y && block.max.y <= area.max.y) || (block.min.y >= area.min.y && block.min.y < area.max.y);
    return isAcross && isLevel;
}

// A block that is fixed, disabled, in a slot, closed to touch or a rest has to stay where it is.
// UnlockMovement relies on this.
bool IsMovable(const NoteObject& block) {
    const Grabbable& piece = *block.GetGrabbable();
    return !block.IsFixed() && !piece.IsDisabled() && !piece.snappedTo && !block.IsTouchInteractionDisabled() &&
           block.GetNote() != Note::Z;
}

// Empty references and objects without a NoteObject are skipped, so a list that mixes slots and
// blocks, such as m_SongNoteStepObjects, can be passed as it is.
std::vector<NoteObject*> BlocksAmong(const PuzzleBaseController::Objects& objects) {
    std::vector<NoteObject*> blocks;
    for (const Object* object : objects) {
        if (object && object->Get<NoteObject>()) blocks.push_back(object->Get<NoteObject>());
    }
    return blocks;
}
}  // namespace

// ---- Making steps

Object& PuzzleBaseController::TakeBlock(const NoteGroup& noteGroup) {
    // The order of the tests matters: two or three notes decide before the kind of puzzle does,
    // and at a river a rest gets the rhythm block too, since that test comes before the one for
    // rests.
    CachePuzzleObjects& pool = *CachePuzzleObjects::Instance();
    if (noteGroup.notes.size() == 3) return pool.GetNoteFloatingChord();
    if (noteGroup.notes.size() == 2) return pool.GetNoteFloatingInterval();
    if (IsRiverPuzzleKind()) return pool.GetNoteRhythm();
    if (FirstNote(noteGroup) == Note::Z) return Instantiate(*PuzzleScreenController::Instance()->prefabNoteEmpty);
    return pool.GetNoteFloatingSingle();
}

// The block may come from a pool, so its parent, place, name, note, colour and highlight are all
// set here, whatever it was used for before.
NoteObject& PuzzleBaseController::PlaceBlock(Vector3 position, const NoteGroup& noteGroup) {
    Object& object = TakeBlock(noteGroup);
    object.SetParent(&Owner());
    object.SetPosition(position);
    object.SetName("Fixed Note " + Stamp(noteGroup));
    object.SetActive(true);
    NoteObject& block = *object.Get<NoteObject>();
    if (FirstNote(noteGroup) == Note::Z) {
        block.SetAsEmptyNote();
    } else if (IsRiverPuzzleKind()) {
        block.SetAsFixedWaterNote();
    }
    block.SetNote(noteGroup);
    block.SetCorrectColor();
    block.ResetHighlight();
    block.SetOn(true);
    // This comes after the note is set, because AddFixedStep treats a rest differently from a
    // sounding block.
    AddFixedStep(block);
    return block;
}

// Until the bird has walked in, only rests have their colliders.
void PuzzleBaseController::AddFixedStep(NoteObject& block) {
    BoxCollider& collider = *block.Get<BoxCollider>();
    collider.SetOn(block.IsEmptyNote());
    m_FixedNoteCollider.push_back(&collider);
    m_FixedNoteTransforms.push_back(&block.Owner());
    // CreateSnap appends to the same list, so steps have to be made in the order of the solution
    // for StepAt to find them by their index.
    m_SongNoteStepObjects.push_back(&block.Owner());
    // Rests have no entry here, so an index into the guides counts sounding steps only.
    // CreateSnapFixedWaterNote converts between the two.
    if (!block.IsEmptyNote() && block.snapGuideController) m_SongSnapGuideControllers.push_back(block.snapGuideController);
}

Object& PuzzleBaseController::CreateEmptyNote(Vector3 position, float lengthMultiplier) {
    return CreateFixedNote(position, NoteGroup{{Note::Z}}, lengthMultiplier);
}

Object& PuzzleBaseController::CreateFixedNote(Vector3 position, Note note) {
    return CreateFixedNote(position, NoteGroup{{note}});
}

// PlaceBlock has already entered the block in the lists of steps when its length and its fixed
// state are set here, and the face is refreshed only after both.
Object& PuzzleBaseController::CreateFixedNote(Vector3 position, const NoteGroup& noteGroup, float lengthMultiplier) {
    NoteObject& block = PlaceBlock(position, noteGroup);
    block.SetNoteLength(lengthMultiplier);
    block.GetGrabbable()->SetFixed(true, noteGroup);
    block.RefreshNoteFace();
    if (IsRiverPuzzleKind()) {
        // At a river the block is handed to the water physics at once, without waiting for a
        // collision, and then can't drift sideways.
        WaterPhysics::Instance()->OnWaterCollision(block.Owner());
        block.FreezeHorizontalMovement();
    }
    return block.Owner();
}

SnapController& PuzzleBaseController::CreateSnap(Vector3 position, Note note, float lengthMultiplier) {
    return CreateSnap(position, NoteGroup{{note}}, lengthMultiplier);
}

SnapController& PuzzleBaseController::CreateSnap(Vector3 position, const NoteGroup& noteGroup, float lengthMultiplier) {
    // Only x and y are taken from the caller; all slots share one depth.
    Object& object = Instantiate(*m_SnapPrefab, {.parent = &Owner(), .position = Vector3{position.XY(), SlotDepth}});
    object.SetName("Snap " + Stamp(noteGroup));
    SnapController& slot = *object.Get<SnapController>();
    slot.SetCorrectNotes(noteGroup.notes);
    slot.SetSnapGridLength(lengthMultiplier);
    m_SongNoteStepObjects.push_back(&object);
    m_SongSnapControllers.push_back(&slot);
    // As with fixed blocks, a rest adds no guide, which keeps this list in step with the sounding
    // steps.
    if (FirstNote(noteGroup) != Note::Z) m_SongSnapGuideControllers.push_back(slot.snapGuideEffect);
    return slot;
}

// Gives a block that already floats at its step a slot in the same place, without a visible grid,
// and disables the block there. The slot takes over the block's notes and length.
void PuzzleBaseController::CreateSnapFixedWaterNote(NoteObject& block, int solutionIndex) {
    const Vector3 position = GetSolutionSnapTargetPosition(solutionIndex);
    SnapController& slot = CreateSnap(position, block.noteGroup, block.NoteLengthMultiplier());
    slot.ShowSnapGrid(false);
    slot.SetIsSetWaterSprite(true);

    // Taking more steps than the span holds would be undefined, hence the clamp.
    const auto stepsBefore = std::span(m_SolutionNotes).first(Clamp<int>(solutionIndex, 0, std::ssize(m_SolutionNotes)));
    // The guide's index is the number of sounding steps before this one. For step 4 after C, a
    // rest, D and E that is 3, and the block's own guide replaces the entry there.
    const auto guide = std::ranges::count_if(stepsBefore, [](const NoteGroup& step) { return FirstNote(step) != Note::Z; });
    if (guide < std::ssize(m_SongSnapGuideControllers)) m_SongSnapGuideControllers[guide] = block.snapGuideController;
    block.Owner().SetPosition(position);
    // A disabled block is no longer movable for UnlockMovement either.
    block.GetGrabbable()->SetIsDisabled(true);
}

void PuzzleBaseController::DisableNoteObjectSprites(Object& block) { block.Get<NoteObject>()->HideSprites(); }

// ---- Questions

Object* PuzzleBaseController::StepAt(int index) const {
    // Null for an index outside the list, so callers may pass one without checking it first.
    return index >= 0 && index < std::ssize(m_SongNoteStepObjects) ? m_SongNoteStepObjects[index].Get() : nullptr;
}

// Without such a step the answer is the origin, which can't be told from a step that stands there.
Vector3 PuzzleBaseController::GetSolutionSnapTargetPosition(int index) {
    const Object* step = StepAt(index);
    return step ? step->Position() : Vector3{};
}

std::vector<SnapController*> PuzzleBaseController::OpenSlots() const {
    std::vector<SnapController*> slots;
    for (const Ref<SnapController>& slot : m_SongSnapControllers) {
        // A slot with a hidden grid, as CreateSnapFixedWaterNote makes it, isn't offered even
        // while it is empty.
        if (slot && slot->IsGridSlotEmpty() && slot->IsVisibleSnapGrid()) slots.push_back(slot);
    }
    return slots;
}

// An equal height counts as above, and without fixed blocks the answer is true.
bool PuzzleBaseController::IsAboveFixedNotes(const Object& object) const {
    const float y = object.Position().y;
    return std::ranges::none_of(m_FixedNoteTransforms, [y](const Object* fixed) { return fixed && y < fixed->Position().y; });
}

bool PuzzleBaseController::IsSnapSlotObstructed(const Object& slot, Vector2 slotSize, const Grabbable* grabbable) const {
    // Only the middle two thirds must be free, so a neighbour may reach in a little: of a slot 3
    // wide, the middle 2 count, and an overlap of 0.5 at one side is allowed.
    const Rect middle = Rect::Around(slot.Position().XY(), slotSize * (2.f / 3));
    return std::ranges::any_of(BlocksAmong(m_NoteObjects), [&](const NoteObject* block) {
        // The block that is being placed can't obstruct itself, and an inactive one takes no room.
        if (block->GetGrabbable() == grabbable || !block->Owner().IsActive()) return false;
        return Obstructs(Rect::Around(block->Owner().Position().XY(), {block->GetNoteBlockWidth(), block->GetNoteBlockHeight()}),
                         middle);
    });
}

// ---- Switches

void PuzzleBaseController::CollectNoteBlockColliders() {
    // Slots among the steps are passed over by BlocksAmong. The list isn't emptied first, so a
    // second call would enter the same colliders again.
    for (const Objects* objects : {&m_SongNoteStepObjects, &m_NoteObjects}) {
        for (const NoteObject* block : BlocksAmong(*objects)) {
            if (const auto collider = block->Get<BoxCollider>()) m_TotalNoteBlockColliders.push_back(collider);
        }
    }
}

// A snapshot for SetNoteDrawOrderVersusPlayer: blocks that join m_NoteObjects later are missing
// from it until this runs again.
void PuzzleBaseController::FetchNoteObjectScripts() {
    const std::vector<NoteObject*> blocks = BlocksAmong(m_NoteObjects);
    m_NoteObjectScripts.assign(blocks.begin(), blocks.end());
}

// Pillars and loose blocks count, but not the fixed ones: pillars of 1 and 0.5 with a block of 2
// give 0.5. With neither pillars nor blocks the result stays at LongerThanAnyNote.
void PuzzleBaseController::FetchMinPuzzleNoteLength() {
    float shortest = LongerThanAnyNote;
    for (const auto& pillar : m_PillarControllers) shortest = std::min(shortest, pillar->NoteLengthMultiplier());
    for (const NoteObject* block : BlocksAmong(m_NoteObjects)) shortest = std::min(shortest, block->NoteLengthMultiplier());
    m_PuzzleMinNoteLengthMultiplier = shortest;
}

// Switching on completes what AddFixedStep left off for sounding blocks. Switching off takes the
// rests' colliders as well.
void PuzzleBaseController::EnableFixedNoteCollider(bool enable) {
    for (const Ref<BoxCollider>& collider : m_FixedNoteCollider) {
        if (collider) collider->SetOn(enable);
    }
}

void PuzzleBaseController::EnableNoteBlockCollisionSounds(bool enable) {
    for (NoteObject* block : BlocksAmong(m_NoteObjects)) block->EnableCollisionSounds(enable);
}

// Works on the list from FetchNoteObjectScripts, which therefore has to run first.
void PuzzleBaseController::SetNoteDrawOrderVersusPlayer(bool isNotesInFront) {
    for (const Ref<NoteObject>& block : m_NoteObjectScripts) {
        if (block) block->SetNoteDrawOrderVersusPlayer(isNotesInFront);
    }
}

void PuzzleBaseController::RefreshNoteFaces() {
    for (const Objects* objects : {&m_NoteObjects, &m_FixedNoteTransforms}) {
        for (NoteObject* block : BlocksAmong(*objects)) block->RefreshNoteFace();
    }
    if (m_Avatar) m_Avatar->RefreshNoteFaces();
}

void PuzzleBaseController::FreezeHorizontalMovement(const Objects& objects) {
    for (const Object* object : objects) {
        RigidBody* body = object ? object->Get<RigidBody>().Get() : nullptr;
        if (!body) continue;
        body->freezeX = body->freezeRotation = true;
        // The vertical stays free, so the object can still fall or float in its column.
        body->freezeY = false;
    }
}

void PuzzleBaseController::UnlockMovement(const Objects& objects) {
    for (Object* object : objects) {
        if (!object) continue;
        const auto block = object->Get<NoteObject>();
        const auto body = object->Get<RigidBody>();
        // Objects that aren't note blocks are always released, but blocks only if they are
        // movable, so one that sits in its slot isn't shaken loose.
        if (body && (!block || IsMovable(*block))) body->freezeX = body->freezeY = body->freezeRotation = false;
    }
}
