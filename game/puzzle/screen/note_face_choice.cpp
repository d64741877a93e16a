/*
 * Shows the saved kind of note face on three toggles and stores a new choice. The toggles follow
 * the save and not the click itself.
 */
#include "game/puzzle/screen/note_face_choice.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/save/save_manager.h"
#include "game/ui/styles/paper_button.h"

COMPONENT(NoteFaceChoice, Component, popUp, toggleNoteTypeSmiley, toggleNoteTypeLetter, toggleNoteTypeNumber, OnNoteTypeSmiley,
          OnNoteTypeLetter, OnNoteTypeNumber)

void NoteFaceChoice::Refresh() {
    const ENoteFaceType chosen = SaveManager::Instance()->NoteFaceType();
    // All three are compared with the same value, so no two can be chosen at once.
    toggleNoteTypeSmiley->SetChosen(chosen == ENoteFaceType::Smiley);
    toggleNoteTypeLetter->SetChosen(chosen == ENoteFaceType::NoteLetter);
    toggleNoteTypeNumber->SetChosen(chosen == ENoteFaceType::NoteNumber);
}

void NoteFaceChoice::Choose(ENoteFaceType type, EButtonType button) {
    AnalyticsManager::Instance()->SendButtonEvent(popUp, button);
    SaveManager::Instance()->SaveNoteFaceType(type);
    // Has to come after the save, because Refresh reads the choice back from there.
    Refresh();
}
