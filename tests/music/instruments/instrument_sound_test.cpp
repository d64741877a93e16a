// What the instruments sound like at the loudspeaker.

#include <filesystem>

#include "engine/sound/sound_log.h"
#include "game/folders.h"
#include "game/music/instruments/instrument.h"
#include "game/music/theory/note_manager.h"
#include "tests/driver/instrument_test.h"
#include "tests/driver/recording.h"

namespace {

using testing::ElementsAre;

// A quarter at tempo 185 lasts 60 / 185 = 0.324 seconds, a sixteenth 0.081.
constexpr double Sixteenth185 = 60.0 / 185 / 4;
constexpr double QuietestNote = -22, LoudestNote = -19;  // the 3 dB that all instruments share

// Counts semitones from C4, which is MIDI key 60: A4 is nine higher, so 69.
int MidiKey(Note note) { return 60 + (note - Note::C4); }

// ListenUntil runs whole frames, so its recording may reach a little past the time asked for.
// Tests that need exact limits cut it with Between.
class InstrumentSoundTest : public InstrumentTest {
protected:
    // What is played until then.
    Recording ListenUntil(double time) {
        while (Audio::Time() < time) player.Frames();
        return recorder.Take();
    }

    // Records throughout the test. Whatever isn't taken stays in the next recording, which is why
    // tests listen briefly after stopping a note and drop the result.
    SoundRecorder recorder;
};

// Asked before any engine runs.
std::vector<std::string> InstrumentFiles() {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(SourceFolder() + "/content/instruments")) {
        if (file.path().extension() == ".json") names.push_back(file.path().stem());
    }
    // A directory is listed in no fixed order; sorting keeps the order of the tests the same
    // everywhere.
    std::ranges::sort(names);
    return names;
}

class EachInstrument : public InstrumentSoundTest, public testing::WithParamInterface<std::string> {};
// The file's name becomes the test's name, for which GoogleTest accepts only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(, EachInstrument, testing::ValuesIn(InstrumentFiles()), [](const auto& info) { return info.param; });

TEST_P(EachInstrument, PlaysEveryNoteOnItsSampleInTuneAndAsLoudAsTheOthers) {
    const InstrumentData& data = InstrumentData::Of(GetParam());
    const std::string& name = data.instrumentID;
    // On the chromatic scale each semitone has a row, so the loop reaches every note the
    // instrument has. The instruments are told last, once the scale's notes are up to date.
    NoteManager::Instance()->SetCurrentScaleKey(ScaleType::Chromatic, Note::C1);
    NoteManager::Instance()->UpdateCurrentScaleNotes();
    Instruments().OnScaleChange();
    ASSERT_GE(Instruments().GetNoteCount(name), 2);

    std::vector<double> loudness;
    for (int row = 0; row < Instruments().GetNoteCount(name); ++row) {
        const Note note = Instruments().GetNote(name, row);
        SCOPED_TRACE(Enum::Name(note));
        // Starts on a whole sample, a different distance ahead for each row, so that an onset can
        // be demanded to the exact sample wherever it falls.
        const double time = double(Recording::FrameAt(Audio::Time()) + 1234 + row) / AudioRate;
        Schedule(name, note, time, 8, row);
        const Recording heard = ListenUntil(time + 0.45);
        Instruments().StopInstrument(name);
        // Lets the stopped note die away and drops it, so that it isn't heard as the onset of the
        // next.
        ListenUntil(Audio::Time() + 0.03);

        EXPECT_EQ(heard.Onsets().at(0), Recording::FrameAt(time));
        // Two milliseconds in, the sound must have reached a fiftieth of its peak. Silence at the
        // head of a sample would pass the onset's schedule but feel late.
        EXPECT_GT(heard.Between(time, time + 0.002).Peak(), 0.02 * heard.Peak()) << "its attack is late";
        EXPECT_LT(heard.Peak(), 0.5);
        loudness.push_back(heard.Loudness());
        // Instruments without scales have no pitch to check, but their loudness has been noted
        // above and still counts.
        if (!data.enableNoteScales) continue;
        EXPECT_NEAR(heard.Between(time + 0.05, time + 0.45).TuningAbove(MidiKey(note)), 0, 3);
        if (note != data.puzzleDefaultNote) continue;
        // Checked once for each instrument, against the key itself, to find samples that are in
        // tune but whole octaves away.
        EXPECT_NEAR(heard.Between(time + 0.1, time + 0.4).CentsAbove(MidiKey(note)), 0, 25) << "another octave";
    }
    // The notes of one instrument must also agree among themselves: -21.5 and -19.2 both lie
    // within the common band, yet are 2.3 apart and fail.
    EXPECT_LT(std::ranges::max(loudness) - std::ranges::min(loudness), 2);
    EXPECT_GT(std::ranges::min(loudness), QuietestNote);
    EXPECT_LT(std::ranges::max(loudness), LoudestNote);
}

