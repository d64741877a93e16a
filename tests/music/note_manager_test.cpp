/*
 * Checks the names of notes, the scales and their colours, chords, and the notes that puzzles
 * draw. Choosing a scale and applying it are two steps: SetCurrentScaleKey announces the change,
 * and the notes follow in the next frame or at once through UpdateCurrentScaleNotes. Most tests
 * work on a note manager created on its own, starting in C major; the last one uses the instrument
 * fixture, since instrument rows depend on the scale as well.
 */
#include "game/music/theory/note_manager.h"

#include "game/core/context/game_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/song/sequencer_manager.h"
#include "tests/driver/instrument_test.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using enum Note;

class NoteManagerTest : public EngineTest {
protected:
    // Applies the scale at once, so a test need not run a frame before it reads the notes.
    void Use(ScaleType type, Note key) {
        notes.SetCurrentScaleKey(type, key);
        notes.UpdateCurrentScaleNotes();
    }
    static NoteGroup Group(std::string_view text) { return NoteManager::GetNoteGroup(text); }

    NoteManager& notes = *Instantiate("core/note_manager")->Get<NoteManager>();
    GameController& game = *GameController::Instance();
};

TEST_F(NoteManagerTest, EveryNoteHasOneNameAndNothingElseIsOne) {
    // Going there and back for each note, Z included, proves that no two share a name.
    for (Note note = Z; note <= C8; note = note + 1) {
        EXPECT_EQ(notes.GetSheetDataNote(notes.GetSheetDataNoteString(note)), note);
    }
    EXPECT_EQ(notes.GetSheetDataNote("D#4"), D4_Sharp);
    // Lower case, flats, E sharp, notes beyond C1 to C8 and stray characters all give Z, not the
    // nearest guess.
    for (const char* wrong : {"", "4", "c4", "Db4", "E#4", "C#8", "C0", "C44", " C4"}) {
        EXPECT_EQ(notes.GetSheetDataNote(wrong), Z) << wrong;
    }
    EXPECT_EQ(notes.GetSheetDataNoteString(MaxValue), "");
    EXPECT_EQ(notes.GetNoteLetter(C8), "Z");
    EXPECT_EQ(notes.GetScaleKeyText(C4_Sharp), "C# / Db");
    EXPECT_EQ(notes.GetScaleKeyText(Z), "");
    EXPECT_NEAR(notes.GetPitchShift(C4, C5), 2, 0.001f);
}

TEST_F(NoteManagerTest, MelodiesAndLengthsAreReadAndWritten) {
    // The double space makes an empty group of its own, so there are four groups. Both it and the
    // x become Z, but the x survives as a stamp, which is not written back as text.
    const std::vector<NoteGroup> melody = notes.GetNoteGroups("C4-E4  x D#4");
    EXPECT_THAT(melody, ElementsAre(NoteGroup{{C4, E4}}, NoteGroup{{Z}}, NoteGroup{{Z}}, NoteGroup{{D4_Sharp}}));
    EXPECT_EQ(melody[2].stamp, "x");
    EXPECT_EQ(notes.GetTextNoteGroups(melody), "C4-E4 Z Z D#4");
    EXPECT_THAT(notes.GetNoteLength("1/4 1/8 x 1/16"), ElementsAre(1, 0.5f, 0.25f));
    // A length of 0.75 has no name and leaves an empty place between two spaces, so the third
    // length stays third.
    EXPECT_EQ(notes.GetTextNoteLength(std::vector{1.f, 0.75f, 0.25f}), "1/4  1/16");
}

TEST_F(NoteManagerTest, ANewScaleTakesItsNotesInTheNextFrame) {
    notes.SetCurrentScaleKey(ScaleType::Minor_Pentatonic, A1);
    EXPECT_EQ(notes.GetCurrentSongInfoScaleType(), ScaleType::Minor_Pentatonic);
    // The type has changed but the notes are still those of C major: seven octaves of 7 notes plus
    // C8 make 50.
    EXPECT_EQ(notes.ScaleNotes().size(), 50u);
    player.Frames();
    EXPECT_THAT(notes.GetScaleNoteSelection(C4, C5, false), ElementsAre(C4, D4, E4, G4, A4, C5));
    EXPECT_EQ(notes.CurrentScaleOctaveSize(), 5);

    // Has to come before the next change, or the scale in A would not be the one remembered as
    // previous.
    notes.UpdatePreviousScaleNotes();
    notes.SetCurrentScaleKey(NoteScale::Major_F_Sharp);
    player.Frames();
    EXPECT_EQ(notes.GetCurrentScaleKey(), F1_Sharp);
    EXPECT_EQ(notes.PreviousScale().key, A1);
    // F sharp minor pentatonic begins F sharp, A, so A4 is number 2. In the F sharp major just
    // chosen A does not occur.
    EXPECT_EQ(notes.GetSongInfoScaleNoteNumber(A4), 2) << "the song's own type stays, in the new key";
}

