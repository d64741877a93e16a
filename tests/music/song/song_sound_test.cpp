// Songs at the loudspeaker.

#include "engine/data/content.h"
#include "engine/sound/audio.h"
#include "engine/sound/mixer_group.h"
#include "engine/sound/sound_log.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/song/sequencer_metronome.h"
#include "game/music/song/song_json.h"
#include "tests/driver/band.h"
#include "tests/driver/instrument_test.h"
#include "tests/driver/recording.h"

namespace {

using testing::DoubleNear;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::Pointwise;

// Far less than one sample, which lasts about 2e-5 seconds at 48 kHz.
constexpr double Exact = 1e-8;  // seconds
constexpr const char* Piano = "Piano_Upright";
// A sound so short that silence comes before the next beat.
constexpr const char* Machine = "Drum_Machine_1";
constexpr int HiHat = 2;

// A beat has four steps: at 120 a step lasts 0.125 seconds, at 185 about 0.081.
double StepAt(double tempo) { return 60 / tempo / 4; }

SequencerTrackData Track(const char* instrument, int number, const std::vector<GridNote>& notes) {
    SequencerTrackData track(instrument, number, 0.75f);
    track.SetNotes(notes);
    return track;
}

// Every(4, row) gives columns 0, 4, 8 and 12. Steps must be above zero, or the loop would not end.
std::vector<GridNote> Every(int steps, int row, int columns = 16) {
    std::vector<GridNote> notes;
    for (int column = 0; column < columns; column += steps) notes.push_back({column, row, 1});
    return notes;
}

SequencerSong OneBar(std::vector<SequencerTrackData> tracks, ETimeSignature signature = ETimeSignature::FourByFour) {
    // The count is read before the tracks are moved, because a braced list is evaluated from left
    // to right. At 120 a bar of 4/4 lasts 2 seconds, on which most times in these tests rest.
    return {{1, int(tracks.size()), 120, false, signature, NoteScale::MaxCount}, std::move(tracks)};
}

// Times are measured from start, the audio clock just before the song is played. SoundLog also
// holds notes that are handed over but still to come, so Times leaves those out.
class SongSoundTest : public InstrumentTest {
protected:
    // At an odd moment, so that nothing is exact by luck.
    Band& Start(const SequencerSong& song) {
        Band& band = Band::Open(song);
        player.Stall(0.00123);
        player.Frames();
        start = Audio::Time();
        band.Play();
        return band;
    }

    void RunUntil(double seconds) {
        while (Audio::Time() < start + seconds) player.Frames();
    }

    // Since the start, of the notes of one track that have begun.
    std::vector<double> Times(int owner = 1) const {
        std::vector<double> times;
        for (const HandOver& note : SoundLog::Notes()) {
            if (note.owner == owner && note.time <= Audio::Time()) times.push_back(note.time - start);
        }
        return times;
    }

    static SequencerPlayProgress& Clock() { return *SequencerPlayProgress::Instance(); }
    // Pointwise also demands equal numbers, so a lost or doubled note fails as surely as a late
    // one.
    static auto AreAt(std::vector<double> times) { return Pointwise(DoubleNear(Exact), times); }

