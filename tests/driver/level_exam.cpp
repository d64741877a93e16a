/*
 * Plays whole levels through a pupil and gives up at the first thing that isn't as it must be. For
 * each puzzle it checks that nothing is left of the one before, places the answer, and compares
 * the bird's landings with the times of the notes handed to the sound log. Around the level it
 * compares stars, coins and hearts. A second way through a level leaves the solving to an imitator
 * that only follows the hands, and there no mistake may be counted.
 */
#include "tests/driver/level_exam.h"

#include "engine/sound/audio.h"
#include "engine/sound/sound_log.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/progression/player_data_manager.h"
#include "game/puzzle/cards/level_complete_compact_pop_up.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/music/puzzle_track_controller.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/types/instrument_type.h"
#include "tests/driver/hint_flags.h"
#include "tests/driver/imitator.h"

namespace {
// About 16.8 ms: a landing is only seen once a frame, and the small extra keeps a difference of
// exactly one frame from failing by rounding.
constexpr double OneFrame = 1.0 / 60 + 1e-4;
constexpr float Settling = 0.04f;  // units a frame by which a bird may still sink, with a block in the water
constexpr int AllStars = 3;

// The time is that of the audio clock, so that it can be compared with the times of scheduled
// notes.
struct Sighting {
    double time;
    float height;
};

void Require(bool holds, std::string_view otherwise) {
    if (!holds) Pupil::GiveUp(otherwise);
}

// Of the answer's track: its player is the first that a puzzle sets up, so it has the lowest id. Before it a phrase may have
// sounded that floated in front of the bird and took its tap.
std::vector<double> AnswerTimes(size_t mark, double departure) {
    std::map<int, std::vector<double>> timesByOwner;
    for (const HandOver& note : std::span(SoundLog::All()).subspan(mark)) {
        // Notes without an owner, cancelled ones and those due before the bird set off are no part
        // of the answer.
        const bool isQueued = note.owner > 0 && !note.isCancelled && note.time >= departure;
        if (isQueued && note.instrument == GameController::Instance()->currentPuzzleInstrument) {
            timesByOwner[note.owner].push_back(note.time);
        }
    }
    return timesByOwner.empty() ? std::vector<double>() : timesByOwner.begin()->second;
}

// A landing is where the bird stops falling.
void CheckLandings(const std::vector<Sighting>& flight, const std::vector<double>& noteTimes) {
    Require(!noteTimes.empty(), "the answer wasn't played");
    for (const double time : noteTimes) {
        // Stands for no landing found: only one less than a second away replaces it, otherwise the
        // message reports 1000 ms. The value keeps its sign, so a landing before the note is
        // negative.
        double nearest = 1;
        // The first and last sightings can't be landings, as each needs a neighbour on both sides.
        for (size_t at = 1; at + 1 < flight.size(); ++at) {
            const float fall = flight[at - 1].height - flight[at].height, nextFall = flight[at].height - flight[at + 1].height;
            // Heights of 2.0, 1.7 and 1.69 give falls of 0.3 and 0.01, which is a landing at 1.7.
            // With 1.3 as the third height the next fall is 0.4, more than the limit of 0.04, and
            // the bird is still falling.
            const bool isLanding = fall >= 0 && nextFall <= std::min(fall, Settling);
            if (isLanding && std::abs(flight[at].time - time) < std::abs(nearest)) nearest = flight[at].time - time;
        }
        if (std::abs(nearest) <= OneFrame) continue;
        Pupil::GiveUp(Join("the bird lands ", RoundToInt(nearest * 1000), " ms after the note at ",
                           RoundToInt((time - noteTimes.front()) * 1000), " ms"));
    }
}

void SolveInTime(Pupil& pupil) {
    pupil.PlaceAnswer();
    // Taken after the blocks are placed and before the bird is sent, so that sounds made while
    // placing them stay out of the answer.
    const size_t mark = Pupil::SoundMark();
    pupil.SendBird();
    std::vector<Sighting> flight;
    pupil.Await(
        "the verdict",
        [&] {
            const BirdieController& bird = *BirdieController::Instance();
            // The condition also records the flight: each time it is asked it adds a sighting, the
            // last one included. The first sighting serves as the time of departure below.
            flight.push_back({Audio::Time(), bird.MyPosition().y});
            return Pupil::Puzzle().IsPuzzleEndScenario() || bird.IsReady();
        },
        90);
    Require(pupil.WaitForVerdict(), "its answer wasn't taken");
    // Interval and chord puzzles are left out of the comparison; for them the accepted answer is
    // enough.
    if (!IsPuzzleKind(ELevelType::Interval, ELevelType::Chord)) CheckLandings(flight, AnswerTimes(mark, flight.front().time));
}

void CheckSilence() {
    for (int type = 0; type < static_cast<int>(EInstrumentType::Max); ++type) {
        const std::string_view instrument = Enum::Name(static_cast<EInstrumentType>(type));
        Require(!InstrumentManager::Instance()->IsScheduled(instrument), Join(instrument, " sounds on from the last puzzle"));
    }
}

void CheckFreshStart() {
    const PuzzleBaseController& puzzle = Pupil::Puzzle();
    Require(Grabbable::PlayerGrabCount() == 0, "a block counts as held");
    Require(!PuzzleTrackController::Instance()->IsPlaying(), "tracks are playing");
    for (const Ref<Object>& object : puzzle.NoteObjects()) {
        const NoteObject& block = *object->Get<NoteObject>();
        // Blocks that are snapped, on a pillar, fixed in the water or empty may rightly bear such
        // marks in a new puzzle, so only the remaining ones are looked at.
        if (block.SnappedTo() || block.PillarController() || block.IsFixedWaterBlock() || block.IsEmptyNote()) continue;
        const bool isMarked = block.IsFixed() || block.IsDisabled() || block.IsHiddenNote() || block.GetGrabbable()->IsDisabled();
        Require(!isMarked, Join(object->Name(), " bears a mark of its last puzzle"));
    }
    // Searches all that exist, not just the puzzle's own list, and so finds blocks that no longer
    // belong to it.
    for (const NoteObject* block : Object::FindAll<NoteObject>()) {
        Require(block->Owner().IsInside(puzzle.Owner()), Join(block->Owner().Path(), " is left over"));
    }
}
}  // namespace

