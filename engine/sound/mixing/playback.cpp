/*
 * Keeps a playing as a pair, a clock time and the progress at that time, and turns what is asked
 * of it into orders for the mixer. StartVoice sets the pair and starts a voice; Progress adds the
 * time gone by since. The voice reports nothing back, so whatever alters the pitch or halts the
 * clock has to bring the pair up to date first. A paused playing has no voice: Resume starts a new
 * one.
 */
#include "engine/sound/mixing/playback.h"

#include <algorithm>
#include <cmath>

#include "engine/sound/audio_sample.h"
#include "engine/sound/mixing/audio_output.h"

namespace {

constexpr double Rounding = 1e-9;  // seconds

double Now() { return AudioOutput::Get().Time(); }
Mixer& TheMixer() { return AudioOutput::Get().mixer; }

}  // namespace

void Playback::Start(Asset<AudioSample> sample, double time, double position, const Settings& settings) {
    Stop();
    m_Sample = std::move(sample);
    m_Settings = settings;
    StartVoice(time, position);
}

void Playback::Change(const Settings& settings) {
    const bool wasBackwards = IsBackwards();
    const double position = Position();
    const VoiceSettings before = ForVoice();
    // Settles what was played at the old pitch, before m_Time and m_Settings change. After 2 s at
    // pitch 1, a change to pitch 2 counts on from 2, not from 4.
    m_Progress = Progress();
    if (!m_IsPaused) m_Time = std::max(m_Time, Now());
    m_Settings = settings;

    // A voice gets its direction at its start, so turning round takes a new one, from the position
    // worked out under the old direction.
    if (IsBackwards() != wasBackwards) {
        Seek(position);
    } else if (ForVoice() != before) {
        TheMixer().Change(m_Voice, ForVoice());
    }
}

void Playback::Seek(double position) {
    const bool wasPaused = m_IsPaused;
    StopVoice();
    StartVoice(wasPaused ? Now() + m_Time : m_Time, position);
    if (wasPaused) Pause();
}

void Playback::Pause() {
    if (m_IsPaused || !IsUnderWay()) return;
    m_Progress = Progress();
    // From here on a wait that is left, not a time: paused at 10 with the start at 12 it is 2, and
    // resumed at 20 the start comes at 22.
    m_Time = std::max(0.0, m_Time - Now());
    m_IsPaused = true;
    StopVoice();
}

void Playback::Resume() {
    if (m_IsPaused) StartVoice(Now() + m_Time, Position());
}

void Playback::Stop() {
    StopVoice();
    m_Sample = nullptr;
    m_IsPaused = false;
}

bool Playback::IsUnderWay() const {
    return m_Sample && (m_Settings.isLooping || IsWaiting() || Progress() < m_Sample->Length() - Rounding);
}

bool Playback::IsWaiting() const { return m_Sample && m_Time > (m_IsPaused ? 0 : Now()); }

double Playback::Position() const { return IsBackwards() ? m_Sample->Length() - Progress() : Progress(); }

void Playback::StartVoice(double time, double position) {
    const double length = m_Sample->Length();
    position = std::clamp(position, 0.0, length);
    // Counted from the end when backwards: of 10 s, position 3 gives 7, and position 0 gives 0,
    // the very end.
    m_Progress = IsBackwards() && position > 0 ? length - position : position;
    m_Time = std::max(time, Now());
    m_IsPaused = false;

    const VoiceSettings settings = ForVoice();
    VoiceStart start{.frame = m_Time * AudioRate,
                     .position = m_Progress * m_Sample->Rate(),
                     .isBackwards = IsBackwards(),
                     .fadesIn = m_Progress > 0 || IsBackwards()};
    // Given the time, it has faded in when its start comes: just as a sample that ends then has faded out.
    const double lead = MixerVoice::EdgeFrames / std::max(settings.step, Rounding);
    // At step 2 the lead is 48 frames of the output, in which the voice covers the 96 of the fade,
    // so the asked position still falls on the asked time. Near the beginning this makes
    // start.position negative, which the voice plays as silence.
    if (m_Progress > 0 && start.frame - lead >= Now() * AudioRate) {
        start.frame -= lead;
        start.position -= MixerVoice::EdgeFrames;
    }
    if (auto frames = m_Sample->FramesFrom(std::max<int64_t>(0, int64_t(start.position)))) {
        m_Voice = TheMixer().Start(std::move(frames), start, settings);
    }
}

void Playback::StopVoice() {
    if (m_Voice.slot >= 0) TheMixer().Stop(m_Voice);
    m_Voice = {};
}

double Playback::Progress() const {
    const double progress = m_Progress + (m_IsPaused ? 0 : std::max(0.0, Now() - m_Time) * std::abs(m_Settings.pitch));
    return m_Settings.isLooping ? std::fmod(progress, m_Sample->Length()) : progress;
}

bool Playback::IsBackwards() const { return m_Settings.pitch < 0 && !m_Sample->IsStreamed(); }

VoiceSettings Playback::ForVoice() const {
    // A sample at half of AudioRate gives 0.5 at pitch 1. The cap below matches the buffers in
    // MixerVoice::Add, which are laid out for MaxStep.
    const double step = std::abs(m_Settings.pitch) * double(m_Sample->Rate()) / AudioRate;
    return {.volume = step > 0 ? m_Settings.volume : 0,  // a sound that stands still would be a constant offset
            .step = std::min<double>(step, MixerVoice::MaxStep),
            .isLooping = m_Settings.isLooping,
            .group = m_Settings.group};
}
