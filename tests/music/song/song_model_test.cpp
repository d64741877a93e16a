// The song in memory: its texts, its note tables, changes of scale, and where it comes from and goes to.

#include "engine/data/content.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/json_utils.h"
#include "game/groups/data/music_collaboration_data.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/library/shared/server_song_template_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/song_json.h"
#include "game/music/song/track_note_controller.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "tests/driver/instrument_test.h"
#include "tests/driver/published_songs.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr const char* Piano = "Piano_Upright";
// Key order and number format matter, since a test compares this text with what SettingsText
// writes. The scale 24 reads as NoteScale::MaxCount, and then scaleType 1 and scaleKey 2 give
// Minor and D1.
const std::string Settings =
    R"({"songLengthBars":2,"activeTracks":2,"tempo":97.5,"metronome":true,"timeSignature":1,"scale":24,"scaleType":1,"scaleKey":2})";
// The three arrays run in parallel: the bass has notes at column 0, row 7, length 4 and at column
// 20, row 9, length 2. Two bars of 3/4 have 24 columns, so the columns run from 0 to 23. The
// tracks hold five notes together, a number a later test counts on.
const std::string Tracks = R"({"array":[)"
                           R"({"instrumentName":"Bass_Pop","trackNumber":1,"trackVolume":0.8,)"
                           R"("noteGridX":[0,20],"noteGridY":[7,9],"noteLengthSteps":[4,2]},)"
                           R"({"instrumentName":"Drum_Pop","trackNumber":2,"trackVolume":0.55,)"
                           R"("noteGridX":[0,4,8],"noteGridY":[0,1,6],"noteLengthSteps":[4,12,1]}]})";

UserSongManager& Library() { return *UserSongManager::Instance(); }

// The tests act on the one SequencerManager and the one song library, so whatever a test loads
// stays there for its next steps. Song() reads the two texts afresh on each call and can be
// changed freely.
class SongModelTest : public InstrumentTest {
protected:
    static SequencerManager& Model() { return *SequencerManager::Instance(); }
    static SequencerSong Song() { return *SongJson::Read(Settings, Tracks); }

    // Joins the warnings into one text, so that a test can search it for a phrase or compare it
    // with "" to show that nothing was reported.
    std::string Warnings() const {
        std::string all;
        for (const auto& line : player.LogLines()) all += line.level == ELogLevel::Warning ? line.text + "\n" : "";
        return all;
    }

    // The request returns before the notes have changed, so this waits for the work to end. A
    // failed ASSERT leaves only this helper, and the calling test goes on.
    void Transpose(ScaleType type, Note key) {
        Model().TransposeTrackNotesToCurrentScale(type, key);
        ASSERT_TRUE(player.WaitUntil([] { return !Model().IsTransposingTracks(); }));
    }

    // Track 1 is a piano with these notes, track 2 a drum.
    static void LoadTune(ScaleType type, Note key, std::string_view tune) {
        SequencerSong song = Song();
        song.songMainData.SetScale(type, key);
        Model().LoadFromData(&song);
        Model().ActivateSongScaleKey();
        NoteManager::Instance()->UpdateCurrentScaleNotes();
        SequencerTrackData track(Piano, 1, 1);
        for (const NoteGroup& group : NoteManager::GetNoteGroups(tune)) {
            // The column is the number of notes added so far, which puts the tune on columns 0, 1,
            // 2 and so on. Only the first note of a group is used, so chords don't belong in these
            // tunes.
            track.AddNote({int(track.noteGridX.size()), Instruments().GetNoteGridY(Piano, group.notes[0]), 1});
        }
        // The track carries number 1 and so takes the place of the bass that Song() brought along.
        Model().OverrideTrack(track);
    }

    // The way back from LoadTune: rows become note names again. Columns are left out, so a note
    // that was dropped shows as a shorter text and not as a gap.
    static std::string Tune() {
        std::vector<NoteGroup> groups;
        for (const GridNote& note : Model().GetTrack(1)->Notes()) groups.push_back({{Instruments().GetNote(Piano, note.gridY)}});
        return NoteManager::GetTextNoteGroups(groups);
    }
};

