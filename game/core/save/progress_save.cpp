/*
 * Keeps puzzle states, stars, times and the latest level for each pack, and builds every key from
 * a pack key and the level. For packs, PackKey asks the SongDataManager for a number from id,
 * difficulty and mode; the player's own songs use their text id directly. Shorter overloads fill
 * in what is missing from the GameController, so their result changes with the map that is open
 * there. The pack operations at the end work through the same keys and states.
 */
#include "game/core/save/progress_save.h"

#include "engine/data/numbers.h"
#include "game/core/context/debug_messages.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/saved.h"
#include "game/music/catalogue/song_data_manager.h"

namespace {
// The reset goes through this many puzzles at every level, however many the level has.
constexpr int TutorialPack = 1, MostPuzzlesInALevel = 4;

// A pack's key is a number that also tells difficulty and mode, or the id of an own song.
int PackKey(int songPackId, ESongDifficulty difficulty, ESongMode mode) {
    return SongDataManager::Instance()->GetSongPackIdByDifficulty(songPackId, difficulty, mode);
}
const GameController& Game() { return *GameController::Instance(); }
// Difficulty and mode are those of the map at the moment of the call, so the same id can lead to
// another key after the player switches.
int PackKey(int songPackId) { return PackKey(songPackId, Game().mapSongDifficulty, Game().mapSongMode); }
int PackKey() { return PackKey(Game().currentSongPackID); }

// The pack key may be a number or a text, which lets packs and own songs share these helpers. Pack
// key 12, level 3 and puzzle 0 make "PuzzleState.12.3:0".
Saved Puzzle(const auto& packKey, int level, int puzzle) { return Saved("PuzzleState.%U1.%U2:%U3", packKey, level, puzzle); }
Saved Stars(const auto& packKey, int level) { return Saved("LevelStars.%U1.%U2", packKey, level); }
Saved LevelTime(const auto& packKey, int level) { return Saved("LevelTime.%U1.%U2", packKey, level); }
Saved LatestLevel(const auto& packKey) { return Saved("LatestSongPackLevel.%U", packKey); }
Saved Intro(int packKey) { return Saved("SongPackPerformanceIntro.%U", packKey); }

void Trace(const auto&... pieces) { Debug_Messages::ShowMessage(EDebugMessageType::LevelState, pieces...); }
}  // namespace

LevelState ProgressSave::GetPuzzleState(int songPackId, int levelNumber, int puzzleIndex) const {
    return Puzzle(PackKey(songPackId), levelNumber, puzzleIndex).Get<LevelState>();
}

LevelState ProgressSave::GetPuzzleState(int songPackId, int levelNumber, int puzzleIndex, ESongDifficulty difficulty,
                                        ESongMode mode) const {
    return Puzzle(PackKey(songPackId, difficulty, mode), levelNumber, puzzleIndex).Get<LevelState>();
}

void ProgressSave::SetPuzzleState(int songPackId, int levelNumber, int puzzleIndex, LevelState state) {
    // Goes through the full form, so both overloads write the same key and leave the same trace.
    SetPuzzleState(songPackId, levelNumber, puzzleIndex, state, Game().mapSongDifficulty, Game().mapSongMode);
}

void ProgressSave::SetPuzzleState(int songPackId, int levelNumber, int puzzleIndex, LevelState state, ESongDifficulty difficulty,
                                  ESongMode mode) {
    // Worked out once, so that the trace shows the very key that was written.
    const int packKey = PackKey(songPackId, difficulty, mode);
    Puzzle(packKey, levelNumber, puzzleIndex).Set(state);
    Trace("Set Puzzle State: ", packKey, " ", levelNumber, " ", puzzleIndex, " ", Enum::Name(state));
}

int ProgressSave::GetLevelStars(int levelNumber) const { return Stars(PackKey(), levelNumber).Int(); }
int ProgressSave::GetLevelStars(int songPackId, int levelNumber) const { return Stars(PackKey(songPackId), levelNumber).Int(); }

int ProgressSave::GetLevelStars(int songPackId, int levelNumber, ESongDifficulty difficulty, ESongMode mode) const {
    return Stars(PackKey(songPackId, difficulty, mode), levelNumber).Int();
}

void ProgressSave::SaveLevelStars(int levelNumber, int starCount) {
    Stars(PackKey(), levelNumber).Set(starCount);
    // Shows the current pack's plain id, whereas the stars are stored under its key with
    // difficulty and mode.
    Trace("Save Level Stars: ", Game().currentSongPackID, " ", levelNumber, " ", starCount);
}

float ProgressSave::GetLevelTime(int levelNumber) const { return LevelTime(PackKey(), levelNumber).Float(); }

float ProgressSave::GetLevelTime(int songPackId, int levelNumber, ESongDifficulty difficulty, ESongMode mode) const {
    return LevelTime(PackKey(songPackId, difficulty, mode), levelNumber).Float();
}

