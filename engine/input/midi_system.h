#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// An open connection to one keyboard.
class MidiPort {
public:
    virtual ~MidiPort() = default;
    virtual std::vector<uint8_t> NextMessage() = 0;  // empty when none is waiting
};

// What lists and opens keyboards: the machine's, or the tests'. Its calls throw where they fail.
class MidiSystem {
public:
    static std::unique_ptr<MidiSystem> OfThisMachine();

    virtual ~MidiSystem() = default;
    virtual std::vector<std::string> Names() = 0;
    virtual std::unique_ptr<MidiPort> Open(size_t index) = 0;
};
