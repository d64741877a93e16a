/*
 * Offers one operation for each button or key press of the concert and the on-screen keyboard, and
 * leads them to two private senders. Concert operations give SendStage a name and the performance
 * mode. Keyboard operations give SendKeyboard a screen and an action, from which it builds the
 * name and, outside practice, the row. The song, scale and key are read at the moment of sending,
 * so call an operation while the state it reports is still current.
 */
#pragma once

#include "game/analytics/events/event_family.h"

// The concert, and the keyboard on the screen.
class ConcertEvents : protected EventFamily {
public:
    void SendPerformancePlayButtonEvent(EPerformanceMode mode) { SendStage("PerformancePlay", mode); }
    void SendPerformancePauseButtonEvent(EPerformanceMode mode) { SendStage("PerformancePause", mode); }
    void SendPerformanceStopButtonEvent(EPerformanceMode mode) { SendStage("PerformanceStop", mode); }
    void SendPerformanceInfoButtonEvent(EPerformanceMode mode) { SendStage("PerformanceInfo", mode); }
    void SendPerformanceSequencerButtonEvent(EPerformanceMode mode) { SendStage("PerformanceSequencer", mode); }
    void SendPerformanceExitButtonEvent(EPerformanceMode mode) { SendStage("PerformanceExit", mode); }
    void SendPerformanceSoloBoxEvent(EPerformanceMode mode) { SendStage("PerformanceSoloBoxTap", mode); }
    void SendPerformanceSoloJumpEvent(EPerformanceMode mode) { SendStage("PerformanceSoloJumpTap", mode); }
    // The only concert operation that fills in instrument and mute; isMuted true is reported as
    // "Mute", false as "Unmute".
    void SendPerformanceNpcEvent(EPerformanceMode mode, Text instrument, bool isMuted);

    // ---- The puzzle's keyboard
    void SendPuzzlePianoKeyboardOpenEvent() { SendKeyboard("Puzzle", "PianoKeyboardOpen"); }
    void SendPuzzlePianoKeyboardCloseEvent() { SendKeyboard("Puzzle", "PianoKeyboardClose"); }
    void SendPuzzlePianoKeyboardToggleColorsOnEvent() { SendKeyboard("Puzzle", "PianoKeyboardToggleColorsOn"); }
    void SendPuzzlePianoKeyboardToggleColorsOffEvent() { SendKeyboard("Puzzle", "PianoKeyboardToggleColorsOff"); }
    void SendPuzzlePianoKeyboardToggleEffectsOnEvent() { SendKeyboard("Puzzle", "PianoKeyboardToggleEffectsOn"); }
    void SendPuzzlePianoKeyboardToggleEffectsOffEvent() { SendKeyboard("Puzzle", "PianoKeyboardToggleEffectsOff"); }
    // Key presses add the note and whether the key was enabled, so presses on disabled keys can be
    // reported as well.
    void SendPuzzlePianoKeyboardPressKeyEvent(Text note, bool isKeyEnabled) {
        SendKeyboard("Puzzle", "PianoKeyboardPressKey", note, isKeyEnabled);
    }
    // Differs from the piano key press only in the action text, which keeps MIDI input apart in
    // the event name while both share a row.
    void SendPuzzleMidiKeyboardPressKeyEvent(Text note, bool isKeyEnabled) {
        SendKeyboard("Puzzle", "MidiKeyboardPressKey", note, isKeyEnabled);
    }

    // ---- The concert's keyboard
    void SendConcertPianoKeyboardOpenEvent() { SendKeyboard("Concert", "PianoKeyboardOpen"); }
    void SendConcertPianoKeyboardCloseEvent() { SendKeyboard("Concert", "PianoKeyboardClose"); }
    void SendConcertPianoKeyboardToggleColorsOnEvent() { SendKeyboard("Concert", "PianoKeyboardToggleColorsOn"); }
    void SendConcertPianoKeyboardToggleColorsOffEvent() { SendKeyboard("Concert", "PianoKeyboardToggleColorsOff"); }
    void SendConcertPianoKeyboardToggleEffectsOnEvent() { SendKeyboard("Concert", "PianoKeyboardToggleEffectsOn"); }
    void SendConcertPianoKeyboardToggleEffectsOffEvent() { SendKeyboard("Concert", "PianoKeyboardToggleEffectsOff"); }
    void SendConcertPianoKeyboardPressKeyEvent(Text note, bool isKeyEnabled) {
        SendKeyboard("Concert", "PianoKeyboardPressKey", note, isKeyEnabled);
    }
    void SendConcertMidiKeyboardPressKeyEvent(Text note, bool isKeyEnabled) {
        SendKeyboard("Concert", "MidiKeyboardPressKey", note, isKeyEnabled);
    }

private:
    // The defaults leave instrument and mute empty, so a plain button needs only its name and
    // mode.
    void SendStage(Text name, EPerformanceMode mode, AnalyticsValue instrument = {}, AnalyticsValue isMuted = {});
    // Screen and action are separate because the screen also selects the row: "Puzzle" gives
    // PuzzleKeyboard_ outside practice.
    void SendKeyboard(Text screen, Text action, AnalyticsValue note = {}, AnalyticsValue isKeyEnabled = {});
};
