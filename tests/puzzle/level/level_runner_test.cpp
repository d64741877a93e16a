/*
 * Checks what surrounds the single puzzles of a level: stars, coins and times, the progress bar
 * and clock, the growing accompaniment, decoy phrases and the cheat that skips. Reward tests don't
 * play but report the last puzzle as done through FinishLevel. Sound tests take a mark in the
 * sound log, let the bird or the main track play, and then judge what was added after the mark.
 * The decoy tests read the records of a level once it has been entered.
 */
#include <numeric>

#include "engine/interface/image.h"
#include "engine/sound/audio.h"
#include "engine/sound/sound_log.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/track_note_controller.h"
#include "game/progression/player_data_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "game/puzzle/engine/level/decoy_melodies.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/engine/level/puzzle_level_progress.h"
#include "game/puzzle/engine/level/puzzle_level_timer.h"
#include "game/puzzle/engine/music/puzzle_track_controller.h"
#include "game/puzzle/engine/music/track_laying.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/note_object.h"
#include "tests/driver/level_exam.h"
#include "tests/driver/puzzle_test.h"

using namespace testing;

namespace {
class LevelRunnerTest : public PuzzleTest {
protected:
    static PuzzleController& Level() { return *PuzzleController::Instance(); }

    // As the bird reports the last puzzle.
    void FinishLevel(int mistakes) {
        // Mistakes and puzzle number are set before the save, which rates the level by them and
        // takes the last puzzle as the end of the level.
        Game().currentMistakes = mistakes;
        Level().SetCurrentPuzzle(Level().LastPuzzleNumber());
        Level().SavePuzzleCompletedState();
    }
    // The song must have been analysed under the same id before, and the id has to be in place
    // when loading starts.
    void EnterGeneratedLevel(std::string songId) {
        SongDataManager::Instance()->ActivateSongPackScale(2);
        Game().currentWorldType = EWorldType::Natural;
        Game().currentMySondID = std::move(songId);
        Game().SetCurrentLevelParameters(-1, 1);
        Game().StartLoadingLevel();
        pupil.WaitUntilReady();
    }
    // The mark is a position in the whole log and must not lie beyond its end. Cancelled notes and
    // those without a positive owner are left out, so a log that has grown can still give an empty
    // set.
    static std::set<std::string> InstrumentsSince(size_t mark) {
        std::set<std::string> instruments;
        for (const HandOver& note : std::span(SoundLog::All()).subspan(mark)) {
            if (note.owner > 0 && !note.isCancelled) instruments.insert(note.instrument);
        }
        return instruments;
    }
};

TEST_F(LevelRunnerTest, BetterStarsPayOnceAndAReplayALittle) {
    const struct {
        int mistakes;
        float seconds;
        int stars, newStars, starsAgain;
        float bestTime;
    } plays[]{{4, 2, 1, 1, 0, 2}, {1, 3, 3, 2, 0, 2}, {3, 1, 3, 0, 2, 1}, {1, 1.2f, 3, 0, 3, 1}};
    for (const auto& play : plays) {
        SCOPED_TRACE(play.mistakes);
        pupil.StartLevel({.isOnPillars = false});
        const int coins = Save().PlayerCoins();
        // The same 2 seconds are added here and to bestTime below, so the table holds only what
        // differs between the plays.
        pupil.Await("that time", [&] { return PuzzleLevelTimer::Instance()->MyLevelTime() >= play.seconds + 2; });
        FinishLevel(play.mistakes);
        // Reporting the end a second time must change neither stars nor coins.
        FinishLevel(play.mistakes);
        EXPECT_EQ(Save().GetLevelStars(1), play.stars);
        EXPECT_EQ(Save().PlayerStars(), play.stars);
        EXPECT_EQ(Save().PlayerCoins() - coins,
                  play.newStars * CoinsForAStar() + play.starsAgain * Tuner::Instance()->rewardLevelGrindAmount);
        const int exp = PlayerDataManager::Instance()->GetExpPerLevel(Game().mapSongDifficulty);
        // Experience is given for the first completion only, when the new stars are all the stars
        // there are. In the second row 2 of 3 are new, so it is 0.
        EXPECT_EQ(Game().levelCompleteRewardExp, play.newStars == play.stars ? exp : 0);
        EXPECT_NEAR(Save().GetLevelTime(1), play.bestTime + 2, 0.03);
    }
}

TEST_F(LevelRunnerTest, AnOwnSongPaysNoCoinsButASharedOneDoes) {
    player.GoToHub();
    // Two ways make a song one's own: an entry in the list under its id, or a mark in the save
    // that it was replaced. The third id has neither and is the only one that pays. The tune is
    // the same for all three, so the id alone decides.
    UserSongManager::Instance()->AddMySongToList("Mine", {}).uniqueId = "mine";
    SequencerSong tune{{.songLengthBars = 1, .tempo = 120}, {{"Piano_Upright", 1, 1}}};
    tune.songTracksData[0].SetNotes({{0, 14, 4}, {4, 15, 4}});
    Save().SetUserSongReplaced("edited on another device", true);
    for (const auto& [song, paidStars] : {std::pair{"mine", 0}, {"edited on another device", 0}, {"theirs", 3}}) {
        player.GoToHub();
        MySongAnalyzeManager::Instance()->AnalyzeSong(&tune, song);
        EnterGeneratedLevel(song);
        const int before = Save().PlayerCoins();
        FinishLevel(0);
        EXPECT_EQ(Save().PlayerCoins() - before, paidStars * CoinsForAStar());
        EXPECT_EQ(Save().GetMyNewSongLevelStars(song, 1), 3);
        // Stars of generated songs are kept per song and level and don't add to the player's
        // total, even where coins were paid.
        EXPECT_EQ(Save().PlayerStars(), 0);
    }
}

TEST_F(LevelRunnerTest, ALevelWithoutPuzzlesLeadsToTheHub) {
    // Level 99 has no puzzles to load, so entering it must end in the hub and not in a level that
    // never gets ready.
    pupil.EnterLevel({.level = 99});
    EXPECT_TRUE(player.WaitUntil(SceneLauncher::IsHub));
}

TEST_F(LevelRunnerTest, TheBarShowsThePuzzlesAndTheClockRestsInAPause) {
    player.GoToHub();
    TunerPuzzles::Instance()->isShowMapLevelCompletionTime = true;
    pupil.StartLevel({.firstPuzzle = 2});
    // Puzzles count from 0 but markers from 1. Starting at puzzle 2 leaves puzzles 0 and 1 solved,
    // the latter under marker 2, and the solo marker stands at marker 3.
    EXPECT_EQ(player.Find<Image>("PuzzleMarker_2").GetSprite(), PuzzleLevelProgress::Instance()->spritePuzzleCompleted);
    EXPECT_EQ(player.Find("SoloMarker").LocalPosition(), player.Find("PuzzleMarker_3").LocalPosition());

    const PuzzleLevelTimer& timer = *PuzzleLevelTimer::Instance();
    // A clock that ran on through the two seconds of pause would show 04 at the check.
    pupil.Await("two seconds", [&] { return timer.MyLevelTime() > 2.2; });
    player.Tap("Pause Button");
    player.Wait(2);
    EXPECT_EQ(timer.textSeconds->GetText(), "02");
    player.Picture("level_clock");
}

TEST_F(LevelRunnerTest, TheAccompanimentGrowsAndAPauseTakesNoNoteAway) {
    pupil.StartLevel({.level = 6, .firstPuzzle = 1});
    const std::vector<PuzzleData*> records = SongDataManager::Instance()->GetSongLevelPuzzles(2, 6);
    pupil.PlaceAnswer();
    // Taken after the answer is placed, so sounds made by placing the blocks don't count.
    size_t mark = Pupil::SoundMark();
    pupil.SendBird();
    pupil.Wait(2);
    player.Tap("Pause Button");
    const double pausedAt = Audio::Time();
    player.Wait(2);
    // No note may be left in the log with a time after the pause began, or it would sound while
    // the level rests.
    EXPECT_THAT(SoundLog::Notes(), Each(testing::Field(&HandOver::time, Le(pausedAt))));
    player.Tap("Pause Button");
    ASSERT_TRUE(pupil.WaitForVerdict());
    // The second puzzle is accompanied by the instrument of the first, and nothing else may be
    // heard.
    EXPECT_THAT(InstrumentsSince(mark), UnorderedElementsAre(records[0]->instrument, records[1]->instrument));

    // Counts the sounds the solution should make: groups that begin with Z are rests, and an id of
    // -1 has no melody to look up. Comparing this with what was heard shows that the pause neither
    // swallowed a note nor played one twice.
    size_t notes = 0;
    for (const int id : PuzzleDataUtils::GetComposePuzzleSolutionMelodyID(static_cast<PuzzleComposeData&>(*records[1]))) {
        const auto sounds = [](const NoteGroup& group) { return group.notes.front() != Note::Z; };
        if (id != -1) notes += std::ranges::count_if(SongDataManager::Instance()->GetMelodyWithID(id)->Notes(), sounds);
    }
    EXPECT_THAT(Pupil::HeardSince(mark), SizeIs(notes));

    pupil.LeavePuzzle();
    pupil.WaitUntilReady();
    // Once the second puzzle is left its track joins that of the first.
    EXPECT_THAT(Level().GetCurrentBackgroundTracks(), SizeIs(2));
}

TEST_F(LevelRunnerTest, AnAccompanimentRepeatsAndPlaysItsEndingInTheLastBar) {
    pupil.StartLevel({});
    for (const auto& [id, notes, ending] : {std::tuple("10001", "C4 Z Z Z", "10002"), {"10002", "Z Z Z G4", ""}}) {
        MelodyData melody;
        // Init() comes after the texts for notes and length are set, as it turns them into the
        // melody's data.
        melody.melodyId = id, melody.lastBarId = ending, melody.notes = notes, melody.length = "1/4 1/4 1/4 1/4";
        melody.Init();
        SongDataManager::Instance()->AddMySongMelody(melody);
    }
    SequencerTrackNoteController table;
    table.InitByGridSlots("Piano_Upright", 80);
    // 80 steps are five bars. The phrase and the empty bar of -1 make a unit of 32 steps, so C4
    // falls on 0 and 32. The third round would begin at 64, but that is the last bar, where the
    // ending plays instead: its three rests take 12 steps and G4 falls on 76.
    TrackLaying::FillWithBars(table, std::array{10'001, -1});
    const auto at = [](int column) { return testing::Field(&GridNote::gridX, column); };
    EXPECT_THAT(table.Notes(), ElementsAre(at(0), at(32), at(76)));
}

TEST_F(LevelRunnerTest, PhrasesAccompanyWithTheRestsBetweenThem) {
    pupil.StartLevel({.level = 6, .firstPuzzle = 2});
    pupil.PlaceAnswer();
    const size_t mark = Pupil::SoundMark();
    pupil.SendBird();
    ASSERT_TRUE(pupil.WaitForVerdict());
    const HeardTune heard = Pupil::HeardSince(mark);
    std::vector<int> chords, halfBars;  // steps
    for (const HeardSound& sound : heard) {
        const double seconds = sound.time - heard.front().time;
        // Time since the first sound, rounded to grid steps. Single notes and pairs belong to
        // other voices and are skipped; a lost rest would move the later chords off their steps.
        if (sound.notes.size() >= 3) chords.push_back(std::lround(seconds / SequencerManager::Instance()->GetGridSlotDuration()));
    }
    // Twelve bars with a chord on each half make 24 steps: 0, 8, 16 and so on up to 184.
    for (int step = 0; step < 12 * 16; step += 8) halfBars.push_back(step);
    EXPECT_EQ(chords, halfBars);
}

TEST_F(LevelRunnerTest, AJokerSoundsOnceInThePlaceOfItsNote) {
    pupil.StartPuzzle(ELevelType::Stairs);
    NoteObject& block = *Pupil::LooseBlocks().at(0);
    block.SetAsJokerNote();
    block.SetJokerNoteValue();
    // The leading :: picks the engine's Ref, since the testing namespace opened above has a Ref of
    // its own. The track must be updated after the block became a joker, as playing uses the notes
    // handed over here.
    PuzzleTrackController::Instance()->UpdateMainTrackNotes(std::vector<::Ref<Object>>{&block.Owner()});
    const size_t mark = Pupil::SoundMark();
    PuzzleTrackController::Instance()->PlayMainTrack();
    pupil.Wait(1.5f);
    // No instrument may play the hidden note beside the joker's sound, which InstrumentsSince
    // filters out and the raw log below must hold exactly once.
    EXPECT_THAT(InstrumentsSince(mark), IsEmpty());
    EXPECT_THAT(std::span(SoundLog::All()).subspan(mark),
                Contains(testing::Field(&HandOver::instrument, "Special_Joker_Notes")).Times(1));
}

TEST_F(LevelRunnerTest, DecoyPhrasesAreAsLongAsTheirModelsAndAllDifferent) {
    pupil.EnterLevel({.level = 6});
    const SongDataManager& songs = *SongDataManager::Instance();
    const auto& puzzle = static_cast<PuzzleComposeData&>(*songs.GetSongLevelPuzzles(2, 6).back());
    const auto beats = [](const MelodyData& melody) {
        return std::reduce(melody.LengthMultiplier().begin(), melody.LengthMultiplier().end());
    };
    // Begins with the solution phrases, so a decoy fails if it repeats either a solution or an
    // earlier decoy. The key joins notes and lengths: the same notes in another rhythm count as a
    // different tune.
    std::set<std::string> tunes;
    for (const int id : PuzzleDataUtils::GetComposePuzzleSolutionMelodyID(puzzle)) {
        tunes.insert(songs.GetMelodyWithID(id)->notes + songs.GetMelodyWithID(id)->length);
    }
    ASSERT_GT(puzzle.extraMelodies.size(), 3u);
    for (const int id : puzzle.extraMelodies) {
        const MelodyData& decoy = *songs.GetMelodyWithID(id);
        EXPECT_EQ(beats(decoy), beats(*songs.GetMelodyWithID(decoy.templateMelodyId)));
        EXPECT_TRUE(tunes.insert(decoy.notes + decoy.length).second) << decoy.notes;
    }
}

TEST_F(LevelRunnerTest, EachPhraseHasDecoysThatBeginLikeItAndOthers) {
    pupil.EnterLevel({.level = 6});
    const SongDataManager& songs = *SongDataManager::Instance();
    // Kept as a pointer variable because CreateExtraMelodies takes a span of pointers, here of
    // length one. The reference below leads to the same record, so the new solution ids are seen
    // by the call.
    PuzzleData* record = songs.GetSongLevelPuzzles(2, 6).back();
    auto& puzzle = static_cast<PuzzleComposeData&>(*record);
    for (const std::string phrases : {"211 212", "211 212 213"}) {
        puzzle.solutionIds = phrases;
        DecoyMelodies::CreateExtraMelodies({&record, 1});
        std::set<std::pair<int, bool>> kinds;
        for (const int id : puzzle.extraMelodies) {
            const MelodyData& decoy = *songs.GetMelodyWithID(id);
            kinds.emplace(decoy.templateMelodyId, decoy.isExtraMelodySimilarToSolution);
        }
        // Each phrase needs decoys of both sorts, similar to it and not, so two phrases give 4
        // pairs and three give 6.
        EXPECT_EQ(kinds.size(), 2 * PuzzleDataUtils::GetComposePuzzleSolutionMelodyID(puzzle).size()) << phrases;
    }
}

TEST_F(LevelRunnerTest, FifteenTapsSkipAPuzzleOnlyWithCheats) {
    for (const bool isCheating : {false, true}) {
        player.GoToHub();
        // The two skip settings are on in both rounds, so enableCheats alone decides. Without it
        // the wait runs its full 3 seconds and returns false.
        Tuner::Instance()->enableCheats = isCheating;
        Tuner::Instance()->enableCheatSkipLevel = Tuner::Instance()->enableCheatSkipPuzzle = true;
        pupil.StartLevel({.isOnPillars = false});
        for (int tap = 0; tap < 16; ++tap) player.TapAt({500, 20});
        EXPECT_EQ(player.WaitUntil([] { return Level().CurrentPuzzle() == 1; }, 3), isCheating);
    }
}
}  // namespace