void ProgressSave::SaveLevelTime(int levelNumber, float timeValue) {
    LevelTime(PackKey(), levelNumber).Set(timeValue);
    Trace("Save Level Time: ", Game().currentSongPackID, " ", levelNumber, " ", Numbers::General(timeValue));
}

int ProgressSave::GetLatestPlayedLevel() const { return LatestLevel(PackKey()).Int(); }
// Uses the current pack as well as the current difficulty and mode, so the GameController must
// already point to the pack that was played.
void ProgressSave::SaveLatestPlayedLevel(int levelNumber) { LatestLevel(PackKey()).Set(levelNumber); }

bool ProgressSave::IsSongPackPerformanceIntro(int songPackId, ESongDifficulty difficulty, ESongMode mode) const {
    return Intro(PackKey(songPackId, difficulty, mode)).Flag();
}

void ProgressSave::SaveSongPackPerformanceIntro(int songPackId, ESongDifficulty difficulty, ESongMode mode, bool enabled) {
    Intro(PackKey(songPackId, difficulty, mode)).Set(enabled);
}

LevelState ProgressSave::GetMyNewSongPuzzleState(std::string_view songPackId, int levelNumber, int puzzleIndex) const {
    return Puzzle(songPackId, levelNumber, puzzleIndex).Get<LevelState>();
}

void ProgressSave::SaveMyNewSongPuzzleState(std::string_view songPackId, int levelNumber, int puzzleIndex,
                                            LevelState puzzleState) {
    // The id is itself the pack key; neither the map's difficulty nor its mode plays a part for
    // own songs.
    Puzzle(songPackId, levelNumber, puzzleIndex).Set(puzzleState);
}

int ProgressSave::GetMyNewSongLevelStars(std::string_view songPackId, int levelNumber) const {
    return Stars(songPackId, levelNumber).Int();
}

void ProgressSave::SaveMyNewSongLevelStars(std::string_view songPackId, int levelNumber, int stars) {
    Stars(songPackId, levelNumber).Set(stars);
}

float ProgressSave::GetMyNewSongLevelTime(std::string_view songPackId, int levelNumber) const {
    return LevelTime(songPackId, levelNumber).Float();
}

void ProgressSave::SaveMyNewSongLevelTime(std::string_view songPackId, int levelNumber, float timeValue) {
    LevelTime(songPackId, levelNumber).Set(timeValue);
}

int ProgressSave::GetMyNewSongLatestPlayedLevel(std::string_view songPackId) const { return LatestLevel(songPackId).Int(); }

void ProgressSave::SaveMyNewSongLatestPlayedLevel(std::string_view songPackId, int levelNumber) {
    LatestLevel(songPackId).Set(levelNumber);
}

void ProgressSave::UnlockTheFirstLevel() {
    // Only a locked level is opened, so a call on a save with progress does not throw a solved
    // state back to unlocked. Difficulty and mode are named, because the map may be set to others.
    if (GetPuzzleState(TutorialPack, 1, 0, ESongDifficulty::Tutorial, ESongMode::Default) != LevelState::locked) return;
    SetPuzzleState(TutorialPack, 1, 0, LevelState::unlocked, ESongDifficulty::Tutorial, ESongMode::Default);
}

void ProgressSave::UnlockCurrentSongPack() {
    const SongDataManager& songs = *SongDataManager::Instance();
    if (songs.IsCurrentlyPracticeMode()) return;
    const bool isOwnSong = songs.IsCurrentlyMySongPack();
    // The count comes from the GameController for an own song and also for a new custom pack;
    // other packs are looked up in the catalogue.
    const int levelCount = isOwnSong || Game().isNewCustomSongPack ? Game().currentMySongLevelCount
                                                                   : songs.GetSongPackLevelCount(Game().currentSongPackID);
    for (int level = 1; level <= levelCount; ++level) {
        // A new custom pack that is not an own song takes its level count from the GameController
        // but is still stored under a PackKey. Only puzzle 0 is opened, whose state stands for the
        // level.
        const Saved puzzle = isOwnSong ? Puzzle(Game().currentMySondID, level, 0) : Puzzle(PackKey(), level, 0);
        // Solved levels keep their state; any other state is set to unlocked.
        if (!IsSolved(puzzle.Get<LevelState>())) puzzle.Set(LevelState::unlocked);
    }
}

void ProgressSave::ResetCurrentSongPack() {
    const int songPackId = Game().currentSongPackID;
    // Stars, times and the intro flag are left as they are; just the latest level and the puzzle
    // states go back, for the map's difficulty and mode.
    SaveLatestPlayedLevel(1);
    for (int level = 1; level <= SongDataManager::Instance()->GetSongPackLevelCount(songPackId); ++level) {
        // Puzzles 0 to 3 are locked at each level, so a pack of 10 levels takes 40 writes.
        for (int puzzle = 0; puzzle < MostPuzzlesInALevel; ++puzzle)
            SetPuzzleState(songPackId, level, puzzle, LevelState::locked);
    }
}
