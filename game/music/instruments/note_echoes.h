#pragma once

#include "game/core/util/table_row.h"

class Object;

// What a note sets off in the game besides its sound: one feature's share. Either may be left out.
struct NoteEcho {
    void (*show)(Object* target) = nullptr;  // as a scheduled note begins; the target may be none
    void (*count)() = nullptr;               // at each note
};

// It stands in the feature's own .cpp, in an unnamed namespace:
//     const NoteEchoRow echo({.show = ShowSparks});
using NoteEchoRow = TableRow<NoteEcho>;

namespace NoteEchoes {
void ShowNotePlayEffect(Object* target);
void UpdatePlayerProfile();
}  // namespace NoteEchoes
