/*
 * Keeps the flags of tutorial hints and visited screens, and the step reached in the guided first
 * play-through. The flags aren't cached here: each call goes to the store through a Saved, so the
 * text of the key is all that ties a getter to its setter, and a changed key loses what players
 * have stored. The guided step also lives in memory, and LoadTutorial_FTUE has to fetch it before
 * other code relies on it. Which first-puzzle hint is meant is worked out at each call from the
 * level being played.
 */
#include "game/core/save/tutorial_save.h"

#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/saved.h"
#include "game/puzzle/engine/level/puzzle_controller.h"

namespace {
using EStep = EFirstTimeUserExperience;

// Question and completion both pick their key here, so they agree as long as level type and puzzle
// stay the same in between. Empty for a level type that has no such hint.
std::optional<Saved> HintOfCurrentPuzzle() {
    const auto level = PuzzleController::Instance();
    // Without a puzzle controller this is false, and Stairs and Melody fall back on their own
    // keys.
    const bool isOnPillars = level && level->IsPillarPuzzle();
    switch (GameController::Instance()->currentLevelType) {
        // Stairs and Melody share one key on pillars: once the hint is done in Stairs on pillars,
        // Melody on pillars shows none, while Melody off pillars still shows its own.
        case ELevelType::Stairs: return isOnPillars ? Saved("TutorialFirstPuzzlePillar") : Saved("TutorialFirstPuzzleScale");
        case ELevelType::Melody: return isOnPillars ? Saved("TutorialFirstPuzzlePillar") : Saved("TutorialFirstPuzzleMelody");
        case ELevelType::RiverBasic:
        case ELevelType::RiverMelody: return Saved("TutorialFirstPuzzleRhythm");
        case ELevelType::Interval: return Saved("TutorialFirstPuzzleInterval");
        case ELevelType::Chord: return Saved("TutorialFirstPuzzleChord");
        case ELevelType::Compose: return Saved("TutorialFirstPuzzleCompose");
        default: return {};
    }
}

// Writes only while the flag still reads true, so repeated calls cause no further writes.
void SwitchOff(const Saved& hint) {
    if (hint.Flag()) hint.Set(false);
}
}  // namespace

bool TutorialSave::IsTutorialFirstTime() const { return Saved("TutorialFirstTime").Flag(); }
void TutorialSave::SetTutorialFirstTime(bool enable) { Saved("TutorialFirstTime").Set(enable); }

// Needs the loaded step: the member starts out as FirstSong, so before LoadTutorial_FTUE anyone
// past the first-time flag would look stuck at the first step.
void TutorialSave::FixOldTutorialMapFlow() {
    if (IsTutorialFirstTime() || m_TutorialState_FTUE != EStep::FirstSong) return;
    // Touches only the Easy state in Default mode of these two puzzles; other difficulties and
    // modes keep theirs.
    for (const int puzzle : {0, 1}) {
        SaveManager::Instance()->SetPuzzleState(1, 1, puzzle, LevelState::unlocked, ESongDifficulty::Easy, ESongMode::Default);
    }
    // Makes the next call return at its first check, so the puzzles aren't reset again.
    SetTutorialFirstTime(true);
}

// The steps through library and composer can't be resumed in their middle.
EStep TutorialSave::ResumedStep(EStep stored) {
    // Compares by the order of the enumerators, both ends included, so a step added or moved
    // between these two changes who is sent back to SelectHubIsland.
    return stored >= EStep::UnlockLibrary && stored <= EStep::GoToSequencer ? EStep::SelectHubIsland : stored;
}

void TutorialSave::LoadTutorial_FTUE() {
    const Saved saved("Tutorial_FTUE_State");
    const auto stored = saved.Find<EStep>();
    // Three cases: a readable step goes through ResumedStep, an entry that can't be read as a step
    // resumes at SelectHubIsland, and no entry at all means a new player, who starts at FirstSong.
    m_TutorialState_FTUE = ResumedStep(stored.value_or(saved.Exists() ? EStep::SelectHubIsland : EStep::FirstSong));
    // An empty optional differs from every step, so a new or unreadable save is written at once,
    // as is a step that was moved. A step taken over unchanged isn't written again.
    if (m_TutorialState_FTUE != stored) saved.Set(m_TutorialState_FTUE);
}

