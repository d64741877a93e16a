/*
 * Measures recorded sound and packs it as FLAC. Hertz takes a first guess from RoughPeriod, which
 * compares the sound with itself at growing lags, and sharpens it with DipAround over ever longer
 * ones; CentsAbove builds on that, while TuningAbove works from phases instead. The pitch measures
 * read the left side alone, the level measures both. SoundRecorder gathers the frames in its
 * callback, and Take hands them out and leaves an empty recording to be filled next.
 */
#include "tests/driver/recording.h"

#include <FLAC/stream_encoder.h>

#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>
#include <utility>

#include "engine/sound/audio_format.h"

namespace {

constexpr int LongestPeriod = AudioRate / 25;
constexpr int PitchWindow = 2048;   // frames that are compared with later ones
constexpr double Repeats = 0.15;    // how unlike two stretches may be, and still count as the same
constexpr int LongestSpan = 12000;  // frames over which the period is measured at last

// How unlike the sound is to itself `lag` frames later: 0 is the same, 1 is unrelated. Blind to a fading level.
double Unlikeness(const std::vector<float>& wave, int lag) {
    // Reads up to frame lag + PitchWindow - 1 without a check, so the caller must keep lags within
    // the wave; Hertz does so through lastLag.
    const float *now = wave.data(), *later = now + lag;
    double product = 0, energyNow = 0, energyLater = 0;
    for (int i = 0; i < PitchWindow; ++i) {
        product += now[i] * later[i];
        energyNow += now[i] * now[i];
        energyLater += later[i] * later[i];
    }
    // The root of both energies cancels a change of level: at half the volume later, product and
    // root both halve. The tiny addend turns silence into 1, not into 0 / 0.
    return 1 - product / std::sqrt(energyNow * energyLater + 1e-30);
}

struct Dip {
    double lag, unlikeness;
};

// The bottom of the valley in which `lag` lies, to a fraction of a frame.
Dip DipAround(const std::vector<float>& wave, int lag, int lastLag) {
    // Needs a lag of at least 1. The walk goes downhill one frame at a time, and the nested
    // exchanges shift the three values along, so a step costs one new comparison.
    double before = Unlikeness(wave, lag - 1), here = Unlikeness(wave, lag), after = Unlikeness(wave, lag + 1);
    while (after < here && lag + 1 < lastLag) before = std::exchange(here, std::exchange(after, Unlikeness(wave, ++lag + 1)));
    while (before < here && lag > 2) after = std::exchange(here, std::exchange(before, Unlikeness(wave, --lag - 1)));
    const double bend = before - 2 * here + after;
    // The bottom of the parabola through the three points. With 0.3, 0.1 and 0.2, bend is 0.3,
    // shift 0.17 and the depth 0.096. Without a bend the lag stays as it is.
    const double shift = bend > 0 ? (before - after) / (2 * bend) : 0;
    return {lag + shift, here - (before - after) * shift / 4};
}

// The shortest lag at which the sound repeats about as well as at any: a strong overtone repeats, too, but worse.
double RoughPeriod(const std::vector<float>& wave, int lastLag) {
    std::vector<double> curve(std::min(lastLag, LongestPeriod));
    for (size_t lag = 0; lag < curve.size(); ++lag) curve[lag] = Unlikeness(wave, int(lag));
    std::vector<Dip> dips;
    // Near lag 0 a sound resembles itself anyway, so the search waits until the curve has once
    // risen above 1. At lag 0 it is at most 1, hence curve[lag - 1] exists. If it never rises, no
    // dip is found.
    for (int lag = int(std::ranges::find_if(curve, [](double at) { return at > 1; }) - curve.begin());
         lag + 1 < std::ssize(curve); ++lag) {
        if (curve[lag] < curve[lag - 1] && curve[lag] <= curve[lag + 1]) dips.push_back(DipAround(wave, lag, lastLag));
    }
    if (dips.empty()) return 0;
    const double best = std::ranges::min(dips, {}, &Dip::unlikeness).unlikeness;
    if (best > 2 * Repeats) return 0;
    // The dips are in order of lag, so the first good one wins. With 0.01 at lag 100 and 0.005 at
    // lag 200, the limit is 0.055 and 100 is taken, not the doubled period.
    return std::ranges::find_if(dips, [&](Dip dip) { return dip.unlikeness < best + Repeats / 3; })->lag;
}

float Louder(const Recording& recording, size_t i) { return std::max(std::abs(recording.left[i]), std::abs(recording.right[i])); }

}  // namespace

// The small allowance keeps a time whose product lands just above a whole frame, as 4800.00001,
// from being rounded up to 4801.
int64_t Recording::FrameAt(double time) { return int64_t(std::ceil(time * AudioRate - 1e-4)); }

