/*
 * Passes clock and device calls on to AudioOutput, and keeps a list of actions that wait for a
 * time on that clock. AtAudioTime files each under a rising number, Cancel takes it out by that
 * number, and RunDueActions runs what is due.
 */
#include "engine/sound/audio.h"

#include <algorithm>

#include "engine/objects/component.h"
#include "engine/objects/fault_guard.h"
#include "engine/sound/mixing/audio_output.h"
#include "engine/sound/sound_log.h"

namespace {

constexpr double Rounding = 1e-9;  // seconds

struct TimedAction {
    double time;
    int64_t number;
    Ref<Component> owner;
    std::function<void()> action;
};

PerRun<std::vector<TimedAction>> timedActions;  // by time, equal times in the order in which they were set
PerRun<int64_t> lastNumber;

}  // namespace

double Audio::Time() { return AudioOutput::Get().Time(); }

bool Audio::HasDevice() { return AudioOutput::Get().HasDevice(); }

void Audio::SetSuspended(bool isSuspended) { AudioOutput::Get().SetSuspended(isSuspended); }

void Audio::PlayOn(double seconds) { AudioOutput::Get().PlayOn(Time::ToUnits(seconds)); }

void Audio::Open(bool isHeadless) {
    SoundLog::SetKept(isHeadless);
    if (!isHeadless) AudioOutput::Get().OpenDevice();
}

void Audio::Close() { AudioOutput::Get().Reset(); }

void Audio::BeginFrame() { AudioOutput::Get().BeginFrame(); }

void Audio::RunDueActions() {
    const double now = Time() + Rounding;
    // Actions set while this call runs get higher numbers and wait for the next call, even if
    // already due. One that sets itself again for the present time therefore can't keep the loop
    // going.
    const int64_t lastOfEarlierFrames = *lastNumber;
    // An action may set and cancel others, so the search begins anew after each.
    while (true) {
        const auto next = std::ranges::find_if(
            *timedActions, [&](const TimedAction& timed) { return timed.time > now || timed.number <= lastOfEarlierFrames; });
        if (next == timedActions->end() || next->time > now) return;
        // Taken off the list before it runs, since the action may insert or erase entries, which
        // would leave `next` dangling.
        const TimedAction due = std::move(*next);
        timedActions->erase(next);
        if (due.owner) FaultGuard::Run(due.owner, due.action);
    }
}

void Audio::Submit() { AudioOutput::Get().Submit(); }

void AudioTimer::Cancel() {
    if (const int64_t number = std::exchange(m_Number, 0)) {
        std::erase_if(*timedActions, [number](const TimedAction& timed) { return timed.number == number; });
    }
}

AudioTimer AtAudioTime(Component& owner, double time, std::function<void()> action) {
    AudioTimer timer;
    timer.m_Number = ++*lastNumber;
    const auto place = std::ranges::upper_bound(*timedActions, time, {}, &TimedAction::time);
    timedActions->insert(place, {time, timer.m_Number, &owner, std::move(action)});
    return timer;
}
