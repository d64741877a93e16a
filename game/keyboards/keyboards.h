#pragma once

// The piano and the pads of each scene, as others find them. What differs between the scenes is their KeyboardHost's.

#include "game/keyboards/drum_keyboard_manager.h"
#include "game/keyboards/piano_keyboard_manager.h"

class PuzzlePianoKeyboardManager : public SingletonComponent<PuzzlePianoKeyboardManager, PianoKeyboardManager> {};
class PuzzleDrumKeyboardManager : public SingletonComponent<PuzzleDrumKeyboardManager, DrumKeyboardManager> {};
class ConcertPianoKeyboardManager : public SingletonComponent<ConcertPianoKeyboardManager, PianoKeyboardManager> {};
class ConcertDrumKeyboardManager : public SingletonComponent<ConcertDrumKeyboardManager, DrumKeyboardManager> {};

VirtualInstrumentManager* ActiveKeyboard();   // of this scene; may be none
VirtualInstrumentManager* ShowingKeyboard();  // the same, while its panel is open