Recording Recording::Between(double from, double to) const {
    const int64_t begin = std::clamp<int64_t>(FrameAt(from) - firstFrame, 0, std::ssize(left));
    const int64_t end = std::clamp<int64_t>(FrameAt(to) - firstFrame, begin, std::ssize(left));
    return {firstFrame + begin, {left.begin() + begin, left.begin() + end}, {right.begin() + begin, right.begin() + end}};
}

double Recording::Seconds() const { return double(left.size()) / AudioRate; }

std::vector<int64_t> Recording::Onsets(float threshold, double quiet) const {
    std::vector<int64_t> onsets;
    int64_t lastLoud = INT32_MIN;
    for (int64_t i = 0; i < std::ssize(left); ++i) {
        if (Louder(*this, i) <= threshold) continue;
        // The gap is counted from the last loud frame, not from the last onset, so a held tone
        // that passes through zero starts nothing new.
        if (double(i - lastLoud) > quiet * AudioRate) onsets.push_back(firstFrame + i);
        lastLoud = i;
    }
    return onsets;
}

double Recording::Hertz() const {
    // Keeps the largest lag and its window inside the wave; fewer than 2053 frames give 0.
    const int lastLag = std::min(int(left.size()) - PitchWindow - 1, LongestSpan);
    if (lastLag < 4) return 0;
    double period = RoughPeriod(left, lastLag);
    if (period == 0) return 0;
    // The error is shared among ever more periods.
    for (int periods = 2; period * (periods + 0.5) < lastLag; periods *= 2) {
        // With a period of 100.2, the valley near lag 200 may have its bottom at 200.6, which
        // makes the period 100.3.
        const Dip dip = DipAround(left, int(std::lround(period * periods)), lastLag);
        if (dip.unlikeness > 2 * Repeats) break;
        period = dip.lag / periods;
    }
    return AudioRate / period;
}

double Recording::CentsAbove(double key) const { return 1200 * std::log2(Hertz() / 440) - 100 * (key - 69); }

// Each partial's phase is followed from stretch to stretch: it runs ahead as far as the partial is sharp.
double Recording::TuningAbove(double key, int partials) const {
    using std::numbers::pi;
    const double period = AudioRate / (440 * std::exp2((key - 69) / 12));
    const size_t width = std::lround(std::max(4 * period, AudioRate / 100.0)), hop = width / 4;
    double cents = 0, power = 0;
    for (int partial = 1; partial <= partials; ++partial) {
        const double step = 2 * pi * partial / period;
        std::vector<std::complex<double>> probe;
        for (size_t i = 0; i < width; ++i) probe.push_back(std::polar(1 - std::cos(2 * pi * i / width), -step * i));
        std::complex<double> before, turn;
        for (size_t start = 0; start + width <= left.size(); start += hop) {
            const std::complex<double>* weight = probe.data();
            const float* wave = left.data() + start;
            double real = 0, imaginary = 0;
            for (size_t i = 0; i < width; ++i) real += wave[i] * weight[i].real(), imaginary += wave[i] * weight[i].imag();
            // Turned back to the start of the recording: a partial that is exactly in tune keeps
            // the same phase in each stretch.
            const auto now = std::complex(real, imaginary) * std::polar(1.0, -step * start);
            turn += now * std::conj(before);
            before = now;
        }
        // The extra turn per hop, set against the nominal one: 1% more is about 17 cents.
        cents += std::abs(turn) * 1200 * std::log2(1 + std::arg(turn) / (step * hop));
        power += std::abs(turn);
    }
    return cents / power;
}

std::vector<int> Recording::Keys(int lowest, int highest) const {
    using std::numbers::pi;
    std::vector<double> wave(left.size()), powers;
    for (size_t i = 0; i < left.size(); ++i) wave[i] = left[i] * (1 - std::cos(2 * pi * i / left.size()));
    for (int key = lowest; key <= highest; ++key) {
        // The Goertzel algorithm: a resonator tuned to the key, whose last two values give the
        // power at that frequency.
        const double spring = 2 * std::cos(2 * pi * 440 * std::exp2((key - 69) / 12.0) / AudioRate);
        double now = 0, before = 0;
        for (const double *value = wave.data(), *end = value + wave.size(); value != end; ++value) {
            const double next = *value + spring * now - before;
            before = now, now = next;
        }
        powers.push_back(now * now + before * before - spring * now * before);
    }
    std::vector<int> keys;
    for (int key = lowest; key <= highest; ++key) {
        // A tenth of the power is 10 dB. In silence 0 > 0 fails, and no key is returned.
        if (powers[key - lowest] > std::ranges::max(powers) / 10) keys.push_back(key);
    }
    return keys;
}