TEST_P(EachInstrument, AHeldKeyDiesAwayByItself) {
    const InstrumentData& data = InstrumentData::Of(GetParam());
    // The length of 100 stands for a key that is never let go, so it is the sound itself that has
    // to end the voice.
    const NotePlay* voice = Instruments().PlayNote(data.instrumentID, data.puzzleDefaultNote, 100);
    ASSERT_TRUE(voice);
    ASSERT_TRUE(player.WaitUntil([&] { return !voice->IsPlaying(); }, 4));
    const Recording heard = recorder.Take();
    // The last 30 milliseconds must lie below a twentieth of the peak, 0.01 for a peak of 0.2. A
    // voice that was simply cut off would still be louder.
    EXPECT_LT(heard.Between(Audio::Time() - 0.03, Audio::Time()).Peak(), heard.Peak() / 20);
}

// On the marimba, whose overtones are too weak to be taken for notes.
TEST_F(InstrumentSoundTest, ScalesIntervalsAndChordsSoundInEveryKey) {
    const std::string name = "Misc_Marimba";
    // Semitones above the tonic for each degree, with the octave as the last.
    const std::pair<ScaleType, std::vector<int>> scales[] = {{ScaleType::Major, {0, 2, 4, 5, 7, 9, 11, 12}},
                                                             {ScaleType::Minor, {0, 2, 3, 5, 7, 8, 10, 12}},
                                                             {ScaleType::Major_Pentatonic, {0, 2, 4, 7, 9, 12}},
                                                             {ScaleType::Minor_Pentatonic, {0, 3, 5, 7, 10, 12}}};
    NoteManager& notes = *NoteManager::Instance();
    // Each sound is stopped and its tail dropped before the next, so that the keys found belong to
    // one sound alone.
    const auto hear = [&] {
        const Recording heard = ListenUntil(Audio::Time() + 0.15);
        Instruments().StopInstrument(name);
        ListenUntil(Audio::Time() + 0.02);
        // The range runs from key 59 to 84. The highest note played is the octave above B4, key
        // 83, so it lies inside for every tonic.
        return heard.Keys(MidiKey(Note::B3), MidiKey(Note::C6));
    };
    for (int key = 0; key < SemitonesPerOctave; ++key) {
        for (const auto& [type, semitones] : scales) {
            const Note tonic = Note::C4 + key;
            SCOPED_TRACE(Join(Enum::Name(tonic), " ", Enum::Name(type)));
            const auto keyOf = [&](int degree) { return MidiKey(tonic) + semitones[degree]; };
            notes.SetCurrentScaleKey(type, Note::C1 + key);
            // The instruments need a frame to take over the new scale before their rows are asked
            // for.
            player.Frames();
            for (int degree = 0; degree < std::ssize(semitones); ++degree) {
                // Neighbouring rows are neighbouring degrees of the scale, so a degree is simply
                // added to the tonic's row.
                Instruments().PlayNote(name, Instruments().GetNoteGridY(name, tonic) + degree, 4);
                EXPECT_THAT(hear(), ElementsAre(keyOf(degree)));
            }
            Instruments().PlayMultiple(name, notes.GetScaleIntervalNotes(tonic, 3));
            EXPECT_THAT(hear(), ElementsAre(keyOf(0), keyOf(3)));
            // The steps are counted in degrees, each from the note before: 0, 2 and 4. In C major
            // that is C, E, G, but in C major pentatonic C, E, A.
            Instruments().PlayMultiple(name, notes.GetScaleChordNotes(tonic, {2, 2}));
            EXPECT_THAT(hear(), ElementsAre(keyOf(0), keyOf(2), keyOf(4)));
        }
    }
}

