/*
 * Carries one sound from its start to its end, buffer by buffer. Play works out the gain, lets
 * Begin place the start within the buffer, adds the sound through Add and Fetch, and has MoveOn
 * advance position and gain. That comes last because Add needs both as they are at the buffer's
 * first frame. Positions count in the direction of playing and on through the rounds of a loop;
 * Fetch alone turns them into places in the sound.
 */
#include "engine/sound/mixing/voice.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/sound/mixing/lanes.h"
#include "engine/sound/mixing/sound_frames.h"

namespace {

constexpr int RampFrames = 256;   // of every stop and change of volume: too long to click, too short to be heard as a fade
constexpr double OnFrame = 1e-4;  // a start this near a frame is on it: times in seconds never hit one exactly
// Half the range, so that taking a slightly negative frame from it does not overflow.
constexpr int64_t Endless = std::numeric_limits<int64_t>::max() / 2;
constexpr int Taps = 4;

}  // namespace

void MixerVoice::Start(const VoiceStart& start, const VoiceSettings& settings) {
    m_State = EState::Waiting;
    m_Start = start;
    m_Position = start.position;
    // Both the state and the end have to be set before Change, which ignores a voice that is over
    // and can only bring the end nearer.
    m_End = Endless;
    Change(settings);
}

void MixerVoice::Change(const VoiceSettings& settings) {
    if (m_State == EState::Stopping || m_State == EState::Over) return;  // when over, its sound may be gone
    m_Settings = settings;
    const int64_t length = m_Start.sound->GetFormat().length;
    const int64_t round = std::max<int64_t>(0, int64_t(m_Position) / length);
    // When looping is switched off, the round under way is played out: at position 2300 of a sound
    // of 1000, the end is 3000.
    m_End = settings.isLooping ? Endless : std::min(m_End, (round + 1) * length);
}

void MixerVoice::Stop() {
    // A voice that still waits has made no sound and needs no fade; one that sounds is over when
    // its ramp to 0 is done.
    if (m_State == EState::Waiting) m_State = EState::Over;
    if (m_State == EState::Sounding) m_State = EState::Stopping;
}

void MixerVoice::Play(int64_t first, int count, float groupGain, MixSums* sums) {
    if (m_State == EState::Over) return;
    const float gain = m_State == EState::Stopping ? 0 : m_Settings.volume * groupGain;
    int offset = 0;
    if (m_State == EState::Waiting) {
        // The last frame of a buffer of 256 from 1000 on is 1255. A start at 1255.5 waits for the
        // next buffer, where Begin finds it half a frame late.
        if (m_Start.frame - OnFrame > double(first + count - 1)) return;
        offset = Begin(first, gain);
        count -= offset;
    }
    if (gain != m_TargetGain) RampTo(gain);

    // A voice that is silent throughout costs no mixing, but still moves on below.
    if (sums && (m_Gain > 0 || m_TargetGain > 0)) {
        if (m_Start.sound->GetFormat().channels == 1) {
            Add(0, count, sums->middle + offset);
        } else {
            Add(0, count, sums->left + offset);
            Add(1, count, sums->right + offset);
        }
    }
    MoveOn(count);
}

// Answers the frame of this buffer at which the sound begins.
int MixerVoice::Begin(int64_t first, float gain) {
    m_State = EState::Sounding;
    m_Gain = m_TargetGain = gain;
    m_RampFrames = 0;

    const double offset = m_Start.frame - double(first);
    if (offset <= -1) return 0;  // late: all of it is heard all the same
    const double whole = std::max(0.0, std::ceil(offset - OnFrame));
    // A start between two frames sounds from the later one, and the position makes up for the gap:
    // at offset 10.25 it begins at 11, 0.75 steps further in.
    if (whole - offset > OnFrame) m_Position += (whole - offset) * m_Settings.step;
    return int(whole);
}

void MixerVoice::RampTo(float gain) {
    m_TargetGain = gain;
    m_RampFrames = RampFrames;
    m_Slope = (gain - m_Gain) / RampFrames;
}

void MixerVoice::Add(int channel, int count, float* sum) const {
    alignas(16) float stored[(AudioBufferFrames + Lanes::Slack) * MaxStep + Taps + 1];
    alignas(16) float resampled[AudioBufferFrames + Lanes::Slack];

    const double whole = std::floor(m_Position), fraction = m_Position - whole, step = m_Settings.step;
    // Begins one frame early, for the interpolation: at position 10.5 stored[0] is frame 9, and
    // stored[1] is frame 10, where the plain copy begins. `count` must not exceed
    // AudioBufferFrames, nor the step MaxStep, or `stored` is too small.
    Fetch(channel, int64_t(whole) - 1, int(fraction + (count + Lanes::Slack) * step) + Taps, stored);
    const float* sound = stored + 1;
    if (step != 1 || fraction != 0) {
        Lanes::Resample(stored, fraction, step, resampled, count);
        sound = resampled;
    }

    const int ramp = std::min(count, m_RampFrames);
    Lanes::AddScaled(sound, m_Gain, m_Slope, sum, ramp);
    Lanes::AddScaled(sound + ramp, m_TargetGain, 0, sum + ramp, count - ramp);
}

// The frames in the order in which they are played: silence before the start and after the end, and the fades at both.
void MixerVoice::Fetch(int channel, int64_t first, int count, float* to) const {
    const auto indexOf = [&](int64_t frame) { return int(std::clamp<int64_t>(frame - first, 0, count)); };
    const int64_t length = m_Start.sound->GetFormat().length;
    const int64_t start = m_Start.fadesIn ? int64_t(std::ceil(m_Start.position)) : 0;
    const int begin = indexOf(std::max<int64_t>(start, 0)), end = std::max(begin, indexOf(m_End));

    std::fill(to, to + begin, 0.f);
    std::fill(to + end, to + count, 0.f);
    if (begin == end) return;
    if (m_Start.isBackwards) {
        // Read forwards and then reversed: of a sound of 1000, the played frames 0 to 299 are 999
        // down to 700, so 300 are read from 700 on. The outer remainder turns 1000 into 0.
        m_Start.sound->Read(channel, (length - (first + end) % length) % length, end - begin, to + begin);
        std::reverse(to + begin, to + end);
    } else {
        m_Start.sound->Read(channel, first + begin, end - begin, to + begin);
    }

    if (m_Start.fadesIn) {
        for (int i = begin; i < indexOf(start + EdgeFrames); ++i) to[i] *= float(first + i - m_Start.position) / EdgeFrames;
    }
    // With the end at 1000, frame 952 is scaled by 48/96. The fade-in rises along the same line,
    // so two sounds that overlap by EdgeFrames add up to full volume.
    for (int i = indexOf(m_End - EdgeFrames); i < end; ++i) to[i] *= float(m_End - first - i) / EdgeFrames;
}

void MixerVoice::MoveOn(int count) {
    m_Position += count * m_Settings.step;
    // One less than the position, because Add also reads the frame before it.
    m_Start.sound->Passed(std::max<int64_t>(0, int64_t(m_Position) - 1));
    m_RampFrames = std::max(0, m_RampFrames - count);
    // Worked out back from the target, so that the gain lands on it exactly when no ramp frames
    // are left.
    m_Gain = m_TargetGain - m_RampFrames * m_Slope;
    if (m_Position >= double(m_End) || (m_State == EState::Stopping && m_RampFrames == 0)) m_State = EState::Over;
}