// The tables of content/ must agree with each other and with music.
TEST_F(NoteManagerTest, InEveryScaleAndKeyColoursFollowTheDistanceFromTheKey) {
    for (const ScaleType type : Enum::Values<ScaleType>()) {
        for (Note key = C1; key <= B1; key = key + 1) {
            Use(type, key);
            ASSERT_NE(notes.GetScaleTypeText(type), "");
            for (const Note note : notes.ScaleNotes()) {
                // The octave is added first because a note can lie below the key: C1 in the key of
                // B1 is -11, which becomes 1 instead of a negative remainder.
                const int distance = (note + SemitonesPerOctave - key) % SemitonesPerOctave;
                ASSERT_EQ(notes.GetScaleNoteColor(note), notes.chromaticColors.at(distance)) << Enum::Name(type);
                ASSERT_EQ(notes.GetScaleNoteNumber(note) == 1, distance == 0);
            }
        }
    }
    EXPECT_EQ(notes.GetScaleNoteColor(Z), notes.scaleColorEmpty);
    // Base colours count from C and not from the current key: G is 7 semitones above C, while the
    // loop has ended in the key of B.
    EXPECT_EQ(notes.GetBaseNoteColor(G3), notes.chromaticColors[7]);
    EXPECT_EQ(notes.GetDrumRowColor(-1), notes.scaleColorEmpty);

    EXPECT_EQ(notes.GetVirtualPianoDefaultColor(2), notes.chromaticColors[2]);
    game.currentLevelType = ELevelType::RiverMelody;
    EXPECT_EQ(notes.GetVirtualPianoDefaultColor(2), notes.GetDrumRowColor(2)) << "a pad has the colour of its blocks";
    EXPECT_EQ(notes.GetVirtualPianoLightColor(9), notes.virtualPianoDisabledColor) << "on the wheel, but no pad";
}

TEST_F(NoteManagerTest, EveryTriadIsNamedAfterWhatItSoundsLike) {
    for (const ScaleType type : {ScaleType::Major, ScaleType::Minor}) {
        Use(type, E1);
        for (const Note root : notes.GetScaleNoteSelection(E3, D4_Sharp, false)) {
            // Two scale steps and two more give the third and the fifth above the root.
            const std::vector<Note> chord = notes.GetScaleChordNotes(root, {2, 2});
            // The fifth is tested first, since a diminished chord has a minor third too and would
            // otherwise pass as minor.
            const std::string quality = chord[2] - root == 6 ? "dim" : chord[1] - root == 3 ? "minor" : "major";
            // The fifth is at the bottom with root and third an octave up, so the root has index
            // 1. The name must be found from the sounding notes and not from the lowest one.
            const NoteGroup inverted{{chord[2], root + 12, chord[1] + 12}};
            EXPECT_EQ(notes.GenerateTriadChordName(inverted), Join(notes.GetScaleKeySimpleText(root), " ", quality, "\nchord"));
            EXPECT_EQ(notes.TriadChordRootNoteArrayIndex(), 1);
            // Upper-case letters come before 'a', so this tells a major numeral such as IV from a
            // lower-case one. Neither this call nor the index takes a chord; they go by the one
            // just named.
            EXPECT_EQ(notes.GeneratePuzzleTriadChordBlockNumber()[0] < 'a', quality == "major");
        }
    }
    Use(ScaleType::Major, C1);
    ASSERT_TRUE(notes.IsChordTriad(Group("E4-A4-C5")));
    EXPECT_EQ(notes.GeneratePuzzleTriadChordBlockLetter(Group("E4-A4-C5").notes), "Am");
    EXPECT_EQ(notes.GeneratePuzzleTriadChordBlockNumber(), "vi");
    // A seventh chord passes as well. Refused are notes not stacked in thirds, a doubled root, too
    // few notes, a Z, and a chord with C sharp, which is not in C major.
    EXPECT_TRUE(notes.IsChordTriad(Group("C4-E4-G4-B4")));
    for (const char* other : {"C4-D4-E4", "C4-E4-G4-C5", "C4-E4", "Z-E4-G4", "A4-C#5-E5"})
        EXPECT_FALSE(notes.IsChordTriad(Group(other))) << other;
    notes.SetCurrentSongInfoScaleType(ScaleType::Major_Pentatonic);
    EXPECT_EQ(notes.GenerateTriadChordName(Group("C4-E4-A4")), "");

    EXPECT_EQ(notes.GetIntervalPuzzleName(7), "Fifth");
    EXPECT_EQ(notes.GetIntervalBlockName(0) + notes.GetIntervalBlockName(13), "");
}

