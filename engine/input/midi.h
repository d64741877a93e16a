#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"

struct MidiNote {
    int key = 0, velocity = 0, channel = 0;
    bool operator==(const MidiNote&) const = default;
};

// MIDI keyboards. Their notes are raised at the beginning of a frame. A key that is down when its keyboard is pulled out or
// disconnected gets its note-off.
namespace Midi {
bool IsInitialized();  // false without a MIDI system
void Refresh();
const std::vector<std::string>& DeviceNames();  // as of the last refresh
bool Connect(std::string_view name);
void DisconnectAll();         // a keyboard that is connected again within the frame loses no note
std::string TakeLastError();  // empty when there was none since the last call

Event<MidiNote>& OnNoteOn();
Event<MidiNote>& OnNoteOff();

void UseSystem();  // the engine's, unless it is headless; the system is opened when it is first asked for
// After the background: what was struck there would all sound at once, and a keyboard that was switched off and on has its old
// name, but a new line.
void Reconnect();
void BeginFrame();
}  // namespace Midi

// Keyboards for tests. The first one brings a MIDI system with it.
namespace VirtualMidi {
void Plug(std::string_view name);
void Unplug(std::string_view name);
void Send(std::string_view name, std::vector<uint8_t> message);  // {0x90, 60, 100} strikes middle C
}  // namespace VirtualMidi
