/*
 * The tests play song previews in a running game and judge them by what can be observed: the notes
 * in the sound log, the level of the recorded sound and the icon on the preview button. Some tap
 * through the song list as a player would, others call the preview manager or PackTracks directly
 * to check how tracks are built and laid out. Both ways meet on the audio clock: a test notes
 * Audio::Time() around an action and later asks for the notes since then. A recording taken and
 * dropped removes a transition, so that the next one holds settled sound only.
 */
#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "engine/sound/audio.h"
#include "engine/sound/sound_log.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/sound/music_manager.h"
#include "game/library/previews/pack_tracks.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/ui/popups/blockers.h"
#include "tests/driver/recording.h"
#include "tests/driver/song_list_test.h"

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {
constexpr int Twinkle = 2, Jasmine = 3;

SongPreviewManager& Previews() { return *SongPreviewManager::Instance(); }

// Filters a copy of the log, so the same stretch can be asked for again. The instrument counts as
// a prefix: "Piano" also finds Piano_Upright. A note exactly at the given time is kept.
std::vector<HandOver> NotesSince(double time, std::string_view instrument = "") {
    std::vector<HandOver> notes = SoundLog::Notes();
    std::erase_if(notes, [&](const HandOver& note) { return note.time < time || !note.instrument.starts_with(instrument); });
    return notes;
}

class SongPreviewTest : public SongListTest {
protected:
    // A failed ASSERT leaves only this helper, not the test that called it, so the checks after a
    // missed tap still run and fail too.
    void TapPreview(int songId, ESongMode mode = ESongMode::Default) {
        ASSERT_TRUE(player.Tap(*Row(songId, mode).Child("Preview Button")));
    }
    // Looks the row up anew at each call, so it also works after the list has rebuilt its rows.
    bool ShowsPause(int songId, ESongMode mode = ESongMode::Default) {
        return Row(songId, mode).Child("Preview Button/Top/Icon")->Get<Image>()->GetSprite() ==
               Asset<Sprite>::Load("ui/icon_pause");
    }
};
}  // namespace

TEST_F(SongPreviewTest, TheSongTakesTheMusicsPlaceAndGivesItBack) {
    player.GoToHub();
    player.Wait(2);
    SoundRecorder recorder;
    player.Wait(2);
    const double hubLevel = recorder.Take().Level();
    OpenIsland();
    player.Wait(1);
    // Drops the second in which the screen and the music change, so that the list's level is
    // measured on settled sound.
    recorder.Take();
    player.Wait(2);
    const double listLevel = recorder.Take().Level();
    // The list plays the music clearly softer: with the hub at -20, the list has to lie below -30.
    EXPECT_LT(listLevel, hubLevel - 10);

    // Taken before the tap, so that no note of the preview can be earlier.
    const double tapTime = Audio::Time();
    TapPreview(Twinkle);
    player.Wait(5);
    EXPECT_TRUE(MusicManager::Instance()->IsPaused());
    EXPECT_TRUE(ShowsPause(Twinkle));
    // The first note logged sets the zero of the beat grid; at tempo 120 a beat would be 0.5
    // seconds. With no note at all, at(0) throws and the test fails here.
    const double start = NotesSince(tapTime).at(0).time, beat = 60.0 / SongDataManager::Instance()->GetSongPackTempo(Twinkle);
    EXPECT_NEAR(start - tapTime, 0.22, 0.07);
    const Recording song = recorder.Take();
    const std::vector<HandOver> piano = NotesSince(tapTime, "Piano");
    using enum Note;
    for (int index = 0; const Note note : {C4, C4, G4, G4, A4, A4, G4}) {
        // The index moves on here already, so a failure at the first C4 is reported as "note 1".
        const double due = start + beat * index++;
        EXPECT_TRUE(std::ranges::any_of(piano,
                                        [&](const HandOver& played) {
                                            // Both times are shifted by the same tiny amount, so
                                            // that a rounding error in the beat sum can't put two
                                            // equal times on neighbouring sample frames.
                                            return played.note == int(note) &&
                                                   Recording::FrameAt(played.time - 1e-7) == Recording::FrameAt(due - 1e-7);
                                        }))
            << "note " << index;
    }
    // Two beats after the start the third note sounds, G4, which is MIDI key 67. The window opens
    // 0.1 seconds later, past the attack, and Contains allows for other keys sounding along.
    EXPECT_THAT(song.Between(start + 2 * beat + 0.1, start + 2 * beat + 0.3).Keys(64, 72), ::testing::Contains(67));

    TapPreview(Twinkle);
    const double stopTime = Audio::Time();
    player.Wait(0.4f);
    recorder.Take();
    player.Wait(2);
    EXPECT_NEAR(recorder.Take().Level(), listLevel, 6);
    EXPECT_THAT(NotesSince(stopTime), IsEmpty());
    EXPECT_FALSE(ShowsPause(Twinkle));

    // This time the preview is left running and the list is closed over it, which has to end it
    // just as a second tap does.
    TapPreview(Twinkle);
    player.Wait(1);
    ASSERT_TRUE(player.Tap("Song Page/Back Button"));
    player.Wait(2);
    recorder.Take();
    player.Wait(2);
    EXPECT_NEAR(recorder.Take().Level(), hubLevel, 6);
    // Four seconds have been waited since the way back, so these last three hold nothing from
    // before it.
    EXPECT_THAT(NotesSince(Audio::Time() - 3), IsEmpty());
}

