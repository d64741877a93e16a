/*
 * Runs an answer slot from catching a piece to fixing the answer. Pieces come in through
 * OnTriggerStay or Offer, which both ask WouldTake before Take, or straight through TakeBlock,
 * which judges length and notes. The held piece, its block and the verdict belong together, and
 * ReleaseSnappedObject clears all three. Once the answer is marked as confirmed, FixNoteOnConfirm
 * locks the block and moves one-by-one mode on. Beside that, OnFrame lets a slot ride on a wave,
 * and the last part changes its look and collider for one-by-one mode.
 */
#include "game/puzzle/pieces/snap_controller.h"

#include "engine/drawing/sprite_renderer.h"
#include "engine/physics/physics.h"
#include "game/analytics/analytics_manager.h"
#include "game/analytics/puzzle_analytics.h"
#include "game/core/context/tuner.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/floating_bird_behaviour.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/snap_guide_controller.h"
#include "game/puzzle/pieces/snap_guide_sprite.h"
#include "game/puzzle/pieces/unstable_chord_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/melody/button_one_by_one_mode.h"
#include "game/puzzle/types/river/sprite_water.h"
#include "game/puzzle/types/river/water_physics.h"

COMPONENT(SnapController, Component, snapGuideEffect, snapGuideSprite, snapRenderer, sprites, spritesThick, spritesGrayed)

namespace {
constexpr float RivalReach = 1;  // around a piece's middle lie all slots that it can touch

bool AreSameNotes(const std::vector<Note>& held, const std::vector<Note>& wanted) {
    // Order doesn't matter. The sizes must be compared too, since only the held notes are looked
    // up: otherwise a held C would match a wanted C and E.
    return held.size() == wanted.size() &&
           std::ranges::all_of(held, [&](Note note) { return std::ranges::count(wanted, note) > 0; });
}

// A mode that mistakes have forced lasts for one right answer.
void GoOnInOneByOneMode(PuzzleBaseController& builder) {
    builder.GoToNextNote();
    const auto button = ButtonOneByOneMode::Instance();
    // Without a button, or where the mode wasn't forced, it is left as it is.
    if (!button || !button->IsOneByOneForced()) return;
    button->SetIsOneByOneForced(false);
    button->OnClickForced();
    AnalyticsManager::Instance()->SendPuzzleOneByOneDisabledEvent(true);
}
}  // namespace

std::optional<size_t> IndexOfNoteLength(float lengthMultiplier) {
    // An exact comparison works because all three are powers of two, which a float holds exactly.
    // 0.25 gives 2, and 0.75 gives none.
    constexpr std::array lengths{1.f, 0.5f, 0.25f};
    const auto found = std::ranges::find(lengths, lengthMultiplier);
    return found == lengths.end() ? std::nullopt : std::optional<size_t>(found - lengths.begin());
}

void SnapController::OnCreate() {
    if (!snapGuideEffect) snapGuideEffect = Owner().GetInChildren<SnapGuideController>();
    if (!snapGuideSprite) snapGuideSprite = Owner().GetInChildren<SnapGuideSprite>();
    DisableGraySprites();
}

void SnapController::OnStart() {
    // Only asks for a wave here. OnFrame fetches it.
    if (IsRiverPuzzleKind() && Tuner::Instance()->IsRiverPuzzleNoteSlots()) m_IsSetWaterSprite = true;
}

void SnapController::OnFrame() {
    // The request is used up at once, so the wave is fetched a single time. A slot that already
    // has one keeps it, along with the height that it started from.
    if (std::exchange(m_IsSetWaterSprite, false) && !m_CurrentWaterSprite) {
        m_CurrentWaterSprite = WaterPhysics::Instance()->GetWaterSprite();
        m_StartPosY = Owner().Position().y;
    }
    // A slot without a wave needs no frames and switches itself off, until SetIsSetWaterSprite
    // switches it on again.
    if (!m_CurrentWaterSprite) return SetOn(false);
    // Counted from the starting height, so that offsets don't pile up: a start of 2 and an offset
    // of 0.3 give 2.3, however many frames have passed.
    Owner().SetPositionXY({Owner().Position().x, m_StartPosY + m_CurrentWaterSprite->CurrentOffsetY()});
}