void SetScreenShape(Player& player, int turn) {
    constexpr float PhoneDpi = 319;  // a small one, on which all is drawn larger and seen from nearer
    constexpr std::array widths{960, 1280, 1600, 1600};
    // Turns go round in fours: 0, 1 and 2 widen the screen at 96 dpi, 3 repeats the widest as a
    // phone, and 4 starts again at 960.
    const size_t shape = turn % widths.size();
    player.SetScreen(widths[shape], 720, shape == 3 ? PhoneDpi : 96);
}

int CoinsForAStar() { return Tuner::Instance()->rewardLevelCompleteAmount; }

// Takes the gifts for levels 2 up to the present one off the purse, so that a level-up during an
// exam doesn't blur what the stars have earned. With 500 coins at level 3 and gifts of 50 and 100
// it returns 350.
int CoinsWithoutLevelUps() {
    int coins = SaveManager::Instance()->PlayerCoins();
    for (int level = 2; level <= SaveManager::Instance()->PlayerLevel(); ++level) {
        coins -= NotNone(PlayerDataManager::Instance()->GetLevelUpData(level))->coins;
    }
    return coins;
}

void ExaminePuzzles(Pupil& pupil) {
    while (Pupil::IsInLevel()) {
        pupil.Await("the next puzzle", [] { return PuzzleBaseController::Instance() != nullptr; });
        // Asked as soon as the puzzle exists, before the wait for it to be ready, so that a note
        // still scheduled then is put down to the puzzle before.
        CheckSilence();
        pupil.WaitUntilReady();
        CheckFreshStart();
        SolveInTime(pupil);
        pupil.LeavePuzzle();
        // Leaving the last puzzle may end the level, so that is asked again before looking for the
        // card between two puzzles.
        if (Pupil::IsInLevel() && IsAnyOpen<LevelCompleteCompactPopUp>()) pupil.LeaveResult("Onward Button");
    }
}

void ExamineLevel(Pupil& pupil, const LevelChoice& choice) {
    pupil.EnterLevel(choice);
    const SaveManager& save = *SaveManager::Instance();
    // Read after entering, so that only what the puzzles themselves change is compared.
    const int coinsBefore = CoinsWithoutLevelUps(), heartsBefore = save.PlayerHearts();
    ExaminePuzzles(pupil);
    const bool isTutorial = choice.pack == SongData::TutorialSongId;
    Require(isTutorial ? SceneLauncher::IsHub() : SceneLauncher::IsMap(), "the level ends on the wrong screen");
    Require(isTutorial || save.GetLevelStars(choice.level) == AllStars, "stars are missing");
    // Three stars at, say, 10 coins each must bring exactly 30, neither less nor more.
    Require(CoinsWithoutLevelUps() - coinsBefore == AllStars * CoinsForAStar(), "the coins are wrong");
    Require(save.PlayerHearts() == heartsBefore, "a heart was lost");
}

void FollowHand(Pupil& pupil, const LevelChoice& choice) {
    pupil.player.GoToHub();
    // Must come after the way to the hub, whose player counts as having seen all hands, and before
    // entering, so that those on the map are due too.
    SetHintsDue(true);
    pupil.EnterLevel(choice);
    Imitator child(pupil.player);
    while (Pupil::IsInLevel()) {
        pupil.Await(
            "the next puzzle", [] { return PuzzleBaseController::Instance() && Pupil::Puzzle().IsPuzzleStarted(); }, 60);
        // Scrolling puzzles are solved by the pupil, not by following a hand.
        if (Pupil::Puzzle().IsScrollingPuzzle()) {
            pupil.SolvePuzzle();
        } else {
            child.ImitateUntil([] { return Pupil::Puzzle().IsPuzzleSolved(); }, 60);
        }
        Require(GameController::Instance()->currentMistakes == 0, "the hand has led to a mistake");
        pupil.Await(
            "the far side", [] { return Pupil::Puzzle().IsPuzzleEndScenario(); }, 60);
        // Set anew before the puzzle is left, so that the next one shows its hand even where this
        // one has marked it as seen.
        SetHintsDue(true);
        pupil.LeavePuzzle();
        if (Pupil::IsInLevel() && IsAnyOpen<LevelCompleteCompactPopUp>()) pupil.LeaveResult("Onward Button");
    }
}