    double start = 0;
};

TEST_F(SongSoundTest, EightTracksAt185StayExactToTheSampleForThreeMinutesOfStalls) {
    constexpr double Seconds = 180;
    SequencerSong song = Band::BusySong(4, 185);
    song.songTracksData[0] = Track(Machine, 1, Every(4, HiHat, 64));
    // Onsets can be heard only between silences: seven tracks play with their groups turned down.
    for (const auto& track : std::span(song.songTracksData).subspan(1)) {
        // The mixer's parameters carry the instrument's name without underscores, as in
        // "volumeBassPop" for Bass_Pop.
        std::string parameter = "volume" + track.instrumentName;
        std::erase(parameter, '_');
        AudioMixer::SetVolume(parameter, AudioMixer::Silence);
    }
    SoundRecorder recorder;
    Start(song);
    while (Audio::Time() < start + Seconds) {
        player.Frames(97);
        player.Stall(0.3);
    }
    player.Frames();

    std::vector<int64_t> beats;
    // Each time is worked out from the step number and not by adding up steps, so rounding doesn't
    // grow over three minutes.
    for (int step = 0; start + step * StepAt(185) < Audio::Time(); step += 4) {
        beats.push_back(Recording::FrameAt(start + step * StepAt(185)));
    }
    EXPECT_EQ(recorder.Take().Onsets(), beats);

    std::map<int, int> notesOfTrack;
    for (const HandOver& note : SoundLog::Notes()) {
        const int count = notesOfTrack[note.owner]++;
        // Turns the running number of a note into its step. Track 1 plays every fourth step,
        // tracks 5 and 6 have three notes on each step, and the others have one.
        const int step = note.owner == 1 ? count * 4 : note.owner == 5 || note.owner == 6 ? count / 3 : count;
        ASSERT_NEAR(note.time, start + step * StepAt(185), Exact) << note.instrument << " at step " << step;
        ASSERT_LE(note.handedOverAt, note.time);
    }
    EXPECT_EQ(notesOfTrack.size(), 8);
    // 180 seconds at 185 are 2220 steps, and a quarter of that, 555, for the track that plays on
    // beats.
    for (const auto& [owner, count] : notesOfTrack) EXPECT_GT(count, owner == 1 ? 555 : 2220);
    const double steps = (Audio::Time() - start) / StepAt(185);
    EXPECT_NEAR(Clock().LoopCycleCounter() * 64 + Clock().CurrentGridSlotValue(), steps, 1e-6);
}

// The tracks take turns, so that each is heard between two silences.
TEST_F(SongSoundTest, EachOfEightTracksIsHeardOnItsSampleForThreeMinutesOfStalls) {
    // Eight turns of 9 steps fill 72 of the 80 columns, which are five bars.
    constexpr int Turn = 9, Columns = 80;  // steps
    SequencerSong song{{Columns / 16, 0, 185, false, ETimeSignature::FourByFour, NoteScale::MaxCount}, {}};
    for (const char* name :
         {Piano, "Guitar_Acoustic", "Guitar_Rock", "Bass_Pop", "Bass_Upright", "Keytar_Pad", "Synth_Bass_1", "Synth_Lead_1"}) {
        const int index = song.songMainData.activeTracks++;
        song.songTracksData.push_back(Track(name, index + 1, {{index * Turn, 7 + index, 1}}));
    }
    SoundRecorder recorder;
    Start(song);
    while (Audio::Time() < start + 180) player.Frames(97), player.Stall(0.3);
    player.Frames();

    std::vector<int64_t> expected;
    for (int step = 0; start + step * StepAt(185) < Audio::Time(); ++step) {
        const int column = step % Columns;
        // Column 72 also divides by 9 but would be a ninth turn, so the second condition shuts it
        // out.
        if (column % Turn == 0 && column < 8 * Turn) expected.push_back(Recording::FrameAt(start + step * StepAt(185)));
    }
    EXPECT_EQ(recorder.Take().Onsets(1e-4f, 0.03), expected);
}

TEST_F(SongSoundTest, AllDrumsOfAKitSoundTogether) {
    std::vector<GridNote> drums;
    for (int row = 0; row < 7; ++row) drums.push_back({0, row, 1});
    Start(OneBar({Track("Drum_Pop", 1, drums)}));
    RunUntil(0.1);
    // A vector of seven zeros: each drum starts at the very beginning.
    EXPECT_THAT(Times(), AreAt(std::vector<double>(7)));
}

TEST_F(SongSoundTest, AForgedWallOfNotesStaysWithinBounds) {
    std::vector<GridNote> wall;
    for (int row = 0; row < 29; ++row) {
        for (int column = 0; column < 16; ++column) wall.push_back({column, row, 255});
    }
    std::vector<SequencerTrackData> tracks;
    for (int number = 1; number <= SongTrackSlots; ++number)
        tracks.push_back(Track(number % 2 ? Piano : "Keytar_Pad", number, wall));
    SoundRecorder recorder;
    Band& band = Start(OneBar(tracks));
    RunUntil(0.3);
    // The second column comes at 0.125 seconds, so a limit of 0.1 keeps to the first.
    const auto isOfFirstColumn = [&](const HandOver& note) { return note.owner == 1 && note.time < start + 0.1; };
    // The first column holds 29 notes for this track, and 7 of them are let through.
    EXPECT_EQ(std::ranges::count_if(SoundLog::All(), isOfFirstColumn), 7);
    band.StopPlaying();
    player.Wait(0.3);
    const Recording heard = recorder.Take();
    EXPECT_LE(heard.Peak(), 1);
    // Listens to the last 0.05 seconds of the wait, when the endless notes must have died away.
    EXPECT_EQ(heard.Between(Audio::Time() - 0.05, Audio::Time()).Peak(), 0);
}

// Two tracks of one instrument, with notes on every step of one row: none may be lost or doubled.
TEST_F(SongSoundTest, AChangeOfTempoKeepsTheBeatWhereverItFalls) {
    Band& band = Start(OneBar({Track(Piano, 1, Every(1, 3)), Track(Piano, 2, Every(1, 3))}));
    std::vector<double> expected{0};
    double tempo = 120, pivot = 0, pivotStep = 0;
    // There is a note on each step, so the length of the list is the number of the next step. Its
    // time is counted from the pivot, the point where the current tempo took hold.
    const auto expectUntil = [&](double time) {
        for (double next; (next = pivot + (double(expected.size()) - pivotStep) * StepAt(tempo)) <= time;)
            expected.push_back(next);
    };
    for (const float newTempo : {185.f, 60.f, 97.f, 140.f, 61.5f, 185.f, 120.f, 185.f, 90.f, 150.f}) {
        player.Frames(37);
        band.SetTempo(newTempo);
        // A new tempo takes hold a little after the call, and notes before that moment keep their
        // old times.
        const double change = Audio::Time() - start + StepTimeline::Settled;
        // The old tempo must be filled in up to the change before the pivot moves.
        expectUntil(change);
        // Usually a broken number: a change 0.3 seconds after the pivot at 120 adds 2.4 steps. The
        // old pivot and tempo are needed here, so they are replaced only on the next line.
        pivotStep += (change - pivot) / StepAt(tempo);
        pivot = change, tempo = newTempo;
    }
    player.Wait(2);
    expectUntil(Audio::Time() - start);
    EXPECT_THAT(Times(1), AreAt(expected));
    EXPECT_THAT(Times(2), AreAt(expected));
    EXPECT_EQ(Clock().LoopCycleCounter() * 16 + Clock().CurrentGridSlot(), std::ssize(expected) - 1);
}

TEST_F(SongSoundTest, DraggingTheTempoLosesNoNoteAndTheMetronomeStaysWithTheSong) {
    SoundRecorder recorder;
    Band& band = Start(OneBar({Track(Machine, 1, Every(1, HiHat))}));
    // Silences the song, so that the onsets found below are those of the metronome.
    AudioMixer::SetVolume("masterVolume", AudioMixer::Silence);
    SequencerMetronome::Instance()->Activate(true);
    for (float tempo = 60; tempo <= 185; tempo += 0.5f) band.SetTempo(tempo), player.Frames();

    const std::vector<double> times = Times();
    // The first beat is left out, because it sounded before the metronome was switched on.
    const std::vector<int64_t> clicks = recorder.Take().Between(start + 0.2, Audio::Time()).Onsets();
    ASSERT_EQ(std::ssize(times), Clock().LoopCycleCounter() * 16 + Clock().CurrentGridSlot() + 1);
    // Step 0 has no click in the list and each fourth step after it has one: 41 notes give 10
    // clicks.
    ASSERT_EQ(clicks.size(), (times.size() - 1) / 4);
    for (size_t beat = 1; beat <= clicks.size(); ++beat) {
        EXPECT_NEAR(double(clicks[beat - 1]) / AudioRate, start + times[beat * 4], 0.0005);
    }
}

TEST_F(SongSoundTest, NotesThatAreQueuedAgainAndAgainDontTakeTheVoiceOfOneThatSounds) {
    SoundRecorder recorder;
    Band& band = Start(OneBar({Track(Piano, 1, {{0, 7, 4}, {4, 7, 4}})}));
    RunUntil(0.1);
    // The tempo stays the same, but each call queues the waiting note at 0.5 seconds again.
    for (int change = 0; change < 100; ++change) band.SetTempo(120);
    RunUntil(0.5);
    // The first note lasts until 0.5 seconds; if its voice were taken for a queued one, a silence
    // would show here.
    EXPECT_LT(recorder.Take().Between(start, start + 0.45).LongestSilence(), 0.01);
}

// A crash cymbal rings for longer than its voices last.
TEST_F(SongSoundTest, WhereVoicesRunOutTheOldestNoteEndsAndNoneIsLost) {
    SequencerSong song = OneBar({Track("Drum_Pop", 1, Every(1, 6)), Track("Drum_Pop", 2, Every(1, 6))});
    song.songMainData.tempo = 185;
    Band& band = Start(song);
    // Refreshing one track queues its coming notes anew while both tracks compete for voices.
    for (int edit = 0; edit < 10; ++edit) player.Frames(41), band.tracks.front().player.RefreshScheduleNotes();
    // The whole steps that have passed, and one more for step 0.
    const size_t steps = size_t((Audio::Time() - start) / StepAt(185)) + 1;
    EXPECT_EQ(Times(1).size(), steps);
    EXPECT_EQ(Times(2).size(), steps);
}

TEST_F(SongSoundTest, AChangeOfKeyIsHeardAtOnceAndKeepsTheBeat) {
    constexpr int E4 = 9;
    SoundRecorder recorder;
    Band& band = Start(OneBar({Track(Piano, 1, Every(4, E4))}));
    // Between two beats: the one at 0.5 has sounded in the old key and the one at 1 is still
    // ahead.
    RunUntil(0.75);
    SequencerManager::Instance()->TransposeTrackNotesToCurrentScale(ScaleType::Major, Note::D1);
    ASSERT_TRUE(player.WaitUntil([] { return !SequencerManager::Instance()->IsTransposingTracks(); }));
    // The transposed notes are in the model; the band plays its former ones until it loads them
    // again.
    band.ReloadNotes();
    RunUntil(2.7);

    EXPECT_THAT(Times(), AreAt({0, 0.5, 1, 1.5, 2, 2.5}));
    const Recording heard = recorder.Take();
    // 64 is the MIDI number of E4. From C major to D major it rises two semitones to F#4, number
    // 66.
    EXPECT_NEAR(heard.Between(start + 0.52, start + 0.65).CentsAbove(64), 0, 40);  // which note; a piano reads sharp
    EXPECT_NEAR(heard.Between(start + 1.02, start + 1.15).CentsAbove(66), 0, 40);
}

TEST_F(SongSoundTest, APauseIsSilentAndTheSongGoesOnWhereItStood) {
    SoundRecorder recorder;
    Band& band = Start(OneBar({Track(Piano, 1, Every(2, 7))}));
    RunUntil(1.9);  // in the last step, with notes of the next pass waiting
    band.Pause();
    const double pausedAt = Audio::Time();
    player.Wait(1);
    // The first 0.2 seconds after the pause are left for the sound to fade.
    EXPECT_EQ(recorder.Take().Between(pausedAt + 0.2, Audio::Time()).Peak(), 0);

    const double gap = Audio::Time() - pausedAt;
    band.Play();
    RunUntil(2.3 + gap);
    // The notes at 2 and 2.25 were still to come, so they move by the length of the pause.
    EXPECT_THAT(Times(), AreAt({0, 0.25, 0.5, 0.75, 1, 1.25, 1.5, 1.75, 2 + gap, 2.25 + gap}));
}

TEST_F(SongSoundTest, APauseTakesBackTheNotesOfBothTracksOfAnInstrument) {
    Band& band = Start(OneBar({Track(Piano, 1, {{4, 7, 1}}), Track(Piano, 2, {{4, 9, 1}})}));
    // Both notes are due at 0.5 seconds. They are already waiting but have not begun, so the
    // recorder started here must hear nothing.
    RunUntil(0.45);
    SoundRecorder recorder;
    band.Pause();
    player.Wait(0.5);
    EXPECT_EQ(recorder.Take().Peak(), 0);
}

TEST_F(SongSoundTest, MuteAndItsEndAreHeardAtOnce) {
    SoundRecorder recorder;
    auto& track = Start(OneBar({Track(Machine, 1, Every(4, HiHat))})).tracks.front().player;
    RunUntil(0.4);
    track.MuteTrack(0, true);
    RunUntil(1.4);
    track.MuteTrack(0.75f, false);
    RunUntil(2.1);
    const auto frame = [&](double seconds) { return Recording::FrameAt(start + seconds); };
    // The beats at 0.5 and 1 fall into the mute. The one at 1.5 must sound although the mute ends
    // just 0.1 seconds earlier.
    EXPECT_THAT(recorder.Take().Onsets(), ElementsAre(frame(0), frame(1.5), frame(2)));
}

TEST_F(SongSoundTest, TheLoopSwitchHoldsUpToTheLastMoment) {
    Band& band = Start(OneBar({Track(Piano, 1, {{0, 7, 1}, {8, 7, 1}})}));
    // Each pass lasts 2 seconds. Switching on at 1.9 still wins a second pass, and switching off
    // at 3.9 prevents a third.
    Clock().isLoopToggled = false;
    RunUntil(1.9);
    Clock().isLoopToggled = true;
    RunUntil(3.9);
    Clock().isLoopToggled = false;
    RunUntil(5.5);
    EXPECT_THAT(Times(), AreAt({0, 1, 2, 3}));
    EXPECT_TRUE(Clock().IsStopped());
    EXPECT_FALSE(band.tracks.front().player.IsPlaying());

    std::vector<int> columns;
    for (int step = 0; step < 32; ++step) columns.push_back(step % 16);
    EXPECT_EQ(band.shownColumns, columns);
}

TEST_F(SongSoundTest, EditsAndAJumpOfThePlayheadTakeEffectInTheSamePass) {
    Band& band = Start(OneBar({Track(Piano, 1, {{0, 7, 1}, {4, 7, 1}, {14, 7, 1}})}));
    auto& [notes, track] = band.tracks.front();
    RunUntil(0.2);
    // Moves the note from column 4 to column 3, which is 0.375 seconds.
    notes.RemoveNote(7, 4), notes.AddNote(9, 3, 1);
    track.RefreshScheduleNotes();
    RunUntil(0.7);
    const double jump = Audio::Time() - start;
    // Three quarters of the bar is step 12. The note in column 14 follows after 0.25 seconds and
    // column 0 of the next pass after 0.5.
    Clock().SetPlayheadLocation(0.75f);
    band.Play();
    RunUntil(jump + 0.6);
    EXPECT_THAT(Times(), AreAt({0, 0.375, jump + 0.25, jump + 0.5}));
}

TEST_F(SongSoundTest, AfterALongStallTheMissedNotesDontComeAllAtOnce) {
    Start(OneBar({Track(Piano, 1, Every(4, 7))}));
    player.Stall(2.2);
    RunUntil(2.6);
    // The beats at 1, 1.5 and 2 pass during the stall and are left out instead of being played
    // late; the song goes on with the next one at 2.5.
    EXPECT_THAT(Times(), AreAt({0, 0.5, 2.5}));
}

TEST_F(SongSoundTest, APuzzlesTrackPlaysOnceWithItsOffset) {
    SequencerTrackNoteController notes;
    notes.Init(Piano, 4);
    notes.AddNotes(Track(Piano, 1, {{4, 7, 4}, {12, 7, 4}}));
    SequencerTrackAudioController track;
    track.Init(Piano, notes);
    // The offset is half a step at 120, which brings the notes forward from 0.5 and 1.5 to 0.4375
    // and 1.4375. The run lasts longer than one pass, so a repeat would show.
    track.isLooping = false, track.globalEventOffset = -0.0625f;
    start = Audio::Time();
    track.PlayTrack();
    while (Audio::Time() < start + 3) track.Update(), player.Frames();

    EXPECT_THAT(Times(track.InstrumentId()), AreAt({0.4375, 1.4375}));
    EXPECT_FALSE(track.IsPlayInitiated());
}

TEST_F(SongSoundTest, ATrackThatIsAheadOfItsClockPlaysNoNoteTwiceAfterAPause) {
    Band& band = Band::Open(OneBar({Track(Piano, 1, {{4, 7, 1}, {8, 7, 1}})}));
    // Opened without Start, because the offset has to be in place before the song is played.
    band.tracks.front().player.globalEventOffset = -0.08f;
    start = Audio::Time();
    band.Play();
    RunUntil(0.45);  // the first note began at 0.42
    // The clock stands before column 4, due at 0.5, although its note has already sounded, so
    // going on from here must not play it again.
    band.Pause();
    RunUntil(1.45);
    band.Play();
    RunUntil(2.3);
    // The second note would begin at 0.92 and moves by the pause of about a second. Pause and play
    // fall on whole frames, hence the wider tolerance.
    EXPECT_THAT(Times(), testing::ElementsAre(testing::DoubleNear(0.42, 1e-4), testing::DoubleNear(1.92, 0.02)));
}

TEST_F(SongSoundTest, TheMetronomeClicksOnEachBeatAndStrongerOnTheFirstOfABar) {
    SoundRecorder recorder;
    SequencerSong waltz = OneBar({}, ETimeSignature::ThreeByFour);
    waltz.songMainData.tempo = 185;
    Band& band = Band::Open(waltz);
    SequencerMetronome::Instance()->Activate(true);
    player.Wait(0.5);
    EXPECT_TRUE(SequencerMetronome::Instance()->IsWaiting());
    // As from a tap: inside a frame.
    AtAudioTime(band, 0, [&] { start = Audio::Time(), band.Play(); });
    player.Frames(50), player.Stall(0.3);
    RunUntil(2.2);
    // At 185 a bar of three beats lasts about 0.97 seconds, so this falls into the third pass. The
    // song ends after it, with nine beats in all.
    Clock().isLoopToggled = false;
    RunUntil(4);

    const Recording heard = recorder.Take();
    std::vector<int64_t> beats;
    for (int beat = 0; beat < 9; ++beat) {
        const double time = start + beat * 60 / 185.0;
        beats.push_back(Recording::FrameAt(time));
        EXPECT_NEAR(heard.Between(time, time + 0.1).Peak(), beat % 3 == 0 ? 0.39 : 0.19, 0.015) << beat;
    }
    EXPECT_EQ(heard.Onsets(), beats);
}

// ---- The songs that ship

void CollectSongs(Json json, std::vector<std::pair<std::string, std::string>>& texts) {
    // Looks at every depth of the JSON and keeps copies of the texts, since the document they come
    // from is gone after the call.
    if (json["jsonTracksData"].IsText()) texts.emplace_back(json["jsonMainData"].Text(), json["jsonTracksData"].Text());
    for (const auto [key, value] : json) CollectSongs(value, texts);
}

std::vector<std::pair<std::string, std::string>> ShippedTexts() {
    std::vector<std::pair<std::string, std::string>> texts;
    for (const char* file :
         {"songs/offline/offlineCustomSongs", "songs/offline/offlineTemplateBeats", "songs/offline/offlineTemplateBasslines",
          "songs/offline/offlineTemplateChordProgression", "songs/offline/offlineTemplateMelodies", "backend/publishedSongs"}) {
        const size_t before = texts.size();
        CollectSongs(JsonDocument(*Content::Read(Join(file, ".json"))).Root(), texts);
        // A file that yields no song would otherwise be passed over in silence.
        EXPECT_GT(texts.size(), before) << file;
    }
    return texts;
}

TEST_F(SongSoundTest, EveryShippedSongLoadsWholeAndEachOfItsNotesIsPlayed) {
    for (const auto& [settings, tracks] : ShippedTexts()) {
        const auto song = SongJson::Read(settings, tracks);
        ASSERT_TRUE(song);
        EXPECT_EQ(SongJson::SettingsText(song->songMainData), settings);
        EXPECT_EQ(SongJson::TracksText(song->songTracksData), tracks);

        // The log goes on from song to song, so the count starts at what is already in it.
        size_t expected = SoundLog::Notes().size();
        for (const SequencerTrackData& track : song->songTracksData) expected += track.Notes().size();
        Band& band = Band::Open(*song);
        // Must be off before playing, or the wait below would not end and notes would count more
        // than once.
        Clock().isLoopToggled = false;
        band.Play();
        while (Clock().IsPlaying()) player.Stall(0.3), player.Frames();
        EXPECT_EQ(SoundLog::Notes().size(), expected) << settings;
        band.Owner().Destroy();
        // Gives the old band a frame to go before the next song opens.
        player.Frames();
    }
}

TEST_F(SongSoundTest, TheFullestShippedSongDoesNotClipEvenWithTheMetronome) {
    const auto texts = ShippedTexts();
    // The longest text of tracks stands for the fullest song. The list has its own variable
    // because the chosen pair is a reference into it.
    const auto& [settings, tracks] = *std::ranges::max_element(texts, {}, [](const auto& song) { return song.second.size(); });
    SoundRecorder recorder;
    Start(*SongJson::Read(settings, tracks));
    const double length = Clock().GetSongEndPointOffsetTime();
    RunUntil(length);
    const Recording plain = recorder.Take().Between(start, start + length);
    EXPECT_LT(plain.Peak(), 0.8) << "the limiter has to bend it";
    // Together with the check for silence this makes sure that the low peak isn't that of a song
    // barely heard.
    EXPECT_GT(plain.Level(), -30);
    EXPECT_LT(plain.LongestSilence(), 0.5);

    SequencerMetronome::Instance()->Activate(true);
    // The song loops, so the clicks are heard over its beginning for four more seconds.
    RunUntil(length + 4);
    EXPECT_LT(recorder.Take().Peak(), 0.95);
}

}  // namespace
