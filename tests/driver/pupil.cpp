// The pupil's way through a level. Its ears and fingers are in pupil_senses.cpp.
#include "tests/driver/pupil.h"

#include "engine/interface/button.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/economy/instruments/gift_instrument_pop_up.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/progression/missions/effect_my_mission_progress.h"
#include "game/puzzle/cards/level_complete_compact_pop_up.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/engine/records/puzzle_data_utils.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/screen/puzzle_confirmation_speech_bubble.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/melody/button_one_by_one_mode.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"

namespace {
constexpr float LongestAnswer = 90;  // seconds
constexpr int MostPuzzles = 16, MostTries = 5, MostMissions = 5;

GameController& Game() { return *GameController::Instance(); }

const PupilWay& WayOfThisKind() {
    for (const PupilWay* way : PupilWayRow::All()) {
        if (way->kind == Game().currentLevelType) return *way;
    }
    Pupil::GiveUp("nobody has shown it this kind");
}

bool IsBirdReady() { return BirdieController::Instance() && BirdieController::Instance()->IsReady(); }

bool TakesAnswer() {
    const auto puzzle = PuzzleBaseController::Instance();
    return puzzle && puzzle->IsPuzzleStarted() && !puzzle->IsPuzzleSolved() && IsBirdReady() &&
           PuzzleScreenController::Instance()->IsPuzzleInputEnabled() && !PuzzleNoteShuffleManager::Instance()->IsPuzzleIntro();
}

// After a practice run and the tutorial song it lies over the last puzzle.
bool IsResultOpen() { return IsAnyOpen<LevelCompleteCompactPopUp>(); }

// What has to be tapped before the puzzle goes on.
Object* ButtonInTheWay() {
    // The first that matches wins, and the callers ask again after the tap, so several pop-ups are
    // cleared one by one.
    if (IsAnyActive<EffectMyMissionProgress>()) return EffectMyMissionProgress::Instance()->Owner().Child("Mission Tap Catcher");
    if (IsAnyOpen<GiftInstrumentPopUp>()) return GiftInstrumentPopUp::Instance()->Owner().DeepChild("Take Button");
    const PuzzleConfirmationSpeechBubble* bubbles[]{PuzzleStartConfirmationSpeechBubble::Instance().Get(),
                                                    PuzzleEndConfirmationSpeechBubble::Instance().Get()};
    for (const PuzzleConfirmationSpeechBubble* bubble : bubbles) {
        if (bubble && bubble->IsShowing()) return &bubble->parentContent->GetInChildren<Button>()->Owner();
    }
    if (IsAnyShowing<LostHeartsPopUp>()) return LostHeartsPopUp::Instance()->buttonCoinCenter;
    const auto hints = PuzzleTutorialManager::Instance();
    return hints && hints->IsForcing() ? hints->buttonTutorialClick.Get() : nullptr;
}
}  // namespace

// ---- Into a level

void Pupil::EnterLevel(const LevelChoice& choice) {
    // The choice is made from outside the puzzles: a running level is left for the hub first, and
    // GoToHub also starts the game and ends the tutorial.
    if (!SceneLauncher::Instance() || SceneLauncher::IsPuzzle() || SaveManager::Instance()->IsTutorialFirstTime())
        player.GoToHub();
    SongDataManager& songs = *SongDataManager::Instance();
    Game().currentWorldType = songs.GetSongPackGenre(choice.pack);
    Game().mapSongDifficulty = choice.difficulty.value_or(songs.GetSongPackDifficulty(choice.pack));
    Game().mapSongMode = choice.mode;
    Game().lastMapLevelNumber = songs.GetSongPackLevelCount(choice.pack);
    Game().SetCurrentLevelParameters(choice.pack, choice.level);
    songs.ActivateSongPackScale(choice.pack);
    // With firstPuzzle 2 the puzzles 0 and 1 are saved as completed, so that the level opens at
    // index 2. With 0 nothing is written.
    for (int index = 0; index < choice.firstPuzzle; ++index) {
        SaveManager::Instance()->SetPuzzleState(choice.pack, choice.level, index, LevelState::completed);
    }
    Game().StartLoadingLevel();
    Await("the level", [] { return PuzzleController::Instance() != nullptr; });

    // Three cases: empty leaves the pillars as the game draws them, false hands over an empty set,
    // true puts the stairs and melody puzzles on them. The index counts all records, so chord,
    // stairs, melody gives 1 and 2. The runner takes these numbers, so this has to come after the
    // wait for it.
    if (!choice.isOnPillars) return;
    std::set<int> pillars;
    for (int index = 0; const PuzzleData* record : songs.GetSongLevelPuzzles(choice.pack, choice.level)) {
        const ELevelType kind = PuzzleDataUtils::GetLevelType(*record);
        if (*choice.isOnPillars && (kind == ELevelType::Stairs || kind == ELevelType::Melody)) pillars.insert(index);
        ++index;
    }
    PuzzleController::Instance()->SetPillarPuzzleNumbers(pillars);
}

