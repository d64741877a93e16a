// What the composer sounds, and records.

#include <cstdlib>

#include "engine/data/files.h"
#include "engine/sound/audio.h"
#include "game/composer/recording/sequencer_record_pop_up.h"
#include "game/music/song/sequencer_play_progress.h"
#include "game/ui/popups/message_pop_up.h"
#include "tests/composer/composer_test.h"
#include "tests/driver/recording.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
constexpr const char* Machine = "Drum_Machine_1";
// Holds for the tempo of 120 that SongOf sets: a quarter lasts 60 / 120 = 0.5 s, and a sixteenth a
// fourth of that. After a change of tempo it no longer fits.
constexpr double Sixteenth = 0.125;  // seconds

PlayClock& SongClock() { return *SequencerPlayProgress::Instance(); }

// "step:row" of all that the instrument has played since the start.
std::vector<std::string> Heard(std::string_view instrument, double start) {
    std::vector<std::string> notes;
    for (const HandOver& note : SoundLog::Notes()) {
        // Notes are handed to the sound ahead of their time, so the log also holds some that are
        // not due yet. Those may still be withdrawn by an edit and do not count as heard.
        if (note.instrument != instrument || note.time < start || note.time > Audio::Time()) continue;
        const double step = (note.time - start) / Sixteenth;
        // Each note must lie on a sixteenth almost exactly. Rounding alone would hide one that
        // comes a little late.
        EXPECT_NEAR(step, std::round(step), 1e-6);
        notes.push_back(Join(std::lround(step), ":", InstrumentManager::Instance()->GetNoteGridY(instrument, Note(note.note))));
    }
    return notes;
}

int RowOf(std::string_view instrument, Note note) { return InstrumentManager::Instance()->GetNoteGridY(instrument, note); }

// Turns the shared file into bare mono floats with the sox command, which has to be installed.
// Dither is switched off, so silence stays silent and onsets are not blurred by noise.
Recording SharedFile() {
    const std::string folder = *Files::Locate("");
    EXPECT_EQ(std::system(Join("cd '", folder, "' && sox -D test.wav -t f32 -c 1 heard.raw 2> complaints").c_str()), 0);
    // Warnings land in this file too, so it must be empty even when the command reports success.
    EXPECT_EQ(Files::Read("complaints"), "");
    const std::string bytes = *Files::Read("heard.raw");
    Recording heard;
    heard.left.resize(bytes.size() / sizeof(float));
    std::memcpy(heard.left.data(), bytes.data(), bytes.size());
    // The file was mixed down to one channel, but a Recording has two, so both get the same
    // frames.
    heard.right = heard.left;
    return heard;
}
}  // namespace

TEST_F(ComposerTest, WhatSoundsIsWhatTheGridShowsAlsoAfterEditsWhileItLoops) {
    Open(SongOf(1, {{Piano, {{0, 10, 4}, {8, 11, 4}}}, {Bass, {{0, 4, 4}, {12, 5, 4}}}}));
    hands.EditTrack(0);
    hands.Tap("Play Button", 0);
    // The time of step 0 in the first round. Steps are counted on from here through the repeats,
    // so step 16 is the first step of round two.
    const double start = SongClock().Timeline().TimeOf(0);
    const auto waitForStep = [&](double step) {
        ASSERT_TRUE(player.WaitUntil([&] { return Audio::Time() >= start + step * Sixteenth; }));
    };
    waitForStep(2);
    hands.TapCell(4, 13);  // within the half second that is handed over already
    waitForStep(6);
    // Removes the note at step 8 two steps before it is due, so no 8:11 is expected below.
    hands.TapCell(8, 11);
    waitForStep(13);
    // Step 0 has passed in this round, so the new row is first heard at step 16.
    hands.Drag({1, 10}, {1, 12});
    waitForStep(18);
    // The editor opens with just its own track sounding. This tap lets the bass in at step 18, so
    // its first notes are 12 + 16 = 28 and 32.
    hands.Tap("Solo", 0);
    waitForStep(33);
    EXPECT_THAT(Heard(Piano, start), ElementsAre("0:10", "4:13", "16:12", "20:13", "32:12"));
    EXPECT_THAT(Heard(Bass, start), ElementsAre("28:5", "32:4"));

    // Without the loop the third round is the last and ends at step 48, which is 6 s. The tap
    // comes at about 4.1 s, and 2.2 s later the song has run out. The last piano note is 4 + 32 =
    // 36.
    hands.Tap("Loop Button", 2.2f);
    EXPECT_TRUE(SongClock().IsStopped());
    EXPECT_EQ(Heard(Piano, start).back(), "36:13");
}