// ---- The two texts

TEST_F(SongModelTest, ASoundSongComesBackLetterForLetter) {
    const SequencerSong song = Song();
    EXPECT_EQ(song.songMainData, (SequencerMainData{2, 2, 97.5f, true, ETimeSignature::ThreeByFour, NoteScale::MaxCount,
                                                    ScaleType::Minor, Note::D1}));
    EXPECT_EQ(SongJson::SettingsText(song.songMainData), Settings);
    // Volumes such as 0.8 have no exact float, so the writer must give the short form and not
    // 0.800000012.
    EXPECT_EQ(SongJson::TracksText(song.songTracksData), Tracks);
    EXPECT_EQ(Warnings(), "");
}

TEST_F(SongModelTest, OldAndBadSettingsAreBroughtIntoRange) {
    // The first case has an old scale number, 13, which gives Minor and D1 whatever scaleType
    // says. The second has no scale at all and becomes Major in C1 despite its scaleType and
    // scaleKey. Numbers out of range go to the nearest limit: 20 bars become 16, tempo 900 becomes
    // 185 and tempo 0 becomes 60. An unknown time signature turns into 4/4.
    const std::pair<const char*, SequencerMainData> cases[] = {
        {R"({"songLengthBars":20,"tempo":900,"scale":13,"scaleType":4})",
         {16, 0, 185, false, ETimeSignature::FourByFour, NoteScale::MaxCount, ScaleType::Minor, Note::D1}},
        {R"({"songLengthBars":4,"tempo":100,"scaleType":1,"scaleKey":5})",
         {4, 0, 100, false, ETimeSignature::FourByFour, NoteScale::MaxCount, ScaleType::Major, Note::C1}},
        {R"({"songLengthBars":-1,"activeTracks":-2,"tempo":0,"timeSignature":7,"scale":99,"scaleType":-1,"scaleKey":2000000000})",
         {1, 0, 60, false, ETimeSignature::FourByFour, NoteScale::MaxCount, ScaleType::Major, Note::C1}},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(SongJson::Read(text, "[]")->songMainData, expected) << text;
    EXPECT_THAT(Warnings(), HasSubstr("tempo is out of range"));
    // Nothing comes back when both texts are useless. One readable text is enough for a song, as
    // the test of cut-off texts shows with either of them empty.
    EXPECT_FALSE(SongJson::Read("", "no song"));
}

TEST_F(SongModelTest, UnknownInstrumentsAndNotesOutOfRangeGoAndTheLogSaysSo) {
    // Of the eleven columns in the drum track, eight are refused: -1, 24, row 7, row -1, length
    // -4, 1e30, a list and null. The eleventh has no length and counts as incomplete. The text
    // "23" passes as a number and its length 999 is cut to 255. The nested "later" object repeats
    // known keys, which must not leak into the track around it.
    const auto song = SongJson::Read(Settings, R"({"array":[
        {"instrumentName":"Kazoo","trackNumber":1,"noteGridX":[0],"noteGridY":[0],"noteLengthSteps":[4]},
        {"instrumentName":"Bass_Pop","trackNumber":21},
        {"instrumentName":"Drum_Pop","trackNumber":2,"trackVolume":9,
         "later":{"trackNumber":7,"noteGridX":[[1]]},
         "noteGridX":[0,-1,24,4,4,4,1e30,[2],null,"23",8],"noteGridY":[6,0,0,7,-1,0,0,0,0,0,0],
         "noteLengthSteps":[4,4,4,4,4,-4,4,4,4,999]}]})");
    ASSERT_TRUE(Model().LoadFromData(&*song));
    EXPECT_THAT(Model().GetTrackInstrumentNames(), ElementsAre("Drum_Pop"));
    // The settings claim 2 active tracks, but the count follows the tracks that are left, and the
    // drum moves from number 2 to 1.
    EXPECT_EQ(Model().ActiveTracks(), 1);
    EXPECT_THAT(Model().GetTrack(1)->Notes(), ElementsAre(GridNote{0, 6, 4}, GridNote{23, 0, 255}));
    EXPECT_EQ(Model().GetTrack(1)->trackVolume, 1);
    for (const char* said :
         {"instrumentName is unknown", "trackNumber is out of range", "1 incomplete notes", "8 notes outside"}) {
        EXPECT_THAT(Warnings(), HasSubstr(said));
    }
}