void Pupil::StartLevel(const LevelChoice& choice) {
    EnterLevel(choice);
    WaitUntilReady();
}

// Searches the songs in their listed order, then levels from 1, then puzzles from 0, and takes the
// first hit. Without a world the song's is compared with itself, which always fits. isOnPillars is
// passed on, not searched for; being set, even to false, it overrides the game's draw.
LevelChoice Pupil::FindPuzzle(ELevelType kind, bool isOnPillars, std::optional<EWorldType> world) {
    if (!SceneLauncher::Instance()) player.GoToHub();
    SongDataManager& songs = *SongDataManager::Instance();
    for (const SongData& song : songs.GetSongPacks()) {
        if (song.songId == SongData::TutorialSongId || song.WorldType() != world.value_or(song.WorldType())) continue;
        for (int level = 1; level <= song.SongLevelCount(); ++level) {
            const std::vector<PuzzleData*> records = songs.GetSongLevelPuzzles(song.songId, level);
            for (int index = 0; index < std::ssize(records); ++index) {
                if (PuzzleDataUtils::GetLevelType(*records[index]) != kind) continue;
                return {.pack = song.songId, .level = level, .firstPuzzle = index, .isOnPillars = isOnPillars};
            }
        }
    }
    throw std::runtime_error(Join("no shipped puzzle is a ", Enum::Name(kind)));
}

// Changes the tuner that the running game holds, so the game has to be started first, and this has
// to come before the levels it is meant for.
void Pupil::LiftBeginnersLimits() {
    if (!SceneLauncher::Instance()) player.GoToHub();
    TunerPuzzles& tuner = *TunerPuzzles::Instance();
    tuner.freeBlocksInEasyLevels.clear();
    for (auto* lengths : {&tuner.melodyFixedNotesMinPuzzleLength, &tuner.rhythmFixedNotesMinPuzzleLength})
        lengths->values.fill(5);
}

void Pupil::StartPuzzle(ELevelType kind, bool isOnPillars, std::optional<EWorldType> world) {
    StartLevel(FindPuzzle(kind, isOnPillars, world));
}

// ---- A puzzle

bool Pupil::IsInLevel() { return SceneLauncher::IsPuzzle(); }

// There has to be a puzzle: PlayUntilResult asks Instance() first, as it may be null.
PuzzleBaseController& Pupil::Puzzle() { return *PuzzleBaseController::Instance(); }

// True says that something was in the way, not that it is gone. During the 30 frames of waiting
// the button may vanish, and it may still be covered after them, so it is tested before the tap.
bool Pupil::AnswerPopUps() {
    const Ref<Object> button = ButtonInTheWay();
    if (!button) return false;
    Wait(0.5f);
    if (button && player.CanTouch(*button)) player.Tap(*button);
    return true;
}

void Pupil::WaitUntilReady() {
    for (int tries = 0; tries < MostTries; ++tries) {
        Await("a puzzle that takes an answer", [] { return TakesAnswer() || ButtonInTheWay(); });
        Frames(PuzzleTutorialManager::Instance()->IsActiveTutorials() ? 6
                                                                      : 2);  // a bubble or a dimmer comes just after the start
        // Both are asked again after those frames, since a pop-up may have come up in them. Each
        // round clears one at most, so five rounds are allowed.
        if (!AnswerPopUps() && TakesAnswer()) return;
    }
    GiveUp("a pop-up stays in the way");
}

// It wants to hear the whole, so it switches off the one-by-one mode that its mistakes have brought on.
void Pupil::PlaceAnswer() {
    if (Puzzle().IsOneByOneModeActivated()) {
        Wait(1);
        player.Tap(ButtonOneByOneMode::Instance()->Owner());
    }
    WayOfThisKind().placeAnswer(*this);
}

void Pupil::SendBird() {
    if (WayOfThisKind().sendBird) return WayOfThisKind().sendBird(*this);
    WaitForCalmBlocks();
    // The bird counts as tapped once it is no longer ready. The first tap goes out as things lie;
    // before each later one the place around it is cleared, and after five without effect it gives
    // up.
    for (int tries = 0; IsBirdReady(); ++tries) {
        if (tries > 0) ClearAround(BirdieController::Instance()->Owner());
        if (tries == MostTries) GiveUp("the bird doesn't answer a tap");
        Tap(BirdieController::Instance()->Owner());
    }
}

