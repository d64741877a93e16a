/*
 * Writes the connected keyboards, the state of MIDI and the latest notes into text fields. Notes
 * arrive through callbacks set in OnStart, while names and errors are asked for on each frame.
 */
#include "engine/input/midi.h"
#include "engine/interface/text.h"
#include "game/keyboards/midi_manager.h"

// For developers, with the MidiManager's enableMidiDebugOutput: shows the keyboards and their last notes.
class Debug_MidiConnection : public SingletonComponent<Debug_MidiConnection> {
public:
    Ref<Text> textConnectionStatus, textMidiInstruments, textErrorMessage;
    std::vector<Ref<Text>> textNoteEvents;

protected:
    void OnStart() override {
        Midi::OnNoteOn().Add(this, [this](const MidiNote& note) { AddNoteEvent(Join("Note On: ", note.key)); });
        Midi::OnNoteOff().Add(this, [this](const MidiNote& note) { AddNoteEvent(Join("Note Off: ", note.key)); });
    }

    void OnFrame() override {
        std::string names;
        for (const std::string& name : MidiManager::Instance()->ConnectedKeyboards()) names += (names.empty() ? "" : "\n") + name;
        textMidiInstruments->SetText(names);
        textConnectionStatus->SetText(names.empty() ? "no connection" : "connected");

        if (!Midi::IsInitialized()) return textErrorMessage->SetText("MIDI not initialized");
        if (!names.empty()) return textErrorMessage->SetText("");
        // An empty error leaves the text as it is, so the last message can be read until a
        // keyboard connects.
        if (const std::string error = Midi::TakeLastError(); !error.empty()) textErrorMessage->SetText(error);
    }

private:
    void AddNoteEvent(const std::string& line) {
        // When the lines are full, all are blanked and writing starts again at the top: with three
        // lines, the fourth note lands in the first.
        if (m_NoteEventIndex == textNoteEvents.size()) {
            for (const Ref<Text>& text : textNoteEvents) text->SetText("");
            m_NoteEventIndex = 0;
        }
        // Without any lines the index stays at 0, and this check prevents an access outside the
        // list.
        if (!textNoteEvents.empty()) textNoteEvents[m_NoteEventIndex++]->SetText(line);
    }

    size_t m_NoteEventIndex = 0;
};
COMPONENT(Debug_MidiConnection, Component, textConnectionStatus, textMidiInstruments, textErrorMessage, textNoteEvents)
