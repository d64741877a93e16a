/*
 * Keeps a block's notes with its neutral and empty marks, and draws from them. SetNote and
 * SetIsNeutralColor redraw the face, while the colour is a separate step through SetSingleColor.
 * Grabbing, water and pillar work is handed to other components, many of which may be absent, so
 * most methods check for them first. An empty note ignores colours and highlights.
 */
#include "game/puzzle/pieces/note_object.h"

#include "engine/drawing/sorting_group.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/physics/physics.h"
#include "game/core/context/layer_utils.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/theory/note_manager.h"
#include "game/puzzle/pieces/falling_note_behaviour.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_block_look.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_note_pillar_collider.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/snap_guide_controller.h"
#include "game/puzzle/types/river/interacts_with_water.h"
#include "game/ui/behaviours/color_fades.h"
#include "game/ui/behaviours/linear_transform.h"
#include "game/ui/behaviours/params.h"
#include "game/ui/behaviours/swaying.h"

// What it is, how it looks and moves. When it sounds stands in note_object_sounds.cpp.
COMPONENT(NoteObject, NoteBaseObject, smoothColors, neutralColorLines, playOnEnable, tapVolume, cooldownTime,
          isIntroCollisionSound, isIgnoreCollision, enableNoteCollisionSounds, enableGroundCollisionSounds, isPuzzleNoteBlock,
          snapGuideController)

void NoteObject::OnCreate() {
    // Grabs reach SetGrabbed this way, which passes them on to the pillar.
    if (Grabbable* grabbable = GetGrabbable()) grabbable->onSetGrabbed.Add(this, &NoteObject::SetGrabbed);
}

void NoteObject::OnEnable() {
    // Outside a puzzle no mover is stopped and nothing sounds.
    if (!SceneLauncher::IsPuzzle()) return;
    if (const auto mover = Get<LinearLocalTransform>()) mover->Deactivate();
    if (const auto falling = Get<FallingNoteBehaviour>()) falling->Deactivate();
    if (const auto upright = Get<RotateToStraightAndHold>()) upright->Deactivate();
    if (playOnEnable) Play();
}

void NoteObject::OnReset() {
    NoteBaseObject::OnReset();
    // Public settings such as playOnEnable and tapVolume keep their values.
    noteGroup = {};
    m_Cooldowns.clear();
    m_PillarController = nullptr;
    m_JokerNoteValue = 0;
    m_IsNeutralColor = m_IsEmptyNote = m_IsJokerNote = m_IsDisabled = false;
}

// Undoes StandUpToHeldBlock once the held block moves away.
void NoteObject::OnContactEnd(const Contact& contact) {
    Grabbable* grabbable = PushedByHeldBlock(contact);
    if (!grabbable) return;
    grabbable->FreezeNothing();
    if (RotateToStraightAndHold* upright = grabbable->UprightHold()) upright->Deactivate();
}

// While a held block pushes a loose one, the loose one may not turn and is brought upright.
void NoteObject::StandUpToHeldBlock(const Contact& contact) {
    Grabbable* grabbable = PushedByHeldBlock(contact);
    if (!grabbable) return;
    grabbable->FreezeRotation();
    if (RotateToStraightAndHold* upright = grabbable->UprightHold()) upright->Activate();
}

Grabbable* NoteObject::PushedByHeldBlock(const Contact& contact) const {
    Grabbable* own = GetGrabbable();
    const auto other = contact.OtherObject().Get<Grabbable>();
    // A block that is held, snapped or fixed itself is not loose. Null also comes back where
    // either side has no Grabbable or the other is not held.
    const bool isLoose = own && own->IsFree() && !own->snappedTo && !own->isFixed;
    return isLoose && other && !other->IsFree() ? own : nullptr;
}

// ---- What it is

void NoteObject::SetNote(Note note) { SetNote(NoteGroup{{note}}); }

void NoteObject::SetNote(const NoteGroup& group) {
    noteGroup = group;
    // Redraws a neutral block too; RefreshNoteFace would skip it.
    RefreshNoteFaceAfterDisable();
}

void NoteObject::SetAsEmptyNote(bool isFixedObject) {
    // Lifted for a moment, because SetSingleColor does nothing for an empty note and a second call
    // would leave the colour as it was. The mark is set again only after painting.
    m_IsEmptyNote = false;
    SetSingleColor(NoteManager::Instance()->scaleColorEmpty);
    m_IsNeutralColor = false;
    m_IsEmptyNote = true;
    Owner().SetLayer(LayerUtils::Ids().emptyNote);
    if (look) look->ShowRest();
    if (isFixedObject) SetAsFixedWaterNote();
}

// ---- Colour and face

void NoteObject::SetIsNeutralColor(bool isNeutral) {
    m_IsNeutralColor = isNeutral;
    RefreshNoteFaceAfterDisable();
}

void NoteObject::SetNeutralColor() {
    const NoteManager& notes = *NoteManager::Instance();
    SetSingleColor(IsRiverPuzzleKind() ? notes.riverColorNeutral : notes.scaleColorNeutral);
    SetIsNeutralColor(true);
}

void NoteObject::SetCorrectColor() {
    // ShowCorrectNoteColor leaves at once unless the block is neutral, so the mark is set first
    // and a block already in colour flashes again. An empty note still does nothing.
    m_IsNeutralColor = true;
    ShowCorrectNoteColor();
}

void NoteObject::ShowCorrectNoteColor() {
    if (!m_IsNeutralColor || m_IsEmptyNote) return;
    RefreshColor();
    // The last paper is the highest note's, and the rising note takes its colour. RefreshColor has
    // to come first, or this could be the neutral one.
    if (look && !smoothColors.empty()) look->ShowFound(smoothColors.back()->Get<SpriteRenderer>()->color);
    HighlightSprite();
    // Clears the mark and redraws the face, which now may show the note.
    SetIsNeutralColor(false);
}

