#include "game/practice/practice_mode_manager.h"

#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/startup/loading_step.h"

COMPONENT(PracticeModeManager, Component, easy, medium, hard, defaultInstrumentMelody, defaultInstrumentRhythm, defaultTempo,
          validIntervalScales, validChordScales, melodyPatterns, intervalPatterns, chordPatterns,
          puzzleOctaveOffsetIntervalBlocks, puzzleOctaveOffsetChordBlocks, easyNoteLengthMaxAmount_Eight,
          playerProgressEasyEightSlotFillDecrease, mistakesToProgressMax)

namespace {
const LoadingStepRow loadPractice({.state = ELoadingState::PracticeModeManager,
                                   .start = [] { PracticeModeManager::Instance()->Init(); },
                                   .isBusy = [] { return PracticeModeManager::Instance()->IsBusy(); }});

GameController& Game() { return *GameController::Instance(); }
}  // namespace

void PracticeModeManager::Init() {
    if (!Tuner::Instance()->enablePracticeMode) return;
    ResetCurrentValues();
    LoadPracticeRunData();
}

// ---- The run

void PracticeModeManager::BackupTracksData(SequencerSong song) {
    if (!m_Run) m_Run.emplace();
    m_Run->song = std::move(song);
}

// ---- Its puzzles

int PracticeModeManager::GetPracticePuzzleBarsMax() const { return CurrentPattern() ? CurrentTables().patternPuzzleBarsMax : 0; }

int PracticeModeManager::GetExtraFloatingNotes(ELevelType puzzleType) const {
    const PracticeDifficulty& tables = CurrentTables();
    if (puzzleType == ELevelType::Chord) return tables.extraNotesChord;
    if (puzzleType == ELevelType::Interval) return tables.extraNotesInterval;
    if (puzzleType != ELevelType::Melody) return tables.extraNotesDefault;
    switch (CurrentGameType()) {
        case ELevelType::Stairs: return tables.extraNotesScale;
        case ELevelType::Melody: return tables.extraNotesMelody;
        case ELevelType::Interval: return tables.extraNotesIntervalProgression;
        case ELevelType::Chord: return tables.extraNotesChordProgression;
        default: return 0;
    }
}

float PracticeModeManager::GetFixedNotesPercentage() const {
    const bool isScale = CurrentGameType() == ELevelType::Stairs && Game().currentLevelType == ELevelType::Melody;
    const PracticeRange range = isScale ? CurrentTables().fixedNotesPercentageScale : CurrentTables().fixedNotesPercentage;
    return Random::Float(range.min, range.max);
}
