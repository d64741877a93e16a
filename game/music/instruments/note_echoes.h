#pragma once

class Object;

// What a note sets off in the game besides its sound.
namespace NoteEchoes {
void ShowNotePlayEffect(Object* target);  // as a scheduled note begins; the target may be none
void UpdatePlayerProfile();               // counts one note
}  // namespace NoteEchoes
