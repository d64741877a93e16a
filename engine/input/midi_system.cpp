/*
 * Implements the machine's MIDI system with RtMidi. One RtMidiIn that never opens a port lists the
 * keyboards, and each opened port has an RtMidiIn of its own, whose queue is read one message at a
 * time.
 */
#include "engine/input/midi_system.h"

#include <RtMidi.h>
#include <unistd.h>

namespace {
constexpr unsigned LongestQueue = 1024;  // messages between two frames
constexpr const char* ClientName = "Keyboard input";

#if defined(__linux__) && !defined(__ANDROID__)
constexpr RtMidi::Api Api = RtMidi::LINUX_ALSA;  // left to itself the library tries a sound server too, and fills the terminal
bool HasMidiSystem() { return access("/dev/snd/seq", R_OK) == 0; }
#else
constexpr RtMidi::Api Api = RtMidi::UNSPECIFIED;
bool HasMidiSystem() { return true; }
#endif

class MachinePort : public MidiPort {
public:
    explicit MachinePort(size_t index) { m_Input.openPort(index); }

    std::vector<uint8_t> NextMessage() override {
        std::vector<uint8_t> message;
        // Does not wait: with an empty queue RtMidi leaves the vector empty, which ends the
        // caller's loop.
        m_Input.getMessage(&message);
        return message;
    }

private:
    RtMidiIn m_Input{Api, ClientName, LongestQueue};  // its own thread fills the queue
};

class MachineSystem : public MidiSystem {
public:
    std::vector<std::string> Names() override {
        std::vector<std::string> names(m_Lister.getPortCount());
        for (size_t index = 0; index < names.size(); ++index) names[index] = m_Lister.getPortName(index);
        return names;
    }
    std::unique_ptr<MidiPort> Open(size_t index) override { return std::make_unique<MachinePort>(index); }

private:
    RtMidiIn m_Lister{Api, ClientName};
};
}  // namespace

std::unique_ptr<MidiSystem> MidiSystem::OfThisMachine() {
    // Checked before any RtMidi object is made; Midi::IsInitialized catches the throw and keeps
    // its text.
    if (!HasMidiSystem()) throw std::runtime_error("this machine has no MIDI system");
    return std::make_unique<MachineSystem>();
}