// Has to ask for as long as they touch, not just on entry: a piece that isn't free when it arrives
// can become free while it lies here. The costlier search for rivals comes last.
void SnapController::OnTriggerStay(Collider& other) {
    if (currentlySnapped) return;
    const auto piece = other.Get<Grabbable>();
    if (piece && !piece->snappedTo && WouldTake(*piece) && IsNearestTaker(*piece, other)) Take(*piece);
}

void SnapController::OnTriggerExit(Collider& other) {
    if (currentlySnapped != &other.Owner() || !IsBirdieReady()) return;
    // A free piece that slips out of the trigger stays snapped. Only one that is no longer free,
    // such as one being dragged away, gives up the slot.
    if (Grabbable* piece = other.Get<Grabbable>(); !piece->IsFree()) ReleaseSnappedObject(piece);
}

// ---- What it wants

Note SnapController::GetCorrectNote(int index) const {
    // A negative index gives Z as well.
    return index >= 0 && index < std::ssize(m_CorrectNotes) ? m_CorrectNotes[index] : Note::Z;
}

void SnapController::SetSnapGridLength(float lengthMultiplier) {
    // Must be set before ShowOutline, which picks the sprite by it. A length without a sprite
    // leaves the outline as it was, but the collider still gets that width.
    m_CorrectLength = lengthMultiplier;
    ShowOutline(sprites);
    if (const auto box = Get<BoxCollider>()) box->size.x = lengthMultiplier;
}

float SnapController::GetSnapGridColliderWidth() const { return Get<BoxCollider>()->size.x; }

void SnapController::ShowSnapGrid(bool enable) { snapRenderer->SetOn(enable); }

bool SnapController::IsVisibleSnapGrid() const { return snapRenderer->IsOn(); }

void SnapController::SetIsSetWaterSprite(bool isSet) {
    m_IsSetWaterSprite = isSet;
    // OnFrame may have switched the component off, and then the request would never be seen.
    SetOn(true);
}

void SnapController::ShowOutline(const std::vector<Asset<Sprite>>& byLength) {
    if (const auto index = IndexOfNoteLength(m_CorrectLength); index && *index < byLength.size())
        snapRenderer->sprite = byLength[*index];
}

// ---- What it holds

bool SnapController::IsBirdieReady() {
    const auto bird = BirdieController::Instance();
    const auto builder = PuzzleBaseController::Instance();
    // A bird that isn't ready doesn't hold things up during its intro or in the end scenario.
    // Without a bird the answer is no.
    return bird && (bird->IsReady() || !bird->IsIntroFinished() || (builder && builder->IsPuzzleEndScenario()));
}

// Asked for rivals too, by IsNearestTaker, so a yes here doesn't yet mean that the piece ends up
// in this slot.
bool SnapController::WouldTake(Grabbable& piece) const {
    if (currentlySnapped || !piece.touched || !piece.IsFree() || !piece.snappable || !IsBirdieReady()) return false;
    if (piece.FallingNoteScript() && piece.FallingNoteScript()->IsStunned()) return false;
    if (const auto unstable = piece.Get<UnstableChordController>(); unstable && unstable->IsActive()) return false;
    // Only blocks are measured. A piece without a NoteObject passes this test, and Take counts it
    // as wrong later.
    if (const auto block = piece.Get<NoteObject>(); block && !Fits(*block)) return false;
    // In a river without slots it only keeps a settled block in its place, and must not catch that one's neighbour.
    if (IsRiverPuzzleKind() && !Tuner::Instance()->IsRiverPuzzleNoteSlots() && !piece.IsDisabled()) return false;

    const auto builder = PuzzleBaseController::Instance();
    if (!builder) return true;
    if (IsPuzzleKind(ELevelType::Interval) && !builder->IsAboveFixedNotes(piece.Owner())) return false;
    return !builder->IsSnapSlotObstructed(Owner(), Get<BoxCollider>()->size, &piece);
}

bool SnapController::Fits(const NoteObject& block) const {
    // Shorter blocks fit: 0.5 goes into a slot of 1, although TakeBlock will call it wrong, while
    // 1 doesn't go into 0.5. A correct length of 0 or less admits any length. A block without
    // notes never fits.
    return !block.noteGroup.notes.empty() && (m_CorrectLength <= 0 || block.NoteLengthMultiplier() <= m_CorrectLength);
}

bool SnapController::IsBarredBy(const NoteObject& block) {
    const Vector2 place = block.Owner().Position().XY();
    // The search reaches half the block's width around its middle, so a block 1 wide finds slots
    // up to 0.5 away.
    return std::ranges::any_of(Physics::AllAt(place, LayerMask::Of({"Default"}), block.GetNoteBlockWidth() / 2),
                               [&](Collider* other) {
                                   const auto slot = other->Get<SnapController>();
                                   return slot && slot->IsGridSlotEmpty() && !slot->Fits(block);
                               });
}

