/*
 * Builds the puzzle and tutorial event names from the current level, the puzzle's kind and its
 * result. The tutorial start and complete events stop once the first-time guide is finished, while
 * the level events carry on regardless. Guide steps sent through SendGuideStep also appear as
 * debug messages.
 */
#include "game/analytics/events/puzzle_events.h"

#include "game/analytics/puzzle_analytics.h"
#include "game/core/context/debug_messages.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"

namespace {
int Level() { return GameController::Instance()->currentLevelNumber; }

bool IsGuideFinished() { return SaveManager::Instance()->TutorialState_FTUE() == EFirstTimeUserExperience::Finished; }

void SendGuideStep(const std::string& name) {
    EventTable::SendName(name);
    Debug_Messages::ShowMessage(EDebugMessageType::Analytics_TutorialSteps, name);
}
}  // namespace

void PuzzleEvents::SendLastPlayedLevelEvent() {
    // Needs a pack id of at least 1 and a level of at least 0, so that the placeholder -1 is never
    // reported as a last played level.
    if (GameController::Instance()->currentSongPackID >= 1 && Level() >= 0) Send("LastPlayedLevel");
}

void PuzzleEvents::SendPuzzleOneByOneEnabledEvent(bool isButtonAutoAction) {
    SendName("ButtonPuzzleOneByOne", isButtonAutoAction ? "Auto" : "Manual", "Enabled");
    // Only switching on is counted; the disabling counterpart leaves PuzzleAnalytics alone.
    PuzzleAnalytics::Instance()->AddOneByOneActivation();
}

void PuzzleEvents::SendPuzzleOneByOneDisabledEvent(bool isButtonAutoAction) {
    SendName("ButtonPuzzleOneByOne", isButtonAutoAction ? "Auto" : "Manual", "Disabled");
}

void PuzzleEvents::SendFailed(Text song, EPuzzleResult result, bool isPillars) {
    // Losing all hearts in a custom pillar puzzle gives FailedCustomMelodyPuzzlePillarLostHearts.
    // A result other than the three below sends nothing.
    const std::string name = Join("Failed", song, "MelodyPuzzle", isPillars ? "Pillar" : "Floating");
    if (result == EPuzzleResult::LostAllHearts) SendName(name, "LostHearts");
    if (result == EPuzzleResult::ExitLevel) SendName(name, "ExitToMap");
    if (result == EPuzzleResult::ExitGame) SendName(name, "QuitGame");
}

void PuzzleEvents::SendTutorialStartEvent(Text tutorialId) {
    if (!IsGuideFinished()) SendGuideStep(Join("Tutorial_Step_Start_", tutorialId));
}

void PuzzleEvents::SendTutorialCompleteEvent(Text tutorialId, bool useWordStep) {
    // The flag changes only the prefix: id "Intro" gives Tutorial_Step_Complete_Intro or
    // Tutorial_Complete_Intro.
    if (!IsGuideFinished()) SendGuideStep(Join(useWordStep ? "Tutorial_Step_Complete_" : "Tutorial_Complete_", tutorialId));
}

void PuzzleEvents::SendTutorialLevelStartEvent() { SendName("Tutorial_Step_Start_Level_", Level()); }

void PuzzleEvents::SendTutorialLevelStepEvent(int puzzleNumber) {
    SendName("Tutorial_Step_Complete_Puzzle_", Level(), "_", puzzleNumber);
}

void PuzzleEvents::SendTutorialLevelCompleteEvent() { SendGuideStep(Join("Tutorial_Step_Complete_Level_", Level())); }
