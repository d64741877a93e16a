/*
 * Small helpers beside or below a slot. SnapWatcher compares the slot's piece with the one it saw
 * last frame and tells its subclasses of the change, so the slot needn't know them. OneNoteEffect
 * watches its slot and the mode, and destroys itself.
 */
#include "game/puzzle/pieces/snap_helpers.h"

#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/snap_controller.h"

COMPONENT(SnapWatcher, Component)
COMPONENT(MuteNoteOnSnap, SnapWatcher)
COMPONENT(DisableCollisionsOnSnap, SnapWatcher, layerMaskToApply)
COMPONENT(OneNoteEffect, Component)

void SnapWatcher::OnFrame() {
    Object* piece = Get<SnapController>()->currentlySnapped;
    if (piece == m_CurrentlySnapped) return;
    // When one piece replaces another between two frames, the old one is restored before the new
    // one is changed. The saved layer has room for just one.
    if (m_CurrentlySnapped) OnGivenUp(*m_CurrentlySnapped);
    m_CurrentlySnapped = piece;
    if (piece) OnTaken(*piece);
}

void MuteNoteOnSnap::OnTaken(Object& piece) {
    if (const auto block = piece.Get<NoteObject>()) block->isMuted = true;
}

void MuteNoteOnSnap::OnGivenUp(Object& piece) {
    if (const auto block = piece.Get<NoteObject>()) block->isMuted = false;
}

void DisableCollisionsOnSnap::OnTaken(Object& piece) {
    // Must be read before the next line overwrites it.
    m_CurrentlySnappedLayerMask = piece.PhysicsLayer();
    piece.SetLayer(Layer::Named(layerMaskToApply));
}

// A finger that has taken it out has given it a layer of its own.
void DisableCollisionsOnSnap::OnGivenUp(Object& piece) {
    if (piece.PhysicsLayer() == Layer::Named(layerMaskToApply)) piece.SetLayer(m_CurrentlySnappedLayerMask);
}

void OneNoteEffect::OnStart() { parrentController = Owner().GetInParents<SnapController>(); }

void OneNoteEffect::OnFrame() {
    const auto builder = PuzzleBaseController::Instance();
    // Also goes when there is no puzzle builder.
    if (!builder || !builder->IsOneByOneModeActivated() || parrentController->NoteAnswerConfirmed()) Owner().Destroy();
}