// Changes memory and store together. After SetTutorialState_FTUE alone, a restart would go back to
// the step last saved here.
void TutorialSave::SaveTutorial_FTUE(EFirstTimeUserExperience state) {
    Saved("Tutorial_FTUE_State").Set(m_TutorialState_FTUE = state);
}

// Counts on the guided steps having consecutive values with SelectFirstSong as the last: from
// there, the next value is past the end and becomes Finished.
void TutorialSave::AdvanceTutorial_FTUE() {
    const auto next = static_cast<EFirstTimeUserExperience>(static_cast<int>(m_TutorialState_FTUE) + 1);
    SaveTutorial_FTUE(next <= EStep::SelectFirstSong ? next : EStep::Finished);
}

bool TutorialSave::IsFirstPuzzleTutorial() const {
    const auto hint = HintOfCurrentPuzzle();
    return hint && hint->Flag();
}

// Has to run while the finished puzzle is still the current one, or it switches off another kind's
// hint. The end message goes even where the level type has no hint.
void TutorialSave::SetFirstPuzzleTutorialCompleted() {
    SetTutorialPuzzleEndMessage(false);
    if (const auto hint = HintOfCurrentPuzzle()) hint->Set(false);
}

// Separate from the hints by kind of puzzle: completing one of those leaves this flag as it is.
bool TutorialSave::IsFirstPuzzleTutorialOneByOne() const { return Saved("TutorialFirstPuzzleOneByOne").Flag(); }
void TutorialSave::SetFirstPuzzleTutorialCompletedOneByOne() { Saved("TutorialFirstPuzzleOneByOne").Set(false); }

bool TutorialSave::IsTutorialPuzzleEndMessage() const { return Saved("TutorialPuzzleEndMessage").Flag(); }

// True is ignored, so a message that has been switched off can't come back through this call.
void TutorialSave::SetTutorialPuzzleEndMessage(bool enable) {
    if (!enable) SwitchOff(Saved("TutorialPuzzleEndMessage"));
}

bool TutorialSave::IsTutorialPuzzleExtremeRhythmStartMessage() const {
    return Saved("TutorialPuzzleExtremeRhythmStartMessage").Flag();
}

void TutorialSave::SetTutorialPuzzleExtremeRhythmStartMessage(bool enable) {
    if (!enable) SwitchOff(Saved("TutorialPuzzleExtremeRhythmStartMessage"));
}

bool TutorialSave::IsTutorialSequencerEditorTapToAdd() const { return Saved("TutorialSequencerEditorTapToAdd").Flag(); }
bool TutorialSave::IsTutorialSequencerEditorSwipeToDrag() const { return Saved("TutorialSequencerSwipeToDrag").Flag(); }
bool TutorialSave::IsTutorialSequencerEditorTapToRemove() const { return Saved("TutorialSequencerEditorTapToRemove").Flag(); }

// Other steps change nothing. The key for swiping lacks the "Editor" that the other two have; its
// getter spells it the same way, and the two must stay alike.
void TutorialSave::SetTutorialSequencerEditor(ETutorialStep tutorialStep, bool enable) {
    if (tutorialStep == ETutorialStep::TapToAddNote) Saved("TutorialSequencerEditorTapToAdd").Set(enable);
    if (tutorialStep == ETutorialStep::SwipeToDragNote) Saved("TutorialSequencerSwipeToDrag").Set(enable);
    if (tutorialStep == ETutorialStep::TapToRemoveNote) Saved("TutorialSequencerEditorTapToRemove").Set(enable);
}

