/*
 * Turns the raw messages of connected keyboards into note events, once per frame. Connect opens a
 * port by name; BeginFrame empties the ports, drops the connections that are over and only then
 * raises the notes. Disconnecting or losing a keyboard merely sets a flag, so that the next
 * BeginFrame can still release the keys held on it. All of it shares one State per run, whose
 * system is the machine's, opened on demand, or the virtual one.
 */
#include "engine/input/midi.h"

#include <deque>
#include <set>

#include "engine/device/screen.h"
#include "engine/input/midi_system.h"

namespace {
constexpr uint8_t NoteOff = 0x80, NoteOn = 0x90;

using Messages = std::deque<std::vector<uint8_t>>;

struct VirtualPort : MidiPort {
    std::shared_ptr<Messages> messages = std::make_shared<Messages>();

    std::vector<uint8_t> NextMessage() override {
        if (messages->empty()) return {};
        auto message = std::move(messages->front());
        messages->pop_front();
        return message;
    }
};

struct VirtualSystem : MidiSystem {
    // Weak, since the port owns its queue: a keyboard that was plugged in but not opened, or whose
    // port is gone, has none, and Send drops its messages.
    std::map<std::string, std::weak_ptr<Messages>, std::less<>> keyboards;

    std::vector<std::string> Names() override {
        std::vector<std::string> names;
        for (const auto& keyboard : keyboards) names.push_back(keyboard.first);
        return names;
    }
    std::unique_ptr<MidiPort> Open(size_t index) override {
        auto port = std::make_unique<VirtualPort>();
        // The map's sorted order is also the numbering that Names gives out.
        std::next(keyboards.begin(), static_cast<int>(index))->second = port->messages;
        return port;
    }
};

struct Connection {
    std::string name;
    std::unique_ptr<MidiPort> port;
    std::set<std::pair<int, int>> keysDown;  // channel and key
    bool isWanted = true, isPulledOut = false;

    bool IsOver() const { return !isWanted || isPulledOut; }
};

struct State {
    bool mayOpenSystem = false;
    std::unique_ptr<MidiSystem> system;
    std::vector<std::string> names;
    std::vector<Connection> connections;
    std::string lastError;
    Event<MidiNote> onNoteOn, onNoteOff;
};
PerRun<State> midi;

bool Attempt(const std::function<void()>& call) {
    try {
        call();
        return true;
    } catch (const std::exception& error) {
        midi->lastError = error.what();
        return false;
    }
}

void CollectNotes(Connection& connection, std::vector<std::pair<bool, MidiNote>>& notes) {
    if (connection.IsOver()) {
        for (const auto& [channel, key] : connection.keysDown) notes.push_back({false, {key, 0, channel}});
        return;
    }
    for (std::vector<uint8_t> message; !(message = connection.port->NextMessage()).empty();) {
        const int kind = message[0] & 0xf0;
        // The upper half of the first byte is the kind, the lower the channel: {0x93, 60, 100} is
        // a note-on for key 60 on channel 3.
        if (message.size() != 3 || (kind != NoteOn && kind != NoteOff)) continue;
        const MidiNote note{message[1] & 0x7f, message[2] & 0x7f, message[0] & 0x0f};
        // By MIDI custom a note-on with velocity 0 is a note-off.
        const bool isOn = kind == NoteOn && note.velocity > 0;
        connection.keysDown.erase({note.channel, note.key});
        if (isOn) connection.keysDown.insert({note.channel, note.key});
        notes.push_back({isOn, note});
    }
}

VirtualSystem& Virtual() {
    // Replaces a machine system too. Clearing the flag below keeps IsInitialized from opening the
    // machine's over it.
    if (!dynamic_cast<VirtualSystem*>(midi->system.get())) midi->system = std::make_unique<VirtualSystem>();
    midi->mayOpenSystem = false;
    return static_cast<VirtualSystem&>(*midi->system);
}
}  // namespace

bool Midi::IsInitialized() {
    // The flag is taken down before the attempt, so a failure is not retried until UseSystem is
    // called again.
    if (std::exchange(midi->mayOpenSystem, false)) Attempt([] { midi->system = MidiSystem::OfThisMachine(); });
    return midi->system != nullptr;
}

void Midi::Refresh() {
    midi->names.clear();
    if (IsInitialized()) Attempt([] { midi->names = midi->system->Names(); });
    // If Names throws, the list stays empty and every connection counts as pulled out. A flag once
    // set stays, so a keyboard that returns needs a new Connect.
    for (Connection& connection : midi->connections) connection.isPulledOut |= !std::ranges::count(midi->names, connection.name);
}

const std::vector<std::string>& Midi::DeviceNames() { return midi->names; }

bool Midi::Connect(std::string_view name) {
    for (Connection& connection : midi->connections) {
        // A connection marked by DisconnectAll is still open until BeginFrame, so it is just taken
        // back, with its queue and held keys.
        if (connection.name == name && !connection.isPulledOut) return connection.isWanted = true;
    }
    return IsInitialized() && Attempt([name] {
               const auto names = midi->system->Names();  // the numbers shift when a keyboard comes or goes
               const auto found = std::ranges::find(names, name);
               if (found == names.end()) throw std::runtime_error(Join("no MIDI device is called ", name));
               midi->connections.push_back({*found, midi->system->Open(found - names.begin())});
           });
}

void Midi::DisconnectAll() {
    for (Connection& connection : midi->connections) connection.isWanted = false;
}

std::string Midi::TakeLastError() { return std::exchange(midi->lastError, ""); }
Event<MidiNote>& Midi::OnNoteOn() { return midi->onNoteOn; }
Event<MidiNote>& Midi::OnNoteOff() { return midi->onNoteOff; }
void Midi::UseSystem() { midi->mayOpenSystem = true; }

void Midi::Reconnect() {
    std::vector<std::string> wanted;
    for (Connection& connection : midi->connections) {
        if (!connection.IsOver()) wanted.push_back(connection.name);
        // Makes Connect pass over the old connection and open a new port, and makes BeginFrame
        // send its note-offs without reading its queue.
        connection.isPulledOut = true;
    }
    // Only now, since Connect appends to the vector that the loop above walks.
    for (const std::string& name : wanted) Connect(name);
}

void Midi::BeginFrame() {
    std::vector<std::pair<bool, MidiNote>> notes;  // collected first: handlers connect and disconnect
    for (Connection& connection : midi->connections) CollectNotes(connection, notes);
    std::erase_if(midi->connections, std::mem_fn(&Connection::IsOver));
    if (!notes.empty()) Screen::KeepAwake();
    for (const auto& [isOn, note] : notes) (isOn ? OnNoteOn() : OnNoteOff()).Raise(note);
}

void VirtualMidi::Plug(std::string_view name) { Virtual().keyboards[std::string(name)]; }
void VirtualMidi::Unplug(std::string_view name) { Virtual().keyboards.erase(std::string(name)); }

void VirtualMidi::Send(std::string_view name, std::vector<uint8_t> message) {
    const auto keyboard = Virtual().keyboards.find(name);
    if (keyboard == Virtual().keyboards.end()) return;
    if (const auto messages = keyboard->second.lock()) messages->push_back(std::move(message));
}