TEST_F(NoteManagerTest, PlacesInAScale) {
    // Four steps above G7 would be D8, past the last note, so only the root is returned. A root
    // outside the scale gives nothing at all.
    EXPECT_THAT(notes.GetScaleIntervalNotes(G7, 4), ElementsAre(G7));
    EXPECT_THAT(notes.GetScaleIntervalNotes(C4_Sharp, 1), IsEmpty());
    // Counts places in the scale with both ends included, so C to E is a third and not 4
    // semitones.
    EXPECT_EQ(notes.GetIntervalBetweenNotes(Group("C4-E4")), 3);
    // With the last argument true, a range that holds a single note still yields two, the second
    // being a neighbour in the scale.
    EXPECT_THAT(notes.GetScaleNoteSelection(E4, E4, true), ElementsAre(E4, D4));
    EXPECT_THAT(notes.GetScaleNoteSelection(D4_Sharp, E4, true), ElementsAre(E4, F4));
    EXPECT_EQ(notes.GetBaseScaleNoteNumber(C4_Sharp), 1);

    Use(ScaleType::Major, D1);
    EXPECT_EQ(notes.GetScaleOctaveNoteIndex(C4_Sharp), 6);
    notes.CreatePentatonicScaleNotes();
    // The pentatonic of D major is D, E, F sharp, A, B, which leaves out G.
    EXPECT_TRUE(notes.IsPentatonicScaleNote(F4_Sharp));
    EXPECT_FALSE(notes.IsPentatonicScaleNote(G4));

    // Neither type nor key is usable here; the manager must fall back on a scale in which C is
    // number 1.
    Use(ScaleType::MaxCount, Z);  // a song pack with an unknown scale
    notes.ResetScaleNotesPool();
    EXPECT_EQ(notes.GetScaleNoteNumber(C4), 1);
}

TEST_F(NoteManagerTest, ALevelDrawsEachBaseNoteOnceAlsoWhenItIsResumed) {
    game.currentPuzzleInstrument = "Piano_Upright";
    game.currentLevelType = ELevelType::Chord;
    const Note c = notes.GetInstrumentBaseScaleNote();
    // Without this, C1 could not be told from the instrument's own C in the expected draws.
    ASSERT_GT(c, C1);
    // Starting at 0 is a new level, at 2 a resumed one; loading the scene begins a new round of
    // draws in both.
    for (const int firstPuzzle : {0, 2}) {
        SceneLauncher::OnStartLoading().Raise(ESceneType::Puzzle);
        std::vector<Note> drawn;
        for (int puzzle = firstPuzzle; puzzle < firstPuzzle + 5; ++puzzle) {
            game.currentPuzzleNumber = puzzle;
            // Runs before each puzzle and must not bring back base notes that are already drawn,
            // or one could come twice.
            notes.ResetScaleNotesPool();
            drawn.push_back(notes.GetValidBaseNote());
        }
        // The first four draws are C, D, E and F in the instrument's octave, in an order left
        // open; the fifth is C1.
        EXPECT_THAT(drawn, UnorderedElementsAre(c, c + 2, c + 4, c + 5, C1));
        EXPECT_EQ(drawn.back(), C1);
    }
    Use(ScaleType::Major, G1);
    EXPECT_EQ(notes.ScaleNotes()[notes.GetInstrumentBaseScaleNoteIndex("Piano_Upright")], c + 7);
}

TEST_F(NoteManagerTest, TheComposerOpensInItsSongsScale) {
    // The song's scale is only stored here. The hub still has C as its key, and D takes over when
    // the composer starts to load.
    Instantiate("core/sequencer_manager")->Get<SequencerManager>()->SetSongScale(ScaleType::Minor, D1);
    notes.SetPrechromaticScaleType(ScaleType::Major);
    SceneLauncher::OnStartLoading().Raise(ESceneType::Hub);
    EXPECT_EQ(notes.GetCurrentScaleKey(), C1);
    SceneLauncher::OnStartLoading().Raise(ESceneType::Sequencer);
    EXPECT_EQ(notes.GetCurrentScaleKey(), D1);
    EXPECT_EQ(notes.GetPreChromaticScaleType(), ScaleType::Chromatic);
}

using NotesOfInstrumentsTest = InstrumentTest;

TEST_F(NotesOfInstrumentsTest, RowsAndPuzzleNotesFollowTheScaleAndTheInstrument) {
    NoteManager& notes = *NoteManager::Instance();
    notes.SetCurrentScaleKey(ScaleType::Major, D1);
    // With false the instruments are not told, so the piano's first row stays at C3. The scale is
    // then set again to have a change waiting for the next frame, which moves the row to C3_Sharp.
    notes.UpdateCurrentScaleNotes(false);
    EXPECT_EQ(Instruments().GetNote("Piano_Upright", 0), C3);
    notes.SetCurrentScaleKey(ScaleType::Major, D1);
    player.Frames();
    EXPECT_EQ(Instruments().GetNote("Piano_Upright", 0), C3_Sharp);
    EXPECT_EQ(notes.GetInstrumentBaseScaleNote("Bass_Pop"), C2_Sharp);
}