TEST_F(ComposerTest, TempoVolumeAndMetronomeAreHeardWhileItPlays) {
    Open(SongOf(1, {{Piano, {{0, 10, 1}, {4, 10, 1}, {8, 10, 1}, {12, 10, 1}}}}));
    hands.Tap("Play Button", 0);
    hands.Tap("Tempo Button", 0);
    player.Drag("Tempo Panel/Tempo", 1);
    EXPECT_EQ(Model().Tempo(), 185);
    EXPECT_FALSE(hands.List().IsSongSaved());
    // A tempo panel left alone closes by itself after about three seconds.
    player.Wait(3.1f);
    EXPECT_FALSE(player.Find("Tempo Panel").IsActive());
    const std::vector<HandOver> notes = SoundLog::Notes();
    // The last two notes are four steps apart, a quarter, which lasts 60 / 185 = 0.324 s at the
    // new tempo.
    EXPECT_NEAR(notes.back().time - notes[notes.size() - 2].time, 60.0 / 185, 1e-6);

    hands.TapInRow(0, "Mixer Button");
    player.Drag("Mixer/Volume", 0);
    // Lets notes that were already sounding or handed over die away, so that the second recorded
    // next holds what the volume of zero leaves.
    player.Wait(0.5f);
    SoundRecorder recorder;
    player.Wait(1);
    EXPECT_LT(recorder.Take().Peak(), 1e-3f);
    hands.Tap("Metronome Button", 1);
    // The piano is still mute, so the onsets are clicks. One every 0.324 s makes three in a
    // second.
    EXPECT_EQ(recorder.Take().Onsets(1e-2f, 0.1).size(), 3u);
}

TEST_F(ComposerTest, ARecordingHasTheSongsLengthAndItsNotesAtTheirPlaces) {
    GoToHub();
    const int row = RowOf(Machine, Note::E1);  // a short sound
    Open(SongOf(1, {{Machine, {{0, row, 1}, {6, row, 1}, {13, row, 1}}}}));
    // The song is already playing when Record is tapped, yet the file has to begin at step 0.
    hands.Tap("Play Button", 0.3f);
    hands.Tap("Record Button", 1);
    // The game hangs for 0.3 s in the middle of the recording. Neither the length nor the places
    // of the notes may suffer from it.
    player.Stall(0.3);
    player.Wait(2);
    EXPECT_THAT(player.Shared(), ElementsAre(Sharing{.file = SequencerRecordPopUp::FilePath, .title = "Tune"}));
    EXPECT_TRUE(SongClock().isLoopToggled && SongClock().IsStopped());

    const Recording heard = SharedFile();
    // One bar is 16 * 0.125 = 2 s, to the frame.
    EXPECT_EQ(std::ssize(heard.left), 2 * AudioRate);
    const std::vector<int64_t> onsets = heard.Onsets(1e-3f, 0.05);
    const int64_t attack = onsets.at(0);  // frames until the sample is that loud
    EXPECT_LT(attack, 16);
    // The same sound has the same attack each time, so the distances must be exact: steps 6 and 13
    // lie 0.75 s and 1.625 s after the first.
    EXPECT_THAT(onsets, ElementsAre(attack, attack + 6 * Sixteenth * AudioRate, attack + 13 * Sixteenth * AudioRate));
}