// By its period a piano reads sharp, for the upper partials of a stiff string are. What beats against another instrument
// is its fundamental.
TEST_F(InstrumentSoundTest, PianoAndMarimbaAgreeInUnison) {
    for (const Note root : InstrumentData::Of("Piano_Upright").rootNotes) {
        const auto centsOf = [&](std::string_view name) {
            const double time = Audio::Time();
            Instruments().PlayNote(name, root, 8);
            // Leaves out the first 0.05 seconds, where the attack would blur the pitch.
            const Recording heard = ListenUntil(time + 0.45).Between(time + 0.05, time + 0.45);
            Instruments().StopInstrument(name);
            return heard.TuningAbove(MidiKey(root), 1);
        };
        // The two are compared with each other and not with zero, so a deviation that both share
        // does no harm: 8 and 4 cents pass.
        EXPECT_NEAR(centsOf("Piano_Upright"), centsOf("Misc_Marimba"), 5) << Enum::Name(root);
    }
}

TEST_F(InstrumentSoundTest, LoopsHoldTheirLevelWithoutASeamAlsoThroughLateFrames) {
    for (const std::string name : {"Synth_Lead_1", "Keytar_Pad", "Synth_Bass_1"}) {
        for (const int row : {0, 1, 10}) {  // a sample's own note, one played lower, one played higher
            SCOPED_TRACE(Join(name, " row ", row));
            const double time = Audio::Time() + 0.1003;
            // The length of 200 keeps the note held throughout the seven seconds, so only the loop
            // can carry it.
            Instruments().ScheduleNote(name, {.gridY = row, .time = time, .noteLength = 200});
            // Each frame comes 0.3 seconds late. A loop that had to be renewed from frame to frame
            // would leave gaps here.
            for (player.Frames(); Audio::Time() < time + 7; player.Frames()) player.Stall(0.3);
            // The stretch before the first seam is the measure for the rest: its level and its
            // steepest step are what the instrument does by nature.
            const Recording heard = recorder.Take(), beforeSeams = heard.Between(time + 0.3, time + 1.5);
            Instruments().StopInstrument(name);

            const Recording looping = heard.Between(time + 1.5, time + 6.5);
            EXPECT_LT(looping.LargestClick(), 1.5f * beforeSeams.LargestClick());
            EXPECT_LT(looping.LongestSilence(), 0.002);
            // Windows of 0.2 seconds overlap by half, so a dip at a seam can't hide between two of
            // them. The last one ends within the 6.5 seconds cut out above.
            for (double from = time + 1.5; from < time + 6.3; from += 0.1) {
                EXPECT_NEAR(heard.Between(from, from + 0.2).Level(), beforeSeams.Level(), 2) << from - time;
            }
        }
    }
}

// On a soft bass note, where a click has nothing to hide behind.
TEST_F(InstrumentSoundTest, NoWayOfEndingANoteClicks) {
    const std::string name = "Bass_Upright";
    // "cut" starts another note with a 0 as its last argument, which must end the first without
    // sounding itself. "disable" stands last, since nothing here enables the sources again.
    const std::pair<const char*, std::function<void()>> endings[] = {
        {"stop", [&] { Instruments().StopInstrument(name); }},
        {"fade", [&] { Instruments().FadeOutNotes(name); }},
        {"cut", [&] { Instruments().PlayNote(name, Note::G2, 4, 0); }},
        {"disable", [&] { Instruments().EnableAudioSources(name, false); }},
    };
    for (const auto& [how, end] : endings) {
        SCOPED_TRACE(how);
        Instruments().PlayNote(name, Note::C2, 16);
        ListenUntil(Audio::Time() + 0.2);
        const Recording ringing = ListenUntil(Audio::Time() + 0.1);
        end();
        // The ringing note has steps of its own, so the limit follows them. On a very smooth note
        // the floor takes over: 0.0004 would allow only 0.0006, so 0.001 holds.
        EXPECT_LT(ListenUntil(Audio::Time() + 0.2).LargestClick(), std::max(1.5f * ringing.LargestClick(), 0.001f));
        // Exactly zero, not just quiet: the voice has to be finished.
        EXPECT_EQ(ListenUntil(Audio::Time() + 0.1).Peak(), 0);
    }
}