// Call it after SendBird: while the bird is still ready the wait would end at once. If the answer
// was wrong it returns only when the puzzle takes another, so PlaceAnswer may follow directly.
bool Pupil::WaitForVerdict() {
    Await(
        "the end of the answer", [] { return Puzzle().IsPuzzleEndScenario() || IsBirdReady() || ButtonInTheWay(); },
        LongestAnswer);
    if (Puzzle().IsPuzzleSolved()) return true;
    WaitUntilReady();
    return false;
}

void Pupil::LeavePuzzle() {
    // The Ref is empty once the puzzle has been destroyed, which is the sign that it was left.
    const Ref<PuzzleBaseController> solved = &Puzzle();
    for (int tries = 0; solved && solved->IsPuzzleEndScenario() && !IsResultOpen(); ++tries) {
        if (tries == MostTries) GiveUp("the bird doesn't fly away");
        Wait(0.5f);
        if (!solved || IsAnyActive<EffectMyMissionProgress>()) break;
        if (AnswerPopUps()) continue;
        const Object& bird = BirdieController::Instance()->Owner();
        Press(Reach(bird));
        Lead(bird.Position().XY() + Vector2{1.5f, 0});
        LetGo();
    }
    // Gifts and missions can follow one another, so ten rounds are allowed here, twice as many as
    // for the bird.
    for (int tries = 0; solved && !IsResultOpen(); ++tries) {
        if (tries == MostTries + MostMissions) GiveUp("a gift or a mission stays in the way");
        Await("what follows the puzzle", [&] { return !solved || IsResultOpen() || ButtonInTheWay(); });
        if (solved && !IsResultOpen() && AnswerPopUps()) Wait(0.55f);
    }
    if (!PuzzleController::Instance()) player.WaitForScreen();
}

// One attempt only: a wrong answer throws here. A test that wants to fail and mend calls the steps
// itself.
void Pupil::SolvePuzzle() {
    WaitUntilReady();
    PlaceAnswer();
    SendBird();
    if (!WaitForVerdict()) GiveUp("its answer wasn't taken");
}

void Pupil::PlayLevel() {
    PlayUntilResult();
    if (IsInLevel()) LeaveResult("Onward Button");
}

void Pupil::LeaveResult(std::string_view button) {
    // Taken before the tap, since the next screen may be a puzzle scene as well: the end of the
    // old runner is what shows that the result was left.
    const Ref<PuzzleController> level = PuzzleController::Instance().Get();
    Object& chosen = *LevelCompleteCompactPopUp::Instance()->Owner().DeepChild(button);
    Await("the end of the counting",
          [&] { return !LevelCompleteCompactPopUp::Instance()->IsFading() && player.CanTouch(chosen); });
    player.Tap(chosen);
    Await("what follows the result", [&] { return !level; });
    Await("the next screen", [] { return !SceneLauncher::IsSceneLoading(); });
    if (!SceneLauncher::IsPuzzle()) player.WaitForScreen();
}

void Pupil::PlayUntilResult() {
    for (int count = 0; IsInLevel() && !IsResultOpen(); ++count) {
        if (count == MostPuzzles) GiveUp("the level has no end");
        // A puzzle that is solved already is only left, so this can take over in the middle of a
        // level.
        if (!PuzzleBaseController::Instance() || !Puzzle().IsPuzzleSolved()) SolvePuzzle();
        LeavePuzzle();
    }
}

// ---- Time

void Pupil::Seen() {
    if (afterFrame) afterFrame();
}

// One frame at a time, so that afterFrame sees each. Frames that the player runs on its own, as in
// player.WaitForScreen, don't reach it.
void Pupil::Frames(int count) {
    for (int frame = 0; frame < count; ++frame) {
        player.Frames();
        Seen();
    }
}

// Counts 60 frames to the second, so 0.5 gives 30 frames and 90 gives 5400. The condition is
// tested before the first frame and once more at the end, so it must bear being asked twice in a
// row.
bool Pupil::WaitUntil(const std::function<bool()>& holds, float atMostSeconds) {
    for (int frame = 0; frame < RoundToInt(atMostSeconds * 60) && !holds(); ++frame) Frames();
    return holds();
}

void Pupil::Await(std::string_view what, const std::function<bool()>& holds, float atMostSeconds) {
    if (!WaitUntil(holds, atMostSeconds)) GiveUp(Join("it waits in vain for ", what));
}

// Reads the game's state for the message, so it needs a GameController; pack, level, mode and
// puzzle tell where to look again.
void Pupil::GiveUp(std::string_view why) {
    const bool isOnPillars = PuzzleController::Instance() && PuzzleController::Instance()->IsPillarPuzzle();
    throw std::runtime_error(Join("pack ", Game().currentSongPackID, " level ", Game().currentLevelNumber, " ",
                                  Enum::Name(Game().mapSongMode), " puzzle ", Game().currentPuzzleNumber, " (",
                                  Enum::Name(Game().currentLevelType), isOnPillars ? " on pillars" : "", "): ", why));
}