TEST_F(SongPreviewTest, OnlyOneSoundsAndNoneFollowsIntoTheNextScreen) {
    player.GoToHub();
    OpenIsland();
    TapPreview(Twinkle);
    player.Wait(1);
    // The same song in another mode has a row and a preview of its own, so this has to stop the
    // first one.
    TapPreview(Twinkle, ESongMode::Extreme);
    player.Wait(1);
    EXPECT_FALSE(ShowsPause(Twinkle));
    EXPECT_TRUE(ShowsPause(Twinkle, ESongMode::Extreme));

    TapPreview(Jasmine);
    const double changeTime = Audio::Time();
    player.Wait(2);
    // Silence of the drums shows that the former preview has ended, and the marimba that the new
    // one has taken over.
    EXPECT_THAT(NotesSince(changeTime, "Drum_Pop"), IsEmpty());
    EXPECT_FALSE(NotesSince(changeTime, "Misc_Marimba").empty());

    GUIController::Instance()->WelcomeScreen();
    WaitForNextScreen();
    // Leaving the screen stops the sound but keeps the manager ready, and no blocker may be left
    // to cover the next screen.
    EXPECT_TRUE(Previews().IsPreviewReady());
    EXPECT_FALSE(Previews().IsPlaying());
    EXPECT_FALSE(BlockerMaskFront::Instance()->IsShowing());
}

TEST_F(SongPreviewTest, EveryPackSoundsWithItsWholeBandAndDoesNotClip) {
    player.GoToHub();
    SoundRecorder recorder;
    for (const SongData& pack : SongDataManager::Instance()->GetSongPacks()) {
        SCOPED_TRACE(pack.songName);
        // The preview has to be built before its key can be played, as no song list is open here
        // to do it.
        Previews().CreateSongPack(pack);
        Previews().Play(PreviewKey::SongPack(pack.songId));
        player.Wait(0.3f);
        recorder.Take();
        player.Wait(3);
        const Recording song = recorder.Take();
        EXPECT_NEAR(song.Loudness(), -15, 5);
        EXPECT_LT(song.Peak(), 0.98f);

        const auto tracks = PackTracks::LayAll(pack);
        const auto concert = SongDataManager::Instance()->GetSongLevelPuzzles(pack.songId, pack.mapLevelCount);
        // Each puzzle of the concert gives one track, so a missing instrument shows in the count.
        // The tutorial is exempt.
        if (pack.songId != SongData::TutorialSongId) EXPECT_EQ(tracks.size(), concert.size());
        // Each track must still have notes in the last 16 columns of the first track's width: at
        // 128 columns, from column 112 on. A part that ends early would fail.
        for (const auto& track : tracks) EXPECT_TRUE(track.HasNotesFrom(tracks[0].GridCountX() - 16)) << track.InstrumentName();
    }
}

