#pragma once

#include "game/analytics/events/event_family.h"

// The concert, and the keyboard on the screen.
class ConcertEvents : protected EventFamily {
public:
    void SendPerformancePlayButtonEvent(int songId, ESongDifficulty difficulty, ESongMode mode, EPerformanceMode performance) {
        SendStage("PerformancePlay", {songId, difficulty, mode, performance});
    }
    void SendPerformancePauseButtonEvent(int songId, ESongDifficulty difficulty, ESongMode mode, EPerformanceMode performance) {
        SendStage("PerformancePause", {songId, difficulty, mode, performance});
    }
    void SendPerformanceStopButtonEvent(int songId, ESongDifficulty difficulty, ESongMode mode, EPerformanceMode performance) {
        SendStage("PerformanceStop", {songId, difficulty, mode, performance});
    }
    void SendPerformanceInfoButtonEvent(int songId, ESongDifficulty difficulty, ESongMode mode, EPerformanceMode performance) {
        SendStage("PerformanceInfo", {songId, difficulty, mode, performance});
    }
    void SendPerformanceSequencerButtonEvent(int songId, ESongDifficulty difficulty, ESongMode mode,
                                             EPerformanceMode performance) {
        SendStage("PerformanceSequencer", {songId, difficulty, mode, performance});
    }
    void SendPerformanceExitButtonEvent(int songId, ESongDifficulty difficulty, ESongMode mode, EPerformanceMode performance) {
        SendStage("PerformanceExit", {songId, difficulty, mode, performance});
    }
    void SendPerformanceSoloBoxEvent(int songId, ESongDifficulty difficulty, ESongMode mode, EPerformanceMode performance) {
        SendStage("PerformanceSoloBoxTap", {songId, difficulty, mode, performance});
    }
    void SendPerformanceSoloJumpEvent(int songId, ESongDifficulty difficulty, ESongMode mode, EPerformanceMode performance) {
        SendStage("PerformanceSoloJumpTap", {songId, difficulty, mode, performance});
    }
    void SendPerformanceNpcEvent(int songId, ESongDifficulty difficulty, ESongMode mode, EPerformanceMode performance,
                                 Text instrument, bool isMuted);

    // ---- The puzzle's keyboard
    void SendPuzzlePianoKeyboardOpenEvent() { SendKeyboard("Puzzle", "PianoKeyboardOpen"); }
    void SendPuzzlePianoKeyboardCloseEvent() { SendKeyboard("Puzzle", "PianoKeyboardClose"); }
    void SendPuzzlePianoKeyboardToggleColorsOnEvent() { SendKeyboard("Puzzle", "PianoKeyboardToggleColorsOn"); }
    void SendPuzzlePianoKeyboardToggleColorsOffEvent() { SendKeyboard("Puzzle", "PianoKeyboardToggleColorsOff"); }
    void SendPuzzlePianoKeyboardToggleEffectsOnEvent() { SendKeyboard("Puzzle", "PianoKeyboardToggleEffectsOn"); }
    void SendPuzzlePianoKeyboardToggleEffectsOffEvent() { SendKeyboard("Puzzle", "PianoKeyboardToggleEffectsOff"); }
    void SendPuzzlePianoKeyboardPressKeyEvent(Text note, bool isKeyEnabled) {
        SendKeyboard("Puzzle", "PianoKeyboardPressKey", note, isKeyEnabled);
    }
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
    struct Stage {
        int songId;
        ESongDifficulty difficulty;
        ESongMode mode;
        EPerformanceMode performance;
    };

    void SendStage(Text name, const Stage& stage, AnalyticsValue instrument = {}, AnalyticsValue isMuted = {});
    void SendKeyboard(Text screen, Text action, AnalyticsValue note = {}, AnalyticsValue isKeyEnabled = {});
};
