/*
 * Keeps a record of the sounds handed to the mixer, in the order in which they came. Add gives
 * back the index of its entry, and Unbegun turns that index into the entry again while the sound
 * can still be changed. Nothing here removes an entry, so an index stays good.
 */
#include "engine/sound/sound_log.h"

#include <algorithm>

#include "engine/data/per_run.h"
#include "engine/sound/audio.h"

namespace {
PerRun<std::vector<HandOver>> handOvers;
PerRun<bool> isLogKept;
}  // namespace

const std::vector<HandOver>& SoundLog::All() { return *handOvers; }

std::vector<HandOver> SoundLog::Notes() {
    std::vector<HandOver> notes = *handOvers;
    std::erase_if(notes, [](const HandOver& sound) { return sound.instrument.empty() || sound.isCancelled; });
    // Stable, so that sounds for the same time stay in the order of their hand-over.
    std::ranges::stable_sort(notes, {}, &HandOver::time);
    return notes;
}

void SoundLog::SetKept(bool isKept) { *isLogKept = isKept; }

int SoundLog::Add(double time, std::string_view sample, float pitch, float volume, const SoundLabel& label) {
    if (!*isLogKept) return -1;
    handOvers->push_back({.time = time,
                          .handedOverAt = Audio::Time(),
                          .sample = std::string(sample),
                          .pitch = pitch,
                          .volume = volume,
                          .instrument = std::string(label.instrument),
                          .note = label.note,
                          .length = label.length,
                          .owner = label.owner});
    return int(handOvers->size()) - 1;
}

// Takes the -1 of Add as well and answers null. The pointer leads into the vector, so it must not
// be held across another Add.
HandOver* SoundLog::Unbegun(int index) {
    if (index < 0 || index >= std::ssize(*handOvers)) return nullptr;
    HandOver& sound = (*handOvers)[index];
    // A sound asked for a time already past can't begin before its hand-over: asked for 2.0 and
    // handed over at 2.5, it counts as unbegun until 2.5.
    return Audio::Time() <= std::max(sound.time, sound.handedOverAt) ? &sound : nullptr;
}
