#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/sound/audio_callback.h"

// A stretch of what the loudspeaker played, and the measures that listening tests take of it. All times are seconds on
// the audio clock and all frames are frames of it, also in a part cut out.
struct Recording {
    int64_t firstFrame = 0;
    std::vector<float> left, right;

    // The first frame at or after a time: where a note that is queued for it begins.
    static int64_t FrameAt(double time);

    Recording Between(double from, double to) const;
    double Seconds() const;

    // The frames at which a sound rises above `threshold` after `quiet` seconds below it. Exact for notes that don't
    // overlap; of those that do, record one track at a time.
    std::vector<int64_t> Onsets(float threshold = 1e-4f, double quiet = 0.002) const;
    // The frequency at which it repeats, from 25 Hz up; 0 for silence and noise. Wants 0.1 s or more of one note.
    // A pad of detuned voices hardly repeats, and may read 0 or far too low.
    double Hertz() const;
    // How far its pitch lies above that of a MIDI key (69 = 440 Hz); 100 is a semitone.
    double CentsAbove(double key) const;
    // The same as the ear has it, by the four lowest partials: also right for a piano, whose higher ones are sharp, and for
    // detuned pads. Only for a note that lies within half a semitone of the key, and sounds its fundamental.
    double TuningAbove(double key, int partials = 4) const;
    // The MIDI keys of that range that sound within 10 dB of the strongest. Wants 0.15 s from middle C upwards.
    std::vector<int> Keys(int lowest, int highest) const;
    // Decibels in the loudest tenth of a second, weighted as the ear does (ITU-R BS.1770).
    double Loudness() const;
    // Root mean square, in decibels below full scale; -200 for silence.
    double Level() const;
    float Peak() const;
    // The largest break in the wave: a jump by x reads x. A smooth tone of amplitude 1 reads 0.003 at 440 Hz and four
    // times that an octave higher, so compare with the same note where nothing happens to it.
    float LargestClick() const;
    // Seconds.
    double LongestSilence(float threshold = 1e-3f) const;

    // The bytes of a FLAC file, to listen to or to use as a sample. Mono where both sides are the same.
    std::string AsFlac() const;
};

// Records from its creation on. While one lives, the null device mixes.
class SoundRecorder {
public:
    SoundRecorder();

    // All that was played since the creation or the last Take. A frame's sound is played when the next begins.
    Recording Take();

private:
    Recording m_Recording;
    AudioCallback m_Callback;
};
