/*
 * Sends what was counted during a puzzle as one event, whose name depends on the kind of song.
 * SendData() reads the mode, level type and puzzle kind from the running game, so it has to be
 * called before the game moves on to another puzzle. SetExitLevel() or SetCompleted() must come
 * earlier still, or the result goes out as Invalid. Sending ends with Clear(), so the next puzzle
 * starts from zero.
 */
#include "game/analytics/puzzle_analytics.h"

#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/engine/level/puzzle_controller.h"

COMPONENT(PuzzleAnalytics, Component)

namespace {
// Practice is asked first and wins over the kind of song: practising an own song gives
// PuzzleDataPractice. The tutorial is considered only for songs that are not the player's own.
std::string_view EventName() {
    const auto songs = SongDataManager::Instance();
    if (songs->IsCurrentlyPracticeMode()) return "PuzzleDataPractice";
    if (!songs->IsCurrentlyMySongPack()) return songs->IsCurrentlyTutorialSongPack() ? "PuzzleDataTutorial" : "PuzzleData";
    return GameController::Instance()->isPlayPuzzlesPublishedSong ? "PuzzleDataPublishedSong" : "PuzzleDataMySong";
}

// Those that are played by ear are also reported when they were left.
void ReportMelody(EPuzzleResult result, bool isPillars) {
    AnalyticsManager& analytics = *AnalyticsManager::Instance();
    if (SongDataManager::Instance()->IsCurrentlyMySongPack()) {
        analytics.SendFailedMySongMelodyPuzzleEvent(result, isPillars);
    } else {
        analytics.SendFailedCustomMelodyPuzzleEvent(result, isPillars);
    }
}
}  // namespace

void PuzzleAnalytics::SendData() { SendData(GameController::Instance()->currentPuzzleNumber); }

void PuzzleAnalytics::SendData(int puzzleNumber) {
    using enum ELevelType;
    const auto songs = SongDataManager::Instance();
    const ELevelType kind = GameController::Instance()->currentLevelType;
    const bool isPractice = songs->IsCurrentlyPracticeMode();
    // In practice the controller is not asked at all, and elsewhere it may be absent, which counts
    // as no pillars.
    const bool isPillars = !isPractice && PuzzleController::Instance() && PuzzleController::Instance()->IsPillarPuzzle();
    // The range relies on the order of ELevelType: a value moved into or out of RiverBasic to
    // Chord changes which puzzles report hints.
    const bool hasHints = songs->IsCurrentlyTutorialSongPack() && kind >= RiverBasic && kind <= Chord;
    using Value = AnalyticsValue;
    // Puzzles count from 0 inside the game and from 1 in the event, so puzzle 0 is sent as 1.
    // Stairs is reported as Scale in a song, but under its enum name in practice.
    EventTable::Send(
        EventName(),
        {{"PuzzleNumber", puzzleNumber + 1},
         {"PuzzleType", isPractice ? Enum::Name(kind) : GetPuzzleType()},
         {"IsPillars", isPillars},
         {"Result", m_PuzzleResult},
         {"ClickSolo", m_Counts.soloTaps},
         {"ClickNote", m_Counts.noteTaps},
         {"ClickDictation", m_Counts.dictationTaps},
         {"ActivateOneByOne", m_Counts.oneByOneActivations},
         {"NoteSnap", m_Counts.noteSnaps},
         {"LifeLost", m_Counts.livesLost},
         {"TutorialStepDictation", Value(tutorialSteps.isDictation).If(hasHints)},
         {"TutorialStepIntervalDoubleTap", Value(tutorialSteps.isIntervalDoubleTap).If(hasHints && kind == Interval)},
         {"TutorialStepNoteDrag", Value(tutorialSteps.isNoteDrag).If(hasHints)},
         {"TutorialStepChordSpringPull", Value(tutorialSteps.isChordSpringPull).If(hasHints && kind == Chord)},
         {"TutorialStepSoloTap", Value(tutorialSteps.isSoloTap).If(hasHints)}});

    // Has to stay ahead of Clear(), which resets the result that is passed here.
    if (!isPractice && (kind == Stairs || kind == Melody)) ReportMelody(m_PuzzleResult, isPillars);
    Clear();
}

void PuzzleAnalytics::Clear() {
    tutorialSteps = {};
    m_Counts = {};
    m_PuzzleResult = EPuzzleResult::Invalid;
}

// Both river levels share one label, and a level type without a label gives an empty text.
std::string_view PuzzleAnalytics::GetPuzzleType() {
    switch (GameController::Instance()->currentLevelType) {
        case ELevelType::Stairs: return "Scale";
        case ELevelType::RiverBasic:
        case ELevelType::RiverMelody: return "Rhythm";
        case ELevelType::Melody: return "Melody";
        case ELevelType::Interval: return "Interval";
        case ELevelType::Chord: return "Chord";
        case ELevelType::Compose: return "Phrase Blocks";
        default: return "";
    }
}
