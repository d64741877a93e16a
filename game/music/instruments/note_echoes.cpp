/*
 * Passes a note on to the features registered as NoteEchoRow, after making the target's own scale
 * effect start afresh.
 */
#include "game/music/instruments/note_echoes.h"

#include "engine/objects/object.h"
#include "game/ui/behaviours/single_scale.h"

void NoteEchoes::ShowNotePlayEffect(Object* target) {
    if (target) {
        if (const auto scale = target->GetInChildren<SingleScale>()) {
            // Reset first, so a quick repeat doesn't build on a half-finished effect.
            scale->ResetScaling();
            scale->ScaleUp();
        }
    }
    for (const NoteEcho* row : NoteEchoRow::All()) {
        if (row->show) row->show(target);
    }
}

void NoteEchoes::UpdatePlayerProfile() {
    for (const NoteEcho* row : NoteEchoRow::All()) {
        if (row->count) row->count();
    }
}
