// Runs are judged by a music theory of this file's own.

#include <set>

#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_data.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/runs/practice_mode_analyze_manager.h"
#include "game/types/instrument_type.h"
#include "tests/practice/practice_test.h"

namespace {
using enum ELevelType;
using enum ESongDifficulty;

// Semitones above the key note within one octave, rising. The position in a list is the degree and
// the length is the number of places in an octave; PlaceInScale relies on both.
const std::map<ScaleType, std::vector<int>> Semitones{{ScaleType::Major, {0, 2, 4, 5, 7, 9, 11}},
                                                      {ScaleType::Minor, {0, 2, 3, 5, 7, 8, 10}},
                                                      {ScaleType::Major_Pentatonic, {0, 2, 4, 7, 9}},
                                                      {ScaleType::Minor_Pentatonic, {0, 3, 5, 7, 10}},
                                                      {ScaleType::Chromatic, {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11}}};
// Counted in degrees of the scale, not semitones, so one entry covers the minor and the major
// form. The octave is 7 only in scales of seven notes.
const std::map<std::string, int> StepsOfInterval{{"Second", 1}, {"Third", 2},   {"Fourth", 3}, {"Fifth", 4},
                                                 {"Sixth", 5},  {"Seventh", 6}, {"Octave", 7}};
const char* const IntervalNames[]{"",      "Minor second", "Major second", "Minor third",   "Major third",   "Fourth", "Tritone",
                                  "Fifth", "Minor sixth",  "Major sixth",  "Minor seventh", "Major seventh", "Octave"};
const char* const Letters[]{"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};
// Semitones from the root to the third and to the fifth. A shape not listed makes at() throw,
// which counts as a fault of the run.
const std::map<std::pair<int, int>, std::string> Triads{{{4, 7}, "major"}, {{3, 7}, "minor"}, {{3, 6}, "dim"}};

struct Sound {
    std::vector<int> notes;
    // In grid steps, four to a beat: 4 fills the beat, 2 is an eighth.
    int length = 0;
};
using Tune = std::map<int, Sound>;  // by step

class RunTheoryTest : public PracticeTest {
protected:
    void SetUp() override {
        PracticeTest::SetUp();
        player.GoTo(ESceneType::EmptyScene);
    }

    static Tune Heard() {
        Tune tune;
        const SequencerTrackData& track = Practice().PracticeSong()->songTracksData.at(0);
        for (const GridNote& note : track.Notes()) {
            // A grid row means a pitch only together with the instrument. Notes on the same gridX
            // gather into one chord, in track order.
            tune[note.gridX].notes.push_back(ToInt(InstrumentManager::Instance()->GetNote(track.instrumentName, note.gridY)));
            tune[note.gridX].length = note.length;
        }
        return tune;
    }
    static Tune Compose() {
        Practice().CreateTracksData();
        return Heard();
    }
    static int CountBeats(const Tune& tune, int length) {
        // Counts beats, not notes: a pair of eighths on steps 0 and 2 counts once, as only step 0
        // is a multiple of 4.
        return std::ranges::count_if(tune, [&](auto& at) { return at.first % 4 == 0 && at.second.length == length; });
    }

    // Counted from the key's lowest note; throws for a note outside the scale.
    static int PlaceInScale(int note) {
        const std::vector<int>& scale = Semitones.at(Practice().CurrentScaleType());
        // The added octave keeps the result from going negative for notes up to 12 semitones below
        // the key, where / and % would mislead.
        const int above = note + 12 - ToInt(Practice().CurrentScaleKey());
        const auto degree = std::ranges::find(scale, above % 12);
        if (degree == scale.end()) throw std::runtime_error(Join("note ", note, " is not in the scale"));
        // In a major scale the note 4 semitones above the key gives 16, so 1 * 7 + 2 = 9, and the
        // key itself gives 7. Neighbours in the scale differ by 1 even across an octave: the scale
        // note just below the key is 6.
        return above / 12 * std::ssize(scale) + (degree - scale.begin());
    }
    // Throws instead of using an EXPECT, so that the first broken rule ends the judging of a run
    // and JudgeRun can report it with the run's options.
    static void Need(bool holds, std::string_view what) {
        if (!holds) throw std::runtime_error(std::string(what));
    }

    static std::vector<int> WantedSteps() {
        // Indexed by the numeric value of the note type, so the order has to follow the enum:
        // single note, third, fifth, triad.
        const std::vector<int> ofScales[]{{0}, {0, 2}, {0, 4}, {0, 2, 4}};
        if (Practice().CurrentGameType() == Stairs) return ofScales[static_cast<int>(Practice().CurrentScaleNoteType())];
        if (Practice().CurrentGameType() == Chord) return {0, 2, 4};
        if (Practice().CurrentGameType() != Interval) return {0};
        const std::string name = Practice().GetIntervalDegreeDescription(Practice().CurrentPracticeRunIntervalDegree());
        Need(Practice().GetIntervalDegreeDescription() == name || Practice().CurrentIntervalDegreeIndex() < 0,
             "another interval");
        return {0, StepsOfInterval.at(name)};
    }

    static void JudgeSound(const std::vector<int>& notes, const std::vector<int>& wantedSteps) {
        const InstrumentData& instrument = InstrumentData::Of(Practice().CurrentInstrument());
        Need(std::ranges::all_of(notes, [&](int note) { return instrument.HasNote(Note(note)); }),
             "out of the instrument's range");
        if (Practice().CurrentGameType() == RiverMelody) {
            return Need(notes.size() == 1 && Note(notes[0]) <= Note::D1, "not one of the two drums");
        }
        std::vector<int> steps;
        // Distances are in places, so E G B in C major, places 9, 11 and 13, gives 0, 2, 4 just as
        // C E G does. Comparing whole lists also settles the number of notes and their order,
        // lowest first.
        for (const int note : notes) steps.push_back(PlaceInScale(note) - PlaceInScale(notes[0]));
        Need(steps == wantedSteps, "not the interval or chord that was asked for");

        NoteManager& names = *NoteManager::Instance();
        if (notes.size() == 2)
            Need(names.GetIntervalPuzzleName(notes[1] - notes[0]) == IntervalNames[notes[1] - notes[0]], "misnamed");
        if (notes.size() < 3) return;
        const std::string name = names.GenerateTriadChordName({{Note(notes[0]), Note(notes[1]), Note(notes[2])}});
        Need(name == Join(Letters[notes[0] % 12], " ", Triads.at({notes[1] - notes[0], notes[2] - notes[0]}), "\nchord"), name);
    }

    // Each beat is full or, by chance alone and never on Easy, a rest.
    static void JudgeTime(const Tune& tune) {
        const SequencerMainData& main = Practice().PracticeSong()->songMainData;
        const bool isScale = Practice().CurrentGameType() == Stairs;
        const int barBeats = Practice().CurrentTimeSignature() == ETimeSignature::ThreeByFour ? 3 : 4;
        const int beats = isScale ? Practice().CurrentScaleNoteAmount() : main.songLengthBars * barBeats;
        const bool mayRest = !isScale && !Practice().CurrentPattern() && Practice().CurrentDifficulty() != Easy;
        std::map<int, int> filled;
        std::set<int> bars;
        for (const auto& [step, sound] : tune) {
            // The map goes by rising step, so filled tells where the last sound in this beat
            // ended. A sound on step 2 is right only if 2 steps are filled before it; a hole and
            // an overlap both fail.
            Need(step % 4 == filled[step / 4] && step / 4 < beats, "a note out of its beat");
            filled[step / 4] += sound.length;
            bars.insert(step / 4 / barBeats);
        }
        // A beat is filled to 4 or wholly empty; half a beat fails, and the first beat must sound
        // even where rests are allowed.
        for (int beat = 0; beat < beats; ++beat) Need(filled[beat] == 4 || (mayRest && beat > 0 && filled[beat] == 0), "a gap");
        Need(!tune.empty() && std::ssize(bars) == main.songLengthBars, "an empty bar");
        if (!isScale && !Practice().CurrentPattern()) Need(main.songLengthBars == (mayRest ? 4 : 2), "too short");
    }

    static void JudgeScale(const Tune& tune) {
        std::vector<int> places;
        for (const auto& [step, sound] : tune) {
            if (step % 4 == 0) places.push_back(PlaceInScale(sound.notes[0]));
        }
        // A falling scale is turned round, so one rule serves both ways. Reading the ends is
        // possible because JudgeTime has already refused an empty tune.
        if (places.front() > places.back()) std::ranges::reverse(places);
        Need(places[0] % Semitones.at(Practice().CurrentScaleType()).size() == 0, "it doesn't begin on the key note");
        for (size_t place = 1; place < places.size(); ++place) Need(places[place] == places[place - 1] + 1, "a leap");
    }

    // Every sound of the run is asked for in a puzzle, and no other.
    static void JudgePuzzles(const Tune& tune) {
        const PracticeModeAnalyzeManager& generator = *PracticeModeAnalyzeManager::Instance();
        Need(!generator.IsErrorOccured(), generator.ErrorMessage());
        const std::vector<PuzzleData*> puzzles = generator.GetSongLevelPuzzles(1);
        Need(generator.MapLevelCount() == 1 && !puzzles.empty(), "not one level");
        if (Practice().CurrentGameType() == RiverMelody) return;
        Need(Practice().CurrentGameType() != Stairs || puzzles.size() == 1, "a scale in pieces");

        std::set<std::vector<int>> played, asked;
        for (const auto& [step, sound] : tune) played.insert(sound.notes);
        for (const PuzzleData* puzzle : puzzles) {
            const auto* dictation = dynamic_cast<const PuzzleMelodyData*>(puzzle);
            if (!dictation) continue;
            for (const NoteGroup& group : SongDataManager::Instance()->GetMelodyWithID(dictation->GetMelodyId())->Notes()) {
                std::vector<int> notes;
                for (const Note note : group.notes) notes.push_back(ToInt(note));
                std::ranges::sort(notes);
                if (notes[0] >= 0) asked.insert(notes);
            }
        }
        // Looks one way: each asked sound has to be among the played ones. Both sets are sorted,
        // as includes requires, and the notes inside are in rising order on both sides.
        Need(!asked.empty() && std::ranges::includes(played, asked), "a puzzle asks for what the run hasn't");
    }

    void JudgeRun(bool withPuzzles) {
        PracticeModeManager& practice = Practice();
        try {
            if (withPuzzles) {
                practice.CreatePracticeTracks();
                Need(player.WaitUntil([&] { return !practice.IsCreatingTracks(); }, 1), "it doesn't end");
            } else {
                practice.CreateTracksData();
            }
            const Tune tune = Heard();
            const std::vector<int> wantedSteps = WantedSteps();
            for (const auto& [step, sound] : tune) JudgeSound(sound.notes, wantedSteps);
            JudgeTime(tune);
            if (practice.CurrentGameType() == Stairs) JudgeScale(tune);
            if (withPuzzles) JudgePuzzles(tune);
        } catch (const std::exception& fault) {
            // Ten faults are described and later ones pass in silence, so that one broken rule
            // doesn't flood the log; the test has failed by then anyway.
            if (++m_Faults > 10) return;
            ADD_FAILURE() << fault.what() << ": " << practice.GetDifficultyDescription() << " "
                          << Enum::Name(practice.CurrentInstrument()) << " " << practice.GetKeyDescription() << " "
                          << practice.GetScaleDescription() << " " << practice.GetTimeSignatureDescription() << " "
                          << practice.GetPresetDescription(practice.CurrentGameType()) << " "
                          << practice.GetScaleNoteTypeDescription();
        }
    }

    static void ChoosePattern(int index) {
        PracticeModeManager& practice = Practice();
        // The steppers take a distance, so going from 2 to 5 is a step of 3. An index beyond the
        // last pattern relies on them going round.
        practice.StepMelodyPreset(index - practice.CurrentMelodyPatternIndex());
        practice.StepIntervalPreset(index - practice.CurrentIntervalProgressionIndex());
        practice.StepChordPreset(index - practice.CurrentChordProgressionIndex());
    }

    // With the arrows, round and round. The theme's own options move on with each run.
    void JudgeAllOfThisInstrument(int& runs) {
        PracticeModeManager& practice = Practice();
        // As many steps as there are choices lead an option once round its list. The inner lists
        // are asked for again each time, as they can depend on the outer choice.
        for (size_t scale = practice.AvailableScaleTypes().size(); scale > 0; --scale, practice.StepScale(1)) {
            for (size_t key = practice.AvailableKeys().size(); key > 0; --key, practice.StepKey(1)) {
                for (size_t time = practice.AvailableTimeSignatures().size(); time > 0; --time, practice.StepTimeSignature(1)) {
                    for (int seed = 0; seed < 3; ++seed) {
                        Random::Seed(++runs);
                        ChoosePattern(seed == 0 ? RandomChoice : runs);  // a pattern may bring its own time signature
                        practice.StepScaleNoteAmount(1);
                        if (runs % 2 == 0) practice.StepIntervalDegree(1);
                        JudgeRun(runs % 2 == 0);
                    }
                }
                // Scale and key don't matter to the drums, so the first key is enough.
                if (practice.CurrentGameType() == RiverMelody) return;
            }
        }
    }

private:
    int m_Faults = 0;
};

class EveryRunTest : public RunTheoryTest, public testing::WithParamInterface<ELevelType> {};

TEST_P(EveryRunTest, ThatTheScreenOffersIsSoundMusic) {
    int runs = 0;
    Practice().OnGameType(GetParam());
    for (int noteType = 0; noteType < (GetParam() == Stairs ? 4 : 1); ++noteType, Practice().StepScaleNoteType(1)) {
        for (int difficulty = 0; difficulty < 3; ++difficulty, Practice().StepDifficulty(1)) {
            for (const EInstrumentType instrument : Practice().AvailableInstruments()) {
                Practice().SetInstrument(instrument);
                JudgeAllOfThisInstrument(runs);
            }
        }
    }
    // A floor for the count, so that a list of options that comes back short or empty can't let
    // the test pass by judging next to nothing.
    EXPECT_GE(runs, GetParam() == RiverMelody ? 60 : 1400);
}
INSTANTIATE_TEST_SUITE_P(Practice, EveryRunTest, testing::ValuesIn(PracticeThemes),
                         [](const auto& info) { return std::string(Enum::Name(info.param)); });

TEST_F(RunTheoryTest, EachGoodRunMakesTheNextBusierUntilChanceTakesOver) {
    Practice().ApplyPreset({.theme = Melody, .patternIndex = 0});
    for (int good = 0; good < 8; ++good) {
        EXPECT_EQ(CountBeats(Compose(), 2), good);
        EXPECT_TRUE(Practice().IsPlayerProgressPracticeRun());
        // One of these three counts, as the next round expects just one more beat of eighths: the
        // last, completed with 1 mistake. Neither 2 mistakes nor an unfinished run moves the
        // player on.
        AddRun(2), AddRun(0, false), AddRun(1);
    }
    for (int run = 0; run < 20; ++run) {
        // After eight good runs the rhythm is left to chance, with at most 5 beats of eighths
        // instead of the 7 reached before.
        EXPECT_LE(CountBeats(Compose(), 2), 5);
        EXPECT_FALSE(Practice().IsPlayerProgressPracticeRun());
        JudgeRun(true);
    }
    Practice().StepKey(1);
    EXPECT_EQ(CountBeats(Compose(), 2), 0) << "another key begins anew";

    Practice().ApplyPreset({.theme = Melody, .difficulty = Medium, .scaleType = ScaleType::Major_Pentatonic, .patternIndex = 0});
    // Counted in the first two bars, the beats before step 32. On the fifth run a beat of
    // sixteenths replaces one of eighths, so 4 and 0 become 3 and 1.
    for (const auto [eighths, sixteenths] : {std::pair(1, 0), {2, 0}, {3, 0}, {4, 0}, {3, 1}}) {
        const Tune tune = Compose(), firstBars(tune.begin(), tune.lower_bound(32));
        EXPECT_EQ(std::pair(CountBeats(firstBars, 2), CountBeats(firstBars, 1)), std::pair(eighths, sixteenths));
        EXPECT_EQ(CountBeats(tune, 2), 2 * eighths);
        AddRun();
    }
}

TEST_F(RunTheoryTest, AVeteransRunsAreSoundToo) {
    for (const ELevelType theme : PracticeThemes) {
        for (const ESongDifficulty difficulty : PracticeOptions::Difficulties) {
            Practice().ApplyPreset({.theme = theme, .difficulty = difficulty, .timeSignature = ETimeSignature::ThreeByFour});
            // A good run is added after each, so the last of the sixteen is composed for a player
            // with fifteen behind them.
            for (int run = 0; run < 16; ++run) JudgeRun(true), AddRun();
        }
    }
}

TEST_F(RunTheoryTest, ARandomRunKeepsToAFewSoundsAndAPatternToItsNotes) {
    const std::tuple<ELevelType, ESongDifficulty, size_t> cases[]{{Melody, Medium, 5}, {Interval, Easy, 3}, {Chord, Easy, 2}};
    for (const auto& [theme, difficulty, most] : cases) {
        Practice().ApplyPreset({.theme = theme, .difficulty = difficulty});
        size_t richest = 0;
        for (int run = 0; run < 10; ++run) {
            std::set<std::vector<int>> sounds;
            for (const auto& [step, sound] : Compose()) sounds.insert(sound.notes);
            richest = std::max(richest, sounds.size());
        }
        // Equality asks for two things: no run has more sounds than this, and at least one of the
        // ten reaches it.
        EXPECT_EQ(richest, most);
    }
    Practice().ApplyPreset({.theme = Melody, .scaleKey = Note::G1, .patternIndex = Practice().GetPatternIndex(Melody, "Cuckoo")});
    std::string notes;
    for (const auto& [step, sound] : Compose()) notes += NoteManager::GetNoteLetter(Note(sound.notes[0])) + " ";
    EXPECT_EQ(notes, "D5 B4 D5 B4 C5 B4 A4 G4 ");
}

TEST_F(RunTheoryTest, AProgressionIsNeverLoweredOrPlainThreeTimesInARow) {
    Practice().chordPatterns[0].isRandomLowerOctaveProgression = true;
    Practice().puzzleOctaveOffsetChordBlocks = 0;
    Practice().ApplyPreset({.theme = Chord, .patternIndex = 0});
    std::string forms;
    for (int run = 0; run < 40; ++run) {
        const Tune tune = Compose();
        // The first chord keeps its place; the one on step 8, the third beat, tells by G3 or G4
        // whether the run was lowered.
        EXPECT_EQ(Note(tune.at(0).notes[0]), Note::C4);
        forms += NoteManager::GetNoteLetter(Note(tune.at(8).notes[0]));
    }
    EXPECT_THAT(forms, testing::MatchesRegex("(G3|G4)*"));
    // Were each run drawn alone at even odds, forty in a row would hardly ever be free of a streak
    // of three, so a pass shows that earlier forms are taken into account.
    EXPECT_THAT(forms, testing::Not(testing::ContainsRegex("G3G3G3|G4G4G4")));
}
}  // namespace