TEST_F(InstrumentSoundTest, AChordIsItsNotesStartedOnOneSampleAndSofter) {
    const std::string name = "Guitar_Rock";  // whose notes cut each other, unless they begin together
    const auto listenTo = [&](std::vector<Note> notes) {
        // The lead of 5000 samples leaves time for the frames that pass between the notes.
        const double time = double(Recording::FrameAt(Audio::Time()) + 5000) / AudioRate;
        for (const Note note : notes) {
            Schedule(name, note, time);
            // The notes are handed over in different frames but for the same time, so it is the
            // common start that makes them a chord, not a common call.
            player.Frames();
        }
        const Recording heard = ListenUntil(time + 0.32).Between(time - 0.01, time + 0.3);
        Instruments().StopInstrument(name);
        return heard.left;
    };
    const auto chord = listenTo({Note::C3, Note::E3, Note::G3});
    const auto c = listenTo({Note::C3}), e = listenTo({Note::E3}), g = listenTo({Note::G3});
    // Without this, silence would pass as the sum of silences.
    ASSERT_GT(std::ranges::max(chord), 0.05f);
    // The recordings are cut at the same distance from their starts, so they can be added sample
    // by sample. Where the notes have 0.1, 0.05 and -0.02, the chord has 0.6 * 0.13 = 0.078.
    for (size_t i = 0; i < chord.size(); ++i) ASSERT_NEAR(chord[i], 0.6f * (c[i] + e[i] + g[i]), 1e-3f) << "frame " << i;
}

TEST_F(InstrumentSoundTest, QuickRepeatsKeepTheirVoices) {
    const auto listenTo = [&](int count) {
        // The step is a whole number of samples, so that each hit starts exactly on one and
        // shifted copies of a single hit can be compared with the row of them.
        const double start = double(Recording::FrameAt(Audio::Time() + 0.5)) / AudioRate, step = 3892.0 / AudioRate;
        for (int column = 0; column < count; player.Frames()) {
            const double time = start + column * step;
            // Hands over a hit only once it is less than half a second away, and moves on to the
            // next column only then. Until that time the loop just runs frames.
            if (time < Audio::Time() + 0.5) Schedule("Drum_Pop", Note::E1, time, 1, column++);
        }
        return ListenUntil(start + count * step + 1.1).Between(start, start + count * step + 1).left;
    };
    const auto one = listenTo(1), many = listenTo(64);  // sixteenths at 185
    // The last copy begins at 63 * 3892 and is one step and a second long, so it ends where the
    // long recording does. The extra element takes up a sample of rounding.
    std::vector<float> sum(many.size() + 1);
    for (size_t hit = 0; hit < 64; ++hit) {
        for (size_t i = 0; i < one.size(); ++i) sum[hit * 3892 + i] += one[i];
    }
    ASSERT_GT(std::ranges::max(one), 0.05f);
    // A voice taken away from an earlier hit while it still rings would leave a difference from
    // the sum.
    for (size_t i = 0; i < many.size(); ++i) ASSERT_NEAR(many[i], sum[i], 1e-3f) << "frame " << i;
}

TEST_F(InstrumentSoundTest, AFullBandHardlyTouchesTheLimiter) {
    const std::pair<const char*, std::vector<int>> band[] = {
        {"Drum_Pop", {0, 2}},        {"Drum_Djembe", {1}},       {"Bass_Pop", {7}},      {"Piano_Upright", {7, 9, 11}},
        {"Guitar_Rock", {7, 9, 11}}, {"Keytar_Pad", {7, 9, 11}}, {"Synth_Lead_1", {14}}, {"Misc_Marimba", {16}}};
    const double start = Audio::Time() + 0.1;
    for (int column = 0; column < 32; column += 2) {
        int owner = 0;
        for (const auto& [name, rows] : band) {
            // Pitched parts move through the rows as the columns go on: 0, 2, 4, 1, 3. On drums a
            // row is another drum and not another pitch, so these stay.
            const int shift = Instruments().IsDrumInstrument(name) ? 0 : column % 5;
            // Gives each part an id of its own, from 1 up, so that the parts count as separate
            // players.
            ++owner;
            for (const int row : rows) {
                Instruments().ScheduleNote(name, {.gridX = column,
                                                  .gridY = row + shift,
                                                  .time = start + column * Sixteenth185,
                                                  .noteLength = 2,
                                                  .instrumentId = owner});
            }
        }
    }
    const Recording heard = ListenUntil(start + 32 * Sixteenth185);
    const auto bent = std::ranges::count_if(heard.left, [](float value) { return std::abs(value) > 0.8f; });
    // Of 100,000 samples, fewer than 200 may exceed 0.8.
    EXPECT_LT(double(bent) / double(heard.left.size()), 0.002);
    // A band that was merely too soft would also stay below the limit, so it has to be loud enough
    // as well.
    EXPECT_GT(heard.Level(), -20);
}

}  // namespace
