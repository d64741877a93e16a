/*
 * Turns the chosen options into a run that can be played. StartRun covers the screen, has the run
 * composed and cut into puzzles, and then lets the game load the first one; CreatePracticeTracks
 * does the middle part alone. The composed run stays in m_Run, and the routines report through
 * their handles whether they are still at work. The methods at the end answer the puzzles'
 * questions from the tables of the current difficulty. Options and records are read at loading,
 * and again after a reconnection.
 */
#include "game/practice/practice_mode_manager.h"

#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/random_code_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/runs/practice_mode_analyze_manager.h"
#include "game/practice/runs/run_composer.h"

COMPONENT(PracticeModeManager, Component, easy, medium, hard, defaultInstrumentMelody, defaultInstrumentRhythm, defaultTempo,
          validIntervalScales, validChordScales, melodyPatterns, intervalPatterns, chordPatterns,
          puzzleOctaveOffsetIntervalBlocks, puzzleOctaveOffsetChordBlocks, easyNoteLengthMaxAmount_Eight,
          playerProgressEasyEightSlotFillDecrease, mistakesToProgressMax)

namespace {
// Init reads the save at once, so the step waits just for the removal of older records from the
// backend.
const LoadingStepRow loadPractice({.state = ELoadingState::PracticeModeManager,
                                   .start = [] { PracticeModeManager::Instance()->Init(); },
                                   .isBusy = [] { return PracticeModeManager::Instance()->IsBusy(); }});

GameController& Game() { return *GameController::Instance(); }

void ReadRunsAnew() {
    // IsReadingRuns needs the same condition, or a reconnection on the splash screen would wait
    // for work that it didn't start.
    if (!SceneLauncher::IsSplash()) PracticeModeManager::Instance()->LoadPracticeRunData();
}

bool IsReadingRuns() { return !SceneLauncher::IsSplash() && PracticeModeManager::Instance()->IsBusy(); }

const ReconnectionRow reconnection({.turn = EReconnection::PracticeMode,
                                    .load = ReadRunsAnew,
                                    .close = [] { PracticeModeManager::Instance()->ResetCurrentValues(); },
                                    .isBusy = IsReadingRuns});
}  // namespace

void PracticeModeManager::Init() {
    // With practice switched off, neither the options nor the records are read here.
    if (!Tuner::Instance()->enablePracticeMode) return;
    ResetCurrentValues();
    LoadPracticeRunData();
}

// ---- The run

// It is the manager's routine, not a screen's: whatever closes the screen meanwhile can't leave the game covered.
void PracticeModeManager::StartRun() {
    // A second call while a start is under way is ignored, so a double press makes one run.
    if (!IsStartingRun()) m_Starting = CoverAndStartRun();
}

Routine PracticeModeManager::CoverAndStartRun() {
    co_await SceneFader::Instance()->Cover();
    CreatePracticeTracks();
    while (IsCreatingTracks()) co_await ServiceStep();
    // After a failure the generator still holds the puzzles of the run before.
    if (PracticeModeAnalyzeManager::Instance()->IsErrorOccured()) co_return GUIController::Instance()->Hub();
    // The level's parameters are set before its loading begins.
    Game().SetCurrentLevelParameters(1);
    Game().StartLoadingPracticeModeLevel();
}

void PracticeModeManager::CreatePracticeTracks() {
    // The earlier routine is stopped first, so that it can't go on and write its values into the
    // game next to the new one.
    m_Creating.Stop();
    m_Creating = CreateRun();
}

Routine PracticeModeManager::CreateRun() {
    PracticeModeAnalyzeManager& generator = *PracticeModeAnalyzeManager::Instance();
    // Has to come first, as it fills m_Run, which the next line uses without a check.
    CreateTracksData();
    generator.Analyze(CurrentGameType(), m_Run->song);
    while (generator.IsAnalyzing()) co_await ServiceStep();

    GameController& game = Game();
    // These values are set even if the generator has failed; CoverAndStartRun looks for the error
    // afterwards.
    game.currentPuzzleOctaveLift = 0;
    // The fraction is cut off: 92.5 becomes 92.
    game.currentPuzzleTempo = static_cast<int>(CurrentTempo());
    game.mapSongDifficulty = CurrentDifficulty();
    game.mapSongMode = ESongMode::Default;
    game.currentMySondID = game.currentMySongName = "";
    game.currentMySongLevelCount = 1;
    game.currentSongPackID = -1;
    game.isNewCustomSongPack = false;
    game.currentWorldType = InstrumentManager::GetWorldTypeFromInstruments(Enum::Name(CurrentInstrument()));
    // The id marks this run in the records. Until this line m_RunId still names the run before,
    // and CreateTracksData alone doesn't change it.
    m_RunId = RandomCodeManager::Instance()->GetRandomGroupTaskId();
}

void PracticeModeManager::CreateTracksData() {
    NoteManager& notes = *NoteManager::Instance();
    // The scale and its notes are brought up to date before the composer starts.
    notes.SetCurrentScaleKey(CurrentScaleType(), CurrentScaleKey());
    notes.UpdateCurrentScaleNotes();
    // Overwrites the song that PracticeSong() points to. m_Variety is a member and so outlasts the
    // single run, unlike the composer.
    m_Run = RunComposer(*this, m_Variety, GetProgressCompletedRuns()).Compose();
}

// ---- Its puzzles

int PracticeModeManager::GetPracticePuzzleBarsMax() const { return CurrentPattern() ? CurrentTables().patternPuzzleBarsMax : 0; }

int PracticeModeManager::GetExtraFloatingNotes(ELevelType puzzleType) const {
    const PracticeDifficulty& tables = CurrentTables();
    if (puzzleType == ELevelType::Chord) return tables.extraNotesChord;
    if (puzzleType == ELevelType::Interval) return tables.extraNotesInterval;
    if (puzzleType != ELevelType::Melody) return tables.extraNotesDefault;
    // Melody puzzles occur in runs of several themes, so here the theme of the run decides. With
    // the starting values, a puzzle that is no melody, interval or chord gets 2 extra notes on
    // Medium and 4 on Hard.
    switch (CurrentGameType()) {
        case ELevelType::Stairs: return tables.extraNotesScale;
        case ELevelType::Melody: return tables.extraNotesMelody;
        case ELevelType::Interval: return tables.extraNotesIntervalProgression;
        case ELevelType::Chord: return tables.extraNotesChordProgression;
        default: return 0;
    }
}

float PracticeModeManager::GetFixedNotesPercentage() const {
    // The range for scales holds only for the melody puzzles of a Stairs run.
    const bool isScale = CurrentGameType() == ELevelType::Stairs && Game().currentLevelType == ELevelType::Melody;
    const PracticeRange range = isScale ? CurrentTables().fixedNotesPercentageScale : CurrentTables().fixedNotesPercentage;
    // Each call draws anew: 20 to 20 always gives 20, but with a wider range two calls can differ.
    return Random::Float(range.min, range.max);
}