// A piece that is let go between two slots belongs to the one that it covers more.
bool SnapController::IsNearestTaker(Grabbable& piece, const Collider& pieceCollider) const {
    const Vector2 middle = piece.Owner().Position().XY();
    const auto distanceOf = [&](const Component& slot) { return Distance(slot.Owner().Position().XY(), middle); };
    // A rival counts only if it is nearer, touches the piece and would take it, so a full or too
    // narrow neighbour doesn't stand in the way. At distances of 0.3 and 0.4 the second slot
    // yields. At equal distances neither does, and the slot that is asked first gets the piece.
    return std::ranges::none_of(Physics::AllAt(middle, {1u << Owner().PhysicsLayer().index}, RivalReach), [&](Collider* other) {
        const auto rival = other->Get<SnapController>();
        return rival && distanceOf(*rival) < distanceOf(*this) && other->Bounds().Overlaps(pieceCollider.Bounds()) &&
               rival->WouldTake(piece);
    });
}

bool SnapController::Offer(Grabbable& piece, Vector2 place) {
    // The first willing slot at the place wins, without a comparison of distances. A full slot
    // refuses, so a piece isn't offered back to the one that holds it.
    for (Collider* collider : Physics::AllAt(place, LayerMask::Of({"Default"}))) {
        const auto slot = collider->Get<SnapController>();
        if (!slot || !slot->WouldTake(piece)) continue;
        // The old slot has to let go before the new one takes over, or it would go on pointing at
        // a piece that lies elsewhere.
        if (piece.snappedTo) piece.snappedTo->Get<SnapController>()->ReleaseSnappedObject();
        slot->Take(piece);
        return true;
    }
    return false;
}

void SnapController::Take(Grabbable& piece) {
    if (const auto block = piece.Get<NoteObject>()) {
        TakeBlock(*block);
    } else {
        // Without notes there is nothing to judge, so such a piece is never the right answer.
        m_IsCorrectNote = false;
        SnapObjectToSlot(piece.Owner());
    }
    // Only snaps that go through Take are counted. Direct calls of TakeBlock or SnapObjectToSlot
    // aren't.
    PuzzleAnalytics::Instance()->AddNoteSnap();
}

void SnapController::TakeBlock(NoteObject& block) {
    m_CurrentNoteObject = &block;
    // Stricter than Fits: the length must match exactly, unless the slot wants none in particular.
    const bool isRightLength = m_CorrectLength <= 0 || block.NoteLengthMultiplier() == m_CorrectLength;
    m_IsCorrectNote = isRightLength && AreSameNotes(block.noteGroup.notes, m_CorrectNotes);
    // WouldTake refuses untouched pieces. A block that was put here by code would otherwise not be
    // taken again after a release.
    block.GetGrabbable()->touched = true;
    SnapObjectToSlot(block.Owner());
}

void SnapController::SnapObjectToSlot(Object& piece) {
    // Both sides of the link are set together: the piece knows its slot and the slot its piece.
    // The verdict isn't touched, so callers settle it first.
    piece.Get<Grabbable>()->SnapTo(&Owner());
    currentlySnapped = &piece;
}

void SnapController::ReleaseSnappedObject() {
    // An empty slot passes null, which still clears the block and the verdict.
    ReleaseSnappedObject(currentlySnapped ? currentlySnapped->Get<Grabbable>().Get() : nullptr);
}

void SnapController::ReleaseSnappedObject(Grabbable* grabbable) {
    if (grabbable) grabbable->ReleaseSnap();
    currentlySnapped = nullptr;
    m_CurrentNoteObject = nullptr;
    m_IsCorrectNote = false;
}

NoteObject* SnapController::CurrentNoteObject() const {
    const PuzzleNotePillarController* pillar = PillarController();
    // On a pillar the block is whichever one the pillar has selected, so it can change without any
    // snapping.
    return pillar ? pillar->CurrentlySelectedNote() : m_CurrentNoteObject.Get();
}

bool SnapController::IsHoldingEmptyNote() const { return CurrentNoteObject() && CurrentNoteObject()->IsEmptyNote(); }