void NoteObject::RefreshColor() {
    // The river uses the base colours of the notes, other puzzles those of the scale.
    if (!IsRiverPuzzleKind()) return UpdateNoteColor();
    SetSingleColor(NoteManager::Instance()->GetBaseNoteColor(GetNote()));
}

void NoteObject::UpdateNoteColor() { SetSingleColor(NoteManager::Instance()->GetScaleNoteColor(GetNote())); }

void NoteObject::SetSingleColor(Color color) {
    if (m_IsEmptyNote) return;
    for (const Ref<SmoothSpriteColor>& paper : smoothColors) paper->SetMainColor(color);
}

void NoteObject::ShowNeutralColorLines(bool enable) {
    for (const Ref<SpriteRenderer>& line : neutralColorLines) line->SetOn(enable);
}

void NoteObject::RefreshNoteFace() {
    if (!m_IsNeutralColor) RefreshNoteFaceAfterDisable();
}

void NoteObject::RefreshNoteFaceAfterDisable() {
    ShowCorrectNoteFace(noteGroup, {.isNeutralColor = m_IsNeutralColor, .isEmptyNote = m_IsEmptyNote});
}

void NoteObject::HighlightSprite() {
    if (m_IsEmptyNote) return;
    for (const Ref<SmoothSpriteColor>& paper : smoothColors) paper->Highlight();
    // Starts the glow and the singing face along with the papers' highlight.
    if (look) look->Sing();
}

void NoteObject::ResetHighlight() {
    for (const Ref<SmoothSpriteColor>& paper : smoothColors) paper->ResetHighlight();
    if (look) look->Hush();
}

void NoteObject::SetNoteDrawOrderVersusPlayer(bool isNotesInFront) {
    // Under water the block keeps the layer it has.
    if (WaterInteraction() && WaterInteraction()->IsSubmerged()) return;
    Get<SortingGroup>()->layer = isNotesInFront ? SortingLayerParam::Middleground_05 : SortingLayerParam::Middleground_03;
}

// ---- Movement

void NoteObject::SetGrabbed(Object* grabbedBy) {
    // Only a block on a pillar has anything to do here.
    if (m_PillarController) m_PillarController->colliderLogic->OnColliderTouchDown(grabbedBy);
}

Grabbable* NoteObject::GetGrabbable() const { return Get<Grabbable>(); }

bool NoteObject::IsFixed() const { return GetGrabbable() && GetGrabbable()->isFixed; }

void NoteObject::SetIsFixed(bool isFixed) {
    // Needs a Grabbable, unlike IsFixed, which answers false without one.
    Grabbable& grabbable = *Get<Grabbable>();
    // Let go first, so that a fixed block is not still in someone's hand.
    if (isFixed) grabbable.SetFree();
    grabbable.isFixed = isFixed;
}

bool NoteObject::IsTouchInteractionDisabled() const { return GetGrabbable() && GetGrabbable()->IsDisabled(); }

Object* NoteObject::SnappedTo() const { return GetGrabbable() ? GetGrabbable()->snappedTo.Get() : nullptr; }

void NoteObject::PrepareMovementForSoloJumps() {
    if (GetGrabbable()) GetGrabbable()->PrepareMovementForSoloJumps();  // a rest too: the answer is read from left to right
}

void NoteObject::SetMovementForSoloJumps(bool enable) {
    // Rests are left out here, though they take part in the preparation above.
    if (!m_IsEmptyNote && GetGrabbable()) GetGrabbable()->SetMovementForSoloJumps(enable);
}

void NoteObject::FreezeAllMovement() {
    FreezeHorizontalMovement();
    // Must come after the call above, which sets freezeY to false.
    Get<RigidBody>()->freezeY = true;
}

// Leaves only up and down: a dynamic body with its sideways movement and its rotation frozen.
void NoteObject::FreezeHorizontalMovement() {
    RigidBody& body = *Get<RigidBody>();
    body.type = EBodyType::Dynamic;
    body.freezeX = body.freezeRotation = true;
    body.freezeY = false;
}

// ---- In the river

InteractsWithWater* NoteObject::WaterInteraction() const { return Get<InteractsWithWater>(); }

bool NoteObject::IsFixedWaterBlock() const { return WaterInteraction() && WaterInteraction()->IsFixedNoteBlock(); }

void NoteObject::SetAsFixedWaterNote() {
    if (InteractsWithWater* water = WaterInteraction()) water->SetAsFixedNote();
}

// Floating and following the water's sprite exclude each other. Enabled, the block leaves the
// sprite, gives up its touch jump and may move up and down; disabled, it follows the sprite again
// and its body is frozen entirely. Blocks that are not fixed in water are untouched.
void NoteObject::EnableFixedWaterNoteFloat(bool enable) {
    if (!IsFixedWaterBlock()) return;
    WaterInteraction()->SetIsFixedFollowWaterSprite(!enable);
    if (!enable) return FreezeAllMovement();
    WaterInteraction()->SetIsFixedTouchJump(false);
    FreezeHorizontalMovement();
}

void NoteObject::WaterBlockInteraction() {
    // A rest in the water does not react to touch.
    if (IsFixedWaterBlock() && !m_IsEmptyNote) WaterInteraction()->TouchInteraction();
}

// ---- On a pillar

PuzzleNotePillarController* NoteObject::PillarController() const { return m_PillarController; }

// The pointer set here also decides how NoteBlockLook judges the block as held or pinned; OnReset
// clears it.
void NoteObject::SetPillarController(PuzzleNotePillarController* pillar) { m_PillarController = pillar; }