double Recording::Loudness() const {
    constexpr size_t Span = AudioRate / 10;
    constexpr double Ear[2][5] = {{1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585},
                                  {1, -2, 1, -1.99004745483398, 0.99007225036621}};
    std::vector<double> energy(left.size());
    for (const auto* side : {&left, &right}) {
        double state[2][2] = {};
        for (size_t i = 0; i < side->size(); ++i) {
            double value = (*side)[i];
            for (int stage = 0; stage < 2; ++stage) {
                const double *filter = Ear[stage], in = value;
                value = filter[0] * in + state[stage][0];
                state[stage][0] = filter[1] * in - filter[3] * value + state[stage][1];
                state[stage][1] = filter[2] * in - filter[4] * value;
            }
            energy[i] += value * value;
        }
    }
    double sum = 0, loudest = 0;
    for (size_t i = 0; i < energy.size(); ++i) {
        // A running sum over the last Span frames. A shorter recording is still divided by the
        // whole Span, and so reads lower.
        sum += energy[i] - (i >= Span ? energy[i - Span] : 0);
        loudest = std::max(loudest, sum);
    }
    return 10 * std::log10(loudest / Span + 1e-20) - 0.691;
}

double Recording::Level() const {
    double energy = 0;
    for (size_t i = 0; i < left.size(); ++i) energy += left[i] * left[i] + right[i] * right[i];
    return 10 * std::log10(energy / double(2 * std::max<size_t>(left.size(), 1)) + 1e-20);
}

float Recording::Peak() const {
    float peak = 0;
    for (size_t i = 0; i < left.size(); ++i) peak = std::max(peak, Louder(*this, i));
    return peak;
}

float Recording::LargestClick() const {
    float largest = 0;
    for (const auto* side : {&left, &right}) {
        const float* wave = side->data();
        // Second differences: a straight slope reads 0, and a jump from 0 to x reads x.
        for (size_t i = 2; i < side->size(); ++i) largest = std::max(largest, std::abs(wave[i] - 2 * wave[i - 1] + wave[i - 2]));
    }
    return largest;
}

double Recording::LongestSilence(float threshold) const {
    int longest = 0, run = 0;
    for (size_t i = 0; i < left.size(); ++i) {
        run = Louder(*this, i) > threshold ? 0 : run + 1;
        longest = std::max(longest, run);
    }
    return double(longest) / AudioRate;
}

std::string Recording::AsFlac() const {
    const uint32_t channels = left == right ? 1 : 2;
    std::vector<FLAC__int32> values;
    for (size_t i = 0; i < left.size(); ++i) {
        // Full scale becomes 32767, for the 16 bits a sample that libFLAC takes by default; left
        // and right alternate.
        values.push_back(int(std::lround(left[i] * 32767)));
        if (channels == 2) values.push_back(int(std::lround(right[i] * 32767)));
    }
    const auto append = [](const FLAC__StreamEncoder*, const FLAC__byte* from, size_t size, uint32_t, uint32_t, void* bytes) {
        static_cast<std::string*>(bytes)->append(reinterpret_cast<const char*>(from), size);
        return FLAC__STREAM_ENCODER_WRITE_STATUS_OK;
    };

    std::string bytes;
    FLAC__StreamEncoder* encoder = FLAC__stream_encoder_new();
    FLAC__stream_encoder_set_channels(encoder, channels);
    FLAC__stream_encoder_set_sample_rate(encoder, AudioRate);
    // Without a seek callback the header can't be amended at the end, so the length must be given
    // beforehand.
    FLAC__stream_encoder_set_total_samples_estimate(encoder, left.size());
    FLAC__stream_encoder_init_stream(encoder, append, nullptr, nullptr, nullptr, &bytes);
    FLAC__stream_encoder_process_interleaved(encoder, values.data(), uint32_t(left.size()));
    FLAC__stream_encoder_finish(encoder);
    FLAC__stream_encoder_delete(encoder);
    return bytes;
}

// It may allocate: the null device calls on the main thread.
SoundRecorder::SoundRecorder()
    : m_Callback(EAudioStage::Listen, [this](const AudioBuffer& buffer) {
          // Holds for the first buffer after the creation and after each Take, which empties the
          // recording.
          if (m_Recording.left.empty()) m_Recording.firstFrame = Recording::FrameAt(buffer.time);
          for (size_t i = 0; i < buffer.samples.size(); i += buffer.channels) {
              m_Recording.left.push_back(buffer.samples[i]);
              m_Recording.right.push_back(buffer.samples[i + 1]);
          }
      }) {}

Recording SoundRecorder::Take() { return std::exchange(m_Recording, {}); }
