#pragma once

#include <string>
#include <string_view>
#include <vector>

// What a sound means to the game. The engine only writes it into the log.
struct SoundLabel {
    std::string_view instrument;  // empty for what is no note
    int note = -1, length = 0, owner = 0;
};

// A sound that was given to the mixer.
struct HandOver {
    double time = 0;  // for which it was asked, on the audio clock
    double handedOverAt = 0;
    std::string sample;
    float pitch = 1, volume = 1;  // with which it began
    std::string instrument;
    int note = -1, length = 0, owner = 0;
    bool isCancelled = false;  // stopped before it began
};

// For tests: all that was handed over in this run. Kept only when the engine runs headless.
namespace SoundLog {
const std::vector<HandOver>& All();
std::vector<HandOver> Notes();  // those with an instrument that weren't cancelled, by their time

void SetKept(bool isKept);
int Add(double time, std::string_view sample, float pitch, float volume, const SoundLabel& label);  // -1 when not kept
// The entry, for as long as its sound has not begun.
HandOver* Unbegun(int index);
}  // namespace SoundLog