bool TutorialSave::IsTutorialSequencerInfo() const { return Saved("TutorialSequencerInfo").Flag(); }
void TutorialSave::SetTutorialSequencerInfo(bool enable) { Saved("TutorialSequencerInfo").Set(enable); }
bool TutorialSave::IsTutorialSequencerTrack() const { return Saved("TutorialSequencerTrack").Flag(); }
void TutorialSave::SetTutorialSequencerTrack(bool enable) { Saved("TutorialSequencerTrack").Set(enable); }
bool TutorialSave::IsTutorialStudyGroupAdd() const { return Saved("TutorialStudyGroupAdd").Flag(); }
void TutorialSave::SetTutorialStudyGroupAdd(bool enable) { Saved("TutorialStudyGroupAdd").Set(enable); }
// When an account's save returns to a shared device, BringBackDevicesOwn keeps only keys with
// certain prefixes. Tutorial, ScreenVisited and FirstTimeHint are among them, but this key starts
// with InfoBubble and is dropped.
bool TutorialSave::IsInfoBubbleTutorialSkipButton() const { return Saved("InfoBubbleTutorialSkipButton").Flag(); }
void TutorialSave::SetInfoBubbleTutorialSkipButton(bool enable) { Saved("InfoBubbleTutorialSkipButton").Set(enable); }
bool TutorialSave::IsFirstTimeHintPracticeScreen() const { return Saved("FirstTimeHintPracticeScreen").Flag(); }
void TutorialSave::DisableFirstTimeHintPracticeScreen() { Saved("FirstTimeHintPracticeScreen").Set(false); }

bool TutorialSave::IsScreenVisitedNewWelcomeScreen() const { return Saved("ScreenVisitedNewWelcomeScreen").Flag(); }
void TutorialSave::SetScreenVisitedNewWelcomeScreen(bool enable) { Saved("ScreenVisitedNewWelcomeScreen").Set(enable); }
bool TutorialSave::IsScreenVisitedPerformanceIntro() const { return Saved("ScreenVisitedPerformanceIntro").Flag(); }
void TutorialSave::SetScreenVisitedPerformanceIntro(bool enable) { Saved("ScreenVisitedPerformanceIntro").Set(enable); }
bool TutorialSave::IsScreenVisitedLibrary() const { return Saved("ScreenVisitedLibrary").Flag(); }
void TutorialSave::SetScreenVisitedLibrary(bool enable) { Saved("ScreenVisitedLibrary").Set(enable); }
bool TutorialSave::IsScreenVisitedMySongs() const { return Saved("ScreenVisitedMySongs").Flag(); }
void TutorialSave::SetScreenVisitedMySongs(bool enable) { Saved("ScreenVisitedMySongs").Set(enable); }
bool TutorialSave::IsScreenVisitedSharedSongs() const { return Saved("ScreenVisitedSharedSongs").Flag(); }
void TutorialSave::SetScreenVisitedSharedSongs(bool enable) { Saved("ScreenVisitedSharedSongs").Set(enable); }
bool TutorialSave::IsScreenVisitedSequencer() const { return Saved("ScreenVisitedSequencer").Flag(); }
void TutorialSave::SetScreenVisitedSequencer(bool enable) { Saved("ScreenVisitedSequencer").Set(enable); }
bool TutorialSave::IsScreenVisitedShop() const { return Saved("ScreenVisitedShop").Flag(); }
void TutorialSave::SetScreenVisitedShop(bool enable) { Saved("ScreenVisitedShop").Set(enable); }
bool TutorialSave::IsScreenVisitedDailyRewards() const { return Saved("ScreenVisitedDailyRewards").Flag(); }
void TutorialSave::SetScreenVisitedDailyRewards(bool enable) { Saved("ScreenVisitedDailyRewards").Set(enable); }
bool TutorialSave::IsScreenVisitedStudyGroups() const { return Saved("ScreenVisitedStudyGroups").Flag(); }
void TutorialSave::SetScreenVisitedStudyGroups(bool enable) { Saved("ScreenVisitedStudyGroups").Set(enable); }

// Each song pack has a key of its own, built from its id, so clearing one mark leaves the others.
// The setter must use the same pattern.
bool TutorialSave::IsSongUnlockedExclamation(int songPackId) const {
    return Saved("SongUnlockExclamation.%U", songPackId).Flag();
}
void TutorialSave::SetSongUnlockedExclamation(int songPackId, bool enable) {
    Saved("SongUnlockExclamation.%U", songPackId).Set(enable);
}