TEST_F(SongModelTest, ATextThatIsCutOffAnywhereKeepsItsWholeNotesAndInventsNone) {
    const SequencerSong whole = Song();
    size_t mostNotes = 0;
    // Tries every proper beginning of the text, from nothing up to all but the last brace.
    for (size_t length = 0; length < Tracks.size(); ++length) {
        const auto song = SongJson::Read(Settings, Tracks.substr(0, length));
        Model().LoadFromData(&*song);
        size_t count = 0;
        for (size_t index = 0; index < Model().Tracks().size(); ++index) {
            const std::vector<GridNote> notes = Model().Tracks()[index]->Notes();
            // A cut through the length 12 leaves a 1 that looks like a whole number. Comparing
            // with the sound song catches a note made from such a remainder. Comparing by index
            // works because a cut takes tracks away only at the end.
            EXPECT_THAT(notes, testing::IsSubsetOf(whole.songTracksData[index].Notes())) << length;
            count += notes.size();
        }
        // The exchange stores the new count and returns the one before, so a longer text may not
        // yield fewer notes than a shorter one.
        EXPECT_GE(count, std::exchange(mostNotes, count)) << length;
    }
    EXPECT_EQ(mostNotes, 5);
    EXPECT_THAT(Warnings(), HasSubstr("song tracks: cut off"));

    for (size_t length = 0; length < Settings.size(); ++length) {
        const auto song = SongJson::Read(Settings.substr(0, length), Tracks);
        EXPECT_EQ(song->songTracksData, whole.songTracksData) << length;
        // Holds even where the cut comes before activeTracks, so the number must be taken from the
        // tracks.
        EXPECT_EQ(song->songMainData.activeTracks, 2);
    }
}