TEST_F(ComposerTest, ACancelledRecordingLeavesNoFileAndAFullDiskAMessage) {
    Open(SongOf(1, {{Piano, {{0, 10, 4}}}}));
    // Taken before the first attempt, so that anything a cancelled or failed recording leaves
    // behind shows up in the comparison at the end.
    const std::vector<std::string> files = Files::List("");
    hands.Tap("Record Button", 1);
    hands.Tap("Record/Pop-up/Window/Close Button");
    EXPECT_FALSE(MessagePopUp::Instance()->IsShowing());
    {
        const FullDisk disk(100'000);
        hands.Tap("Record Button", 2);
    }
    EXPECT_TRUE(MessagePopUp::Instance()->IsOpen());
    EXPECT_TRUE(SongClock().isLoopToggled && SongClock().IsStopped());
    EXPECT_THAT(player.Shared(), IsEmpty());
    EXPECT_EQ(Files::List(""), files);
}

// The crash on the last sixteenth rings for 2.5 s.
TEST_F(ComposerTest, TheLastNotesRingOutAndTheMetronomeStaysOutOfTheFile) {
    GoToHub();
    const int crash = RowOf(Drums, Note::B1);
    // Step 15 of 16 begins at 1.875 s. Everything the file holds before that has to be silence,
    // hence the 1.87 below.
    Open(SongOf(1, {{Drums, {{15, crash, 1}}}}));
    hands.Tap("Loop Button", 0);
    hands.Tap("Metronome Button", 0);
    hands.Tap("Play Button", 0);
    const double end = SongClock().GetSongEndPointTotalTime();
    SoundRecorder recorder;
    player.Wait(3.5f);
    EXPECT_TRUE(SongClock().IsStopped());
    const Recording room = recorder.Take();
    // Half a second after the end the crash must still have a tenth of the level it had just
    // before it. A stop that cut the sound would fail here.
    EXPECT_GT(room.Between(end + 0.5, end + 0.6).Peak(), room.Between(end - 0.1, end).Peak() / 10);

    const std::string id = Library().GetMySongId("Tune");
    // Marked as changed, to see that recording neither saves the song nor stores it as a new one.
    hands.List().SetSongChanged();
    hands.Tap("Record Button", 5);
    ASSERT_EQ(player.Shared().size(), 1u);
    const Recording file = SharedFile();
    EXPECT_GT(file.Seconds(), 3);
    // Two seconds of song and at most two of ringing. The last five milliseconds must have faded,
    // so that the file does not end with a crack.
    EXPECT_LE(file.Seconds(), 4.001);
    EXPECT_LT(file.Between(0, 1.87).Peak(), 1e-3f);  // no click
    EXPECT_GT(file.Between(2.5, 2.6).Peak(), file.Peak() / 10);
    EXPECT_LT(file.Between(file.Seconds() - 0.005, file.Seconds()).Peak(), 0.01f);
    EXPECT_TRUE(Model().Metronome());
    EXPECT_EQ(Library().GetMySongId("Tune"), id);  // a new one would lose what was solved of its puzzles
    EXPECT_FALSE(hands.List().IsSongSaved());
}

TEST_F(ComposerTest, StopKeepsWhatWasRecordedSoFar) {
    GoToHub();
    const int hat = RowOf(Machine, Note::E1);
    Open(SongOf(4, {{Machine, {{0, hat, 1}, {4, hat, 1}, {8, hat, 1}, {12, hat, 1}, {16, hat, 1}}}}));
    hands.Tap("Record Button", 1.6f);  // 1.2 s of the song
    hands.Tap("Finish Button", 2.5f);
    ASSERT_EQ(player.Shared().size(), 1u);
    const Recording file = SharedFile();
    EXPECT_NEAR(file.Seconds(), 1.3, 0.2);
    // The hat sounds every 0.5 s, so 0, 0.5 and 1.0 s are in the file and 1.5 s is not.
    EXPECT_EQ(file.Onsets(1e-3f, 0.05).size(), 3u);
    EXPECT_TRUE(SongClock().isLoopToggled && SongClock().IsStopped());
}