bool SnapController::IsSnappedGrabbableDisabled() const {
    return currentlySnapped && currentlySnapped->Get<Grabbable>()->IsDisabled();
}

void SnapController::SetGrabbableDisabled() {
    if (currentlySnapped) currentlySnapped->Get<Grabbable>()->SetIsDisabled(true);
}

PuzzleNotePillarController* SnapController::PillarController() const {
    return Owner().GetInParents<PuzzleNotePillarController>();
}

// ---- When the bird has landed on it

void SnapController::FixNoteOnConfirm() {
    NoteObject* block = CurrentNoteObject();
    PuzzleNotePillarController* pillar = PillarController();
    const bool isPillarOpen = pillar && !pillar->IsPillarDisabled() && !pillar->IsPillarMovementDisabled();
    // Needs SetNoteAnswerConfirmed(true) beforehand. A fixed block ends it here, so a second call
    // on a plain slot can't skip a note in one-by-one mode. An open pillar goes on even if its
    // block is fixed, since the pillar itself must still be locked.
    if (!m_NoteAnswerConfirmed || !block || (block->IsFixed() && !isPillarOpen)) return;
    block->SetIsFixed(true);
    ShowSnapGrid(false);
    if (pillar) {
        pillar->DisableMovement();
        pillar->SetPillarSolved();
    }
    const auto builder = PuzzleBaseController::Instance();
    if (!builder) return;
    if (!pillar) builder->ReplaceSnapGuideEffect(snapGuideEffect, block->snapGuideController);
    if (builder->IsOneByOneModeActivated()) GoOnInOneByOneMode(*builder);
}

void SnapController::UpdateNoteColor() {
    if (m_IsCorrectNote && m_CurrentNoteObject) m_CurrentNoteObject->ShowCorrectNoteColor();
}

// ---- One-by-one mode

void SnapController::DisableSlot() {
    ChangeSpriteToDisabled();
    // River slots keep their collider and their piece, and only change their look.
    if (const auto box = Get<BoxCollider>(); box && !IsRiverPuzzleKind()) {
        // The piece is remembered first, because the release clears currentlySnapped. A piece that
        // can float is then sent off, so it doesn't stay behind in a closed slot.
        if (Object* piece = currentlySnapped) {
            ReleaseSnappedObject();
            if (const auto floater = piece->Get<FloatingBirdBehaviour>()) floater->SetFloatingTarget();
        }
        box->SetOn(false);
    }
    if (PuzzleNotePillarController* pillar = PillarController()) pillar->DisablePillar();
    m_SnapObjectDisabled = true;
}

void SnapController::EnableSlot() {
    DisableGraySprites();
    ShowOutline(sprites);
    // A slot whose answer is confirmed stays without an outline.
    ShowSnapGrid(!m_NoteAnswerConfirmed);
    if (snapGuideSprite) snapGuideSprite->SetInitialGridColor();
    if (const auto box = Get<BoxCollider>()) box->SetOn(true);
    PuzzleNotePillarController* pillar = PillarController();
    // Only a pillar that DisableSlot has shut is opened again. The flag is cleared even where
    // there is no pillar.
    if (std::exchange(m_SnapObjectDisabled, false) && pillar) pillar->EnablePillar();
}

void SnapController::ChangeGridColorAndPulse() {
    ChangeSpriteToThick();
    if (snapGuideSprite) snapGuideSprite->SetToGreen();
    DoPulse();
}

void SnapController::ChangeSpriteToThick() { ShowOutline(spritesThick); }

void SnapController::ChangeSpriteToDisabled() {
    ShowSnapGrid(false);
    // Clears any gray sprite of an earlier length, so that at most one shows.
    DisableGraySprites();
    if (const auto index = IndexOfNoteLength(m_CorrectLength); index && *index < spritesGrayed.size())
        spritesGrayed[*index]->SetOn(true);
    if (PuzzleNotePillarController* pillar = PillarController())
        pillar->SetPillarColor(TunerPuzzles::Instance()->oneByOneDisabledAlpha);
}

void SnapController::DisableGraySprites() {
    for (const Ref<SpriteRenderer>& gray : spritesGrayed) gray->SetOn(false);
}

void SnapController::DoPulse() {
    // Ends a pulse that is still running, or two would set the same scale in turn.
    StopRoutines();
    if (snapGuideEffect) Start(*this, snapGuideEffect->Pulse(this));
}

void SnapController::ShowArrow() {
    if (snapGuideEffect) snapGuideEffect->ShowArrow();
}
