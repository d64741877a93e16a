/*
 * Gives each toggle a handler that passes its face and its analytics button to one shared method,
 * and brings the toggles up to date whenever the component is enabled.
 */
#pragma once

#include "engine/objects/component.h"
#include "game/types/analytics_types.h"
#include "game/types/core_types.h"

class PaperChoice;

// Chooses what note blocks wear: faces, letters or numbers. Template "note_faces".
class NoteFaceChoice : public Component {
public:
    EPopUpType popUp{};  // on which it lies
    // Refresh uses all three without a check, so none may be unset.
    Ref<PaperChoice> toggleNoteTypeSmiley, toggleNoteTypeLetter, toggleNoteTypeNumber;

    void OnNoteTypeSmiley() { Choose(ENoteFaceType::Smiley, EButtonType::SettingsNoteTypeSmiley); }
    void OnNoteTypeLetter() { Choose(ENoteFaceType::NoteLetter, EButtonType::SettingsNoteTypeLetter); }
    void OnNoteTypeNumber() { Choose(ENoteFaceType::NoteNumber, EButtonType::SettingsNoteTypeNumber); }
    void Refresh();

protected:
    // The saved choice may have changed while this was disabled.
    void OnEnable() override { Refresh(); }

private:
    void Choose(ENoteFaceType type, EButtonType button);
};
