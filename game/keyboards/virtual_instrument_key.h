#pragma once

#include "engine/objects/component.h"
#include "game/music/theory/note.h"

class KeyLook;

enum class EPianoKeyType { White, Black };
enum class EPianoKeyTouchType { TouchScreen, Midi };

inline constexpr int WhiteKeysPerOctave = 7;

// A key of the piano, or a drum pad. It can be played before it has a look: a MIDI keyboard needs no open panel.
struct VirtualInstrumentKey {
    static constexpr int NoTouch = -1;

    Note note = Note::Z;
    EPianoKeyType keyType = EPianoKeyType::White;
    Rect place;                // x in white keys from the row's left end, y as a share of its height
    bool isScaleNote = false;  // only these sound and light up
    int colorIndex = -1;       // on the wheel of colours and signs
    Color colorEffectNeutral, colorEffectSelected;

    int touchId = NoTouch;
    EPianoKeyTouchType touchType = EPianoKeyTouchType::TouchScreen;
    bool isLit = false;        // by a touch or by a dictation
    float colorFadeTimer = 0;  // seconds until a dictation's light goes out; without any it stays
    Ref<KeyLook> look;

    static VirtualInstrumentKey White(int index);  // counted from C1
    bool IsTouchPressed() const { return touchId != NoTouch; }
};