TEST_F(SongModelTest, AForgedTextGivesNoMoreThanAGridHolds) {
    // Each object ends with a comma so that copies can be strung together; the "{}]" added at the
    // end closes the list after the last comma.
    const auto trackOf = [](std::string_view instrument, int number, std::string_view columns) {
        return Join(R"({"instrumentName":")", instrument, R"(","trackNumber":)", number, R"(,"noteGridX":[)", columns,
                    R"(],"noteGridY":[0,0,0],"noteLengthSteps":[1,2,3]},)");
    };
    std::string text = Join("[", trackOf("Special_Joker_Notes", 3, "0"), trackOf("Drum_Pop", -5, "0"));
    for (int copy = 0; copy < 5000; ++copy) text += trackOf(Piano, 2, "4,4,5");
    const auto song = SongJson::Read(Settings, text + "{}]");
    ASSERT_EQ(song->songTracksData.size(), 2);
    // The texts give the numbers 3, -5 and 2, so this 1 is a corrected value.
    EXPECT_EQ(song->songTracksData[0].trackNumber, 1);
    // Two notes share column 4 and row 0. The first, with length 1, stays, the second is dropped,
    // and column 5 keeps its own length 3. The 5000 copies of the track leave a single one.
    EXPECT_THAT(song->songTracksData[1].Notes(), ElementsAre(GridNote{4, 0, 1}, GridNote{5, 0, 3}));
    EXPECT_THAT(Warnings(), HasSubstr("tracks that stand twice"));

    // Nesting this deep would exhaust the stack of a reader that recursed without a limit.
    EXPECT_THAT(SongJson::Read(Settings, std::string(100'000, '['))->songTracksData, IsEmpty());
}

TEST_F(SongModelTest, TheTasksOfStudyGroupsComeBackLetterForLetterAndLoseOnlyWhatIsDamaged) {
    const JsonDocument templates = Content::ReadJson("backend/taskTemplates.json");
    ASSERT_TRUE(templates.Root()["composer"]);
    for (const auto [name, text] : templates.Root()["composer"]) {
        // Each template is a text that holds JSON itself, with the settings and the eight track
        // slots as further texts inside it.
        const JsonDocument task(text.Text());
        std::vector<std::string> slots, written;
        for (int slot = 1; slot <= 8; ++slot) slots.emplace_back(task.Root()[Join("jsonTrackData_", slot)].Text());
        const auto song = SongJson::ReadWithTrackTexts(task.Root()["jsonMainData"].Text(), slots);
        for (const SequencerTrackData& track : song->songTracksData) written.push_back(SongJson::TrackText(track));
        // Unused slots are empty texts, so the written list is filled up with empty ones to
        // compare all eight.
        written.resize(8);
        EXPECT_EQ(written, slots) << name;
    }
    EXPECT_EQ(Warnings(), "");

    const std::string bass = SongJson::TrackText(Song().songTracksData[0]), drums = SongJson::TrackText(Song().songTracksData[1]);
    const std::string damaged[] = {"no track", drums.substr(0, drums.rfind("2,1]")), "", bass};  // cut inside the length 12
    const auto song = SongJson::ReadWithTrackTexts(Settings, damaged);
    ASSERT_EQ(song->songTracksData.size(), 2);
    // The bass stands in the last slot but comes first, so the order follows the track number and
    // not the slot.
    EXPECT_EQ(song->songTracksData[0], Song().songTracksData[0]);
    // The cut leaves "[4,1", and that 1 must not pass as the length of the second note.
    EXPECT_THAT(song->songTracksData[1].Notes(), ElementsAre(GridNote{0, 0, 4}));
}

// ---- Tracks and note tables

TEST_F(SongModelTest, TracksCloseUpAndASavedOneReplacesItsOldSelf) {
    const SequencerSong song = Song();
    Model().LoadFromData(&song);
    // Two bars of three beats make 6.
    EXPECT_EQ(Model().gridSlotsCountX, 6);
    EXPECT_EQ(Model().CreateTrack(Piano).trackNumber, 3);
    Model().RemoveTrack(1);
    EXPECT_EQ(Model().ActiveTracks(), 2);

    SequencerTrackNoteController notes;
    notes.Init(Piano);
    // AddNote takes row, column and length, while GridNote lists column, row and length. The last
    // three calls miss the grid by one column, by one row above and by one row below; the first is
    // kept although its length 2 reaches past column 23.
    notes.AddNote(5, 23, 2), notes.AddNote(5, 24, 2), notes.AddNote(notes.GridCountY(), 0, 2), notes.AddNote(-1, 0, 2);
    EXPECT_THAT(Model().GetTrackInstrumentNames(), ElementsAre("Drum_Pop", Piano));
    EXPECT_THAT(notes.Notes(), ElementsAre(GridNote{23, 5, 2}));
}

TEST_F(SongModelTest, TheNoteTableKnowsChordsOverlapsAndTheNextNote) {
    SequencerTrackNoteController notes;
    notes.Init(Piano, 4);
    for (const int row : {0, 4, 7}) notes.AddNote(row, 8, 4);
    // Three notes in a column are a chord and two are an interval; taking away row 4 turns the one
    // into the other.
    EXPECT_TRUE(notes.IsChordGridX(8) && notes.IsChordOccupied(8) && !notes.IsIntervalGridX(8));
    notes.RemoveNote(4, 8);
    EXPECT_TRUE(notes.IsIntervalGridX(8) && !notes.IsChordOccupied(8));

    // The note in row 0 covers columns 8 to 11. Columns 6 and 7 are therefore free, a length of 2
    // from column 7 touches it, and column 12 is the first free one behind it.
    for (const auto& [column, length, overlaps] :
         {std::tuple(6, 2, false), {7, 2, true}, {11, 1, true}, {12, 4, false}, {0, 16, true}}) {
        EXPECT_EQ(notes.IsGridOccupied(0, column, length), overlaps) << column;
    }
    notes.AddNote(0, 0, 1);

    // The notes from column 8 move to 12 and, with length 4, end exactly at the last of the 16
    // columns. They come back sorted by column and then by row.
    notes.ShiftRight(4);
    EXPECT_THAT(notes.Notes(), ElementsAre(GridNote{4, 0, 1}, GridNote{12, 0, 4}, GridNote{12, 7, 4}));
}

// ---- Transposing

TEST_F(SongModelTest, NotesFollowScaleAndKey) {
    using enum ScaleType;
    using enum Note;
    // A note keeps its degree in the scale. From B major to C major the pitch falls by 11
    // semitones: B3 becomes C3, D#4 becomes E3, and C#3 would become D2, below the grid, so it
    // goes. Degrees the new scale lacks go too: from major to minor pentatonic D and A vanish,
    // while E becomes D#.
    const struct {
        ScaleType from;
        Note fromKey;
        const char* before;
        ScaleType to;
        Note toKey;
        const char* after;
    } cases[] = {
        {Major, C1, "C3 E4 B4", Major, D1, "D3 F#4 C#5"},
        {Major, B1, "C#3 B3 D#4", Major, C1, "C3 E3"},
        {Major, C1, "C4 E4 A4", Minor, C1, "C4 D#4 G#4"},
        {Major, C1, "C4 E4 B4", Chromatic, C1, "C4 E4 B4"},
        {Chromatic, C1, "C4 C#4 E4", Major, C1, "C4 E4"},
        {Major, C1, "C4 D4 E4 F4 G4 A4 B4", Minor_Pentatonic, C1, "C4 D#4 F4 G4 A#4"},
        {Major_Pentatonic, C1, "C4 D4 E4 G4 A4", Minor, C1, "C4 D4 D#4 G4 G#4"},
        {Minor_Pentatonic, A1, "A3 C4 G4", Major, G1, "G3 B3 F#4"},
    };
    for (const auto& [from, fromKey, before, to, toKey, after] : cases) {
        LoadTune(from, fromKey, before);
        Transpose(to, toKey);
        EXPECT_EQ(Tune(), after) << before;
        // The rows of a drum track stand for drums and not for pitches, so a change of scale must
        // leave them alone.
        EXPECT_EQ(Model().GetTrack(2)->Notes(), Song().songTracksData[1].Notes());
    }
}

TEST_F(SongModelTest, ChangesThereAndBackLoseNothing) {
    LoadTune(ScaleType::Major, Note::C1, "E4 B6");
    Model().TransposeTrackNotesToCurrentScale(ScaleType::Major, Note::A1);  // the next is asked before this one has run
    Transpose(ScaleType::Major, Note::C1);
    EXPECT_EQ(Tune(), "E4 B6");
    // E and B are not in C minor. They survive the detour through the chromatic scale only if
    // their degrees in C major are remembered; then E4 becomes D#4 and B6 becomes A#6.
    Transpose(ScaleType::Chromatic, Note::C1);
    Transpose(ScaleType::Minor, Note::C1);
    EXPECT_EQ(Tune(), "D#4 A#6");
}

// ---- Sources and names

TEST_F(SongModelTest, MadeUpNamesAreFree) {
    // The names already taken, then the name to be offered. "My Song 2" leads to 03, so the ending
    // is compared as a number and not as text.
    const std::pair<std::vector<std::string>, const char*> cases[] = {{{}, "My Song 01"},
                                                                      {{"My Song"}, "My Song 01"},
                                                                      {{"My Song 01", "My Song 02"}, "My Song 03"},
                                                                      {{"My Song 2"}, "My Song 03"}};
    for (const auto& [names, expected] : cases) {
        // The library outlives each case, so the names of the one before must go first.
        for (const std::string& name : Library().GetMySongNames()) Library().RemoveMySong(name);
        for (const std::string& name : names) Library().UpdateMySong(name, Song());
        EXPECT_EQ(Model().GetTemplateSongName(), expected);
    }
    EXPECT_EQ(Model().GetTemplateSongName("Practice"), "Practice");
    Library().UpdateMySong("Practice", Song());
    EXPECT_EQ(Model().GetTemplateSongName("Practice"), "Practice 01");
    const std::string longest = "The old mill by the river sings at night";  // 40 letters
    Library().UpdateMySong(longest, Song());
    // A name has room for 40 letters; " 01" needs three of them, so the title is cut to 37.
    EXPECT_EQ(Model().GetTemplateSongName(longest), "The old mill by the river sings at ni 01");

    Model().isImportedSong = true;
    Model().SetImportedSongName("Song [Live]");
    // Saved only after the import was named. The auto-save name stays at 01, while the current
    // name looks again and finds 02 free.
    Library().UpdateMySong("Song (Live) 01", Song());
    EXPECT_EQ(Model().GetCurrentAutoSaveSongName(), "Song (Live) 01");
    EXPECT_EQ(Model().GetCurrentSongName(), "Song (Live) 02");
}

TEST_F(SongModelTest, TheComposerOpensTheMarkedSongTheLastEditedOrANewOne) {
    ListPublishedSong("a1", "Waltz", Song());
    SequencerSong waltz = Song();
    // The tempo of 70 tells the player's own Waltz from the published one, which has 97.5.
    waltz.songMainData.tempo = 70;
    Library().UpdateMySong("Waltz", waltz);
    SaveManager::Instance()->SetMySequencerSong("Waltz");
    SaveManager::Instance()->SetInstrumentPurchased("Guitar_Acoustic", true);

    Model().SetLoadingSharedSong("a1", "Waltz");
    Model().LoadCurrentSong();
    Library().UpdateMySong(Model().GetCurrentAutoSaveSongName(), Model().Song());
    // The opened song is saved under a name of its own, so the player's Waltz is not overwritten.
    EXPECT_EQ(SequencerSong(*Library().GetMySongDataWithName("Waltz 02")), Song());

    SceneLauncher::Instance()->previousSceneType = ESceneType::Sequencer;
    // Leaving the composer for the hub drops the mark for the shared song, and the next load
    // returns to the last edited one.
    SceneLauncher::OnStartLoading().Raise(ESceneType::Hub);
    Model().LoadCurrentSong();
    EXPECT_EQ(Model().Tempo(), 70);
    EXPECT_EQ(Model().GetCurrentAutoSaveSongName(), "Waltz");

    // The save still names Waltz, but the song is gone, so a new one is made; the guitar bought
    // above is in it.
    Library().RemoveMySong("Waltz");
    Model().LoadCurrentSong();
    EXPECT_TRUE(Model().IsNewSong());
    EXPECT_EQ(Model().GetCurrentSongName(), "My Song 01");
    EXPECT_THAT(Model().GetTrackInstrumentNames(), ElementsAre("Guitar_Acoustic", "Drum_Djembe"));
    EXPECT_EQ(Model().gridSlotsCountX, 16);

    Model().LoadMyOrSharedSongWithId("gone");
    // An unknown id must empty the model instead of leaving the tracks of the song before.
    EXPECT_THAT(Model().Tracks(), IsEmpty());
}

TEST_F(SongModelTest, PacksTemplatesTasksAndPracticeRunsAreLoadedFromTheirStores) {
    // Each store gets its own tempo, by which the checks below recognise where a song came from.
    const auto songAt = [](float tempo) {
        SequencerSong song = Song();
        song.songMainData.tempo = tempo;
        song.songMainData.SetScale(ScaleType::Chromatic, Note::C1);
        return song;
    };
    MusicCollaborationData task;
    task.collaborationType = "StudyComposeTask";
    task.SetSong(songAt(64));
    SaveManager::Instance()->SetCreatedCollaborations(JsonUtils::ToJson(std::vector{task}));
    const std::string tracks = SongJson::TracksText(Song().songTracksData);
    ServerCustomSongPackManager::Instance()->AddCustomSongPackItem(
        {.songId = 14,
         .songInfoScaleType = ScaleType::Minor,
         .jsonMainData = SongJson::SettingsText(songAt(61).songMainData),
         .jsonTracksData = tracks});
    ServerSongTemplateManager::Instance()->AddTemplateItem({.name = "Rock",
                                                            .category = ESongTemplateCategory::Beats,
                                                            .jsonMainData = SongJson::SettingsText(songAt(62).songMainData),
                                                            .jsonTracksData = tracks});
    PracticeModeManager::Instance()->ApplyPreset({.tempo = 65});
    PracticeModeManager::Instance()->CreateTracksData();
    SceneLauncher::Instance()->currentSceneType = ESceneType::Sequencer;

    SequencerManager& model = Model();
    GameController& game = *GameController::Instance();
    constexpr float NewSong = 120;
    // The order counts for the last three: the way back is unset at first, then leads to the
    // results, and then also names a copy that doesn't exist. ResetSongLoadTypes does not touch it
    // between them.
    const std::pair<std::function<void()>, float> ways[] = {
        {[&] { model.isCustomSongPack = true, model.customSongPackId = 14, model.LoadCurrentSong(); }, 61},
        {[&] { model.isCustomSongPack = true, model.customSongPackId = 99, model.LoadCurrentSong(); }, NewSong},
        {[&] { model.SetLoadingSongTemplate("Rock", ESongTemplateCategory::Beats), model.LoadCurrentSong(); }, 62},
        {[&] { model.LoadCollaborationSong(); }, NewSong},
        {[&] { game.wayBack = {.to = EWayBack::ComposeResults}, model.LoadCollaborationSong(); }, 64},
        {[&] { game.wayBack.copyId = "u", model.LoadCollaborationSong(); }, NewSong},
    };
    for (const auto& [load, tempo] : ways) {
        model.ResetSongLoadTypes();
        load();
        EXPECT_EQ(model.Tempo(), tempo);
        EXPECT_EQ(model.markedScale, tempo == 61 ? ScaleType::Minor : ScaleType::Chromatic);
        EXPECT_EQ(model.gridSlotsCountX, tempo == NewSong ? 16 : 6) << tempo;
        EXPECT_EQ(model.Tracks().size(), 2) << tempo;
    }
    model.LoadPracticeModeSong();
    EXPECT_EQ(model.Tempo(), 65);
    EXPECT_EQ(model.Tracks().at(0)->Notes(), PracticeModeManager::Instance()->PracticeSong()->songTracksData[0].Notes());
}

TEST_F(SongModelTest, APentatonicPracticeRunOpensInTheFullScale) {
    LoadTune(ScaleType::Minor_Pentatonic, Note::A1, "A3 C4 G4");
    Model().ImportPracticeData({*Model().MainData(), {*Model().GetTrack(1)}});
    ASSERT_TRUE(player.WaitUntil([] { return !Model().IsTransposingTracks(); }));
    // The five notes of the pentatonic scale are all in the full minor scale, so the scale widens
    // and the tune stays as it was.
    EXPECT_EQ(Model().ScaleType(), ScaleType::Minor);
    EXPECT_EQ(Tune(), "A3 C4 G4");
    EXPECT_EQ(Model().GetTrack(1)->trackVolume, 0.8f);
    EXPECT_EQ(Model().GetCurrentAutoSaveSongName(), "Practice");
}

}  // namespace