TEST_F(SongPreviewTest, AnAccompanimentRepeatsAndClosesWithItsEnding) {
    player.GoToHub();
    // Four quarters fill 16 columns, four to each note or rest. The ending is named by the id of
    // another melody, here the next one to be added.
    const auto add = [](int id, std::string notes, std::string ending) {
        MelodyData melody;
        melody.melodyId = Join(id), melody.lastBarId = ending, melody.notes = notes, melody.length = "1/4 1/4 1/4 1/4";
        melody.Init();
        SongDataManager::Instance()->AddMySongMelody(melody);
    };
    add(10'001, "C4 Z Z Z", "10002");
    add(10'002, "Z D4 Z Z", "");
    add(10'003, "C4 Z Z Z", "");
    const auto columns = [](int id, std::optional<int> width) {
        PuzzleRhythmData puzzle;
        puzzle.instrument = "Piano_Upright";
        puzzle.InitMySong("", id);
        std::vector<int> starts;
        for (const GridNote& note : PackTracks::Lay(puzzle, width)->Notes()) starts.push_back(note.gridX);
        return starts;
    };
    EXPECT_THAT(columns(10'001, {}), ElementsAre(0));
    // Width 48 holds three rounds of 16. The last is replaced by the ending, whose D4 is on the
    // second quarter: 32 + 4 = 36. Without a width the melody is laid once, without its ending.
    EXPECT_THAT(columns(10'001, 48), ElementsAre(0, 16, 36));
    EXPECT_THAT(columns(10'003, 48), ElementsAre(0, 16, 32));
}

TEST_F(SongPreviewTest, OwnSongsAreBuiltAheadWithoutRetuningTheGameAndLoop) {
    player.GoToHub();
    for (int id = 0; id < 8; ++id) {
        // A bar of three beats at tempo 180 lasts 3 * 60 / 180 = 1 second, which is the loop's
        // length checked below.
        SequencerSong song{
            {.songLengthBars = 1, .tempo = 180, .timeSignature = ETimeSignature::ThreeByFour, .scaleKey = Note::D1}, {}};
        song.songTracksData.emplace_back("Piano_Upright", 1, 0.5f).AddNote({.gridX = 0, .gridY = 7, .length = 4});
        UserSongData& own = UserSongManager::Instance()->AddMySongToList("Waltz", song);
        own.uniqueId = Join(id);
        own.songMainData.scaleKey = Note::D1;
    }
    // The game's key differs from the songs' D on purpose: if building a preview changed it, the
    // check for A1 would fail.
    NoteManager::Instance()->SetCurrentScaleKey(ScaleType::Minor, Note::A1);
    Previews().CreateMySongs();
    ASSERT_TRUE(player.WaitUntil([] { return !Previews().IsLoading(); }, 1));
    EXPECT_TRUE(Previews().Contains(PreviewKey::MySong("7")));
    EXPECT_EQ(NoteManager::Instance()->GetCurrentScaleKey(), Note::A1);

    const double start = Audio::Time();
    List().OnPreviewMySong(UserSongManager::Instance()->UserSongs()[7]);
    player.Wait(2);
    const std::vector<HandOver> notes = NotesSince(start);
    ASSERT_GE(notes.size(), 2u);
    // C sharp belongs to D major but not to A minor, so the row was read in the song's key and not
    // in the game's.
    EXPECT_EQ(notes[0].note, int(Note::C4_Sharp));
    EXPECT_NEAR(notes[1].time - notes[0].time, 1, 1e-6);

    // Building a song again while it plays ends its preview, and the music returns.
    Previews().CreateMySong(UserSongManager::Instance()->UserSongs()[7]);
    player.Wait(0.5f);
    EXPECT_TRUE(MusicManager::Instance()->IsMusicPlaying());
}

TEST_F(SongPreviewTest, ALevelIsAccompaniedByTheTracksOfThoseBefore) {
    player.GoToHub();
    // The lists run in parallel: the second entry of each says that level 1, puzzle 2 has track 3
    // at bar 5.
    Previews().customSongPuzzleBackgroundTrackData = {
        {.songName = "", .songId = 2, .level = {1, 1, 2, 3}, .puzzle = {1, 2, 1, 1}, .track = {3, 3, 2, 2}, .bar = {1, 5, 3, 7}}};
    EXPECT_THAT(Previews().GetOldCustomSongBackgroundTrackValues(2, 1), IsEmpty());
    // Track 3 is entered twice for level 1 but given once.
    EXPECT_THAT(Previews().GetOldCustomSongBackgroundTrackValues(2, 3), ElementsAre(3));
    EXPECT_THAT(Previews().GetOldCustomSongBackgroundTrackValues(2, 4), ElementsAre(3, 2));
    EXPECT_EQ(Previews().GetOldCustomSongBackgroundTrackBar(2, 1, 2), 5);
    // There is no entry for song 3, which is answered by -1.
    EXPECT_EQ(Previews().GetOldCustomSongBackgroundTrackBar(3, 1, 2), -1);
}

TEST_F(SongPreviewTest, AReconnectionEndsThePreviewAndLeavesTheListAlive) {
    player.GoToHub();
    OpenIsland();
    TapPreview(Twinkle);
    player.Wait(0.1f);  // the music is still on its way out
    List().ReloadSongObjects();
    player.Wait(1);
    EXPECT_TRUE(MusicManager::Instance()->IsMusicPlaying());
    EXPECT_FALSE(ShowsPause(Twinkle));
    // A second preview from the rebuilt rows shows that the list still works after the reload.
    TapPreview(Twinkle);
    player.Wait(1);
    EXPECT_THAT(NotesSince(Audio::Time() - 1), testing::Not(IsEmpty()));
}

TEST_F(SongPreviewTest, APackIsLaidOutInItsOwnOctaveAlsoAfterARiver) {
    player.GoToHub();
    const SongData& pack = *SongDataManager::Instance()->GetSongPack(Twinkle);
    GameController& game = *GameController::Instance();
    // Sets the state that the last level played leaves in the game, then lays the pack and gives
    // the row of its first note.
    const auto firstRow = [&](int lift, ELevelType last) {
        game.currentPuzzleOctaveLift = lift;
        game.currentLevelType = last;
        return PackTracks::LayAll(pack).front().Notes().front().gridY;
    };
    EXPECT_EQ(firstRow(1, ELevelType::RiverMelody), firstRow(1, ELevelType::Melody));
    // The lift does move the rows, so the equality above isn't met merely because both settings
    // are ignored.
    EXPECT_GT(firstRow(1, ELevelType::RiverMelody), firstRow(0, ELevelType::RiverMelody));
}
