/*
 * Registers the instruments of puzzles and concerts and finds the one in use. Callers must expect
 * null, since a scene may have no active instrument.
 */
#include "game/keyboards/keyboards.h"

COMPONENT(PuzzlePianoKeyboardManager, PianoKeyboardManager)
COMPONENT(PuzzleDrumKeyboardManager, DrumKeyboardManager)
COMPONENT(ConcertPianoKeyboardManager, PianoKeyboardManager)
COMPONENT(ConcertDrumKeyboardManager, DrumKeyboardManager)

VirtualInstrumentManager* ActiveKeyboard() {
    // The order matters only if several are active: puzzle before concert, and within each the
    // piano before the pads.
    VirtualInstrumentManager* const all[] = {PuzzlePianoKeyboardManager::Instance(), PuzzleDrumKeyboardManager::Instance(),
                                             ConcertPianoKeyboardManager::Instance(), ConcertDrumKeyboardManager::Instance()};
    for (VirtualInstrumentManager* keyboard : all) {
        if (keyboard && keyboard->IsActive()) return keyboard;
    }
    return nullptr;
}

VirtualInstrumentManager* ShowingKeyboard() {
    VirtualInstrumentManager* keyboard = ActiveKeyboard();
    return keyboard && keyboard->IsShowing() ? keyboard : nullptr;
}
