#pragma once

#include "engine/objects/component.h"
#include "game/music/theory/note.h"
#include "game/types/core_types.h"

struct MidiKeyNoteValue {
    int noteValue = 0;           // a MIDI key
    Note noteSymbol = Note::C1;  // and the note that it plays
};

// In puzzles and concerts, lets every MIDI keyboard play the on-screen piano or drum pads as fingers would.
class MidiManager : public SingletonComponent<MidiManager> {
public:
    MidiKeyNoteValue midiKeyNoteCommonConvention;
    bool enableMidiFeature = true;
    float constantMidiRefreshTime = 1;  // real seconds between two looks for new keyboards
    bool enableMidiRefresh = true;
    bool enableConstantMidiRefresh = true;  // false: one look for each scene and puzzle
    bool enableMidiDebugOutput = false;     // shows keyboards and notes over the game

    Note CommonCoventionNote() const { return midiKeyNoteCommonConvention.noteSymbol; }
    const std::vector<std::string>& ConnectedKeyboards() const { return m_Keyboards; }

    // A level calls both between two puzzles.
    void OnSceneStartLoading(ESceneType sceneType);
    void OnSceneFinishedLoading();

    void OnNoteEvent(int key, bool isNoteDown);
    void ResetPianoKeys();  // lets go of all that is held on the open instrument

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void RefreshMidiConnections();

    std::vector<std::string> m_Keyboards;
    float m_MidiRefreshTimer = 0;
    bool m_IsForceMidiRefresh = false;
};
