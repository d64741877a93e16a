/*
 * Colours the bands of a block, either each by its own note or all alike, and switches the neutral
 * lines to match.
 */
#include "game/puzzle/pieces/note_band_object.h"

#include "game/music/theory/note_manager.h"
#include "game/ui/behaviours/color_fades.h"

COMPONENT(NoteBandObject, NoteObject)

void NoteBandObject::RefreshColor() {
    ShowNeutralColorLines(false);
    PaintBands(smoothColors, noteGroup);
}

void NoteBandObject::SetSingleColor(Color color) {
    ShowNeutralColorLines(true);
    for (const Ref<SmoothSpriteColor>& band : smoothColors) band->SetMainColor(color);
}

void NoteBandObject::PaintBands(std::span<const Ref<SmoothSpriteColor>> bands, const NoteGroup& group) {
    // Sorted as a copy, so the group keeps its own order.
    std::vector<Note> rising = group.notes;
    std::ranges::sort(rising);
    // With three bands and two notes, the third band keeps its colour.
    for (size_t index = 0; index < std::min(bands.size(), rising.size()); ++index)
        bands[index]->SetMainColor(NoteManager::Instance()->GetScaleNoteColor(rising[index]));
}
