/*
 * Keeps the player at one creature until it is tapped. OnBegin listens for the manager's tutorial
 * click, has it force the tap and lets the creature speak; the first click then lifts the force
 * and passes the creature to OnTapped, where each subclass starts its own performance. The tapped
 * flag both ends the hint and swallows later clicks.
 */
#include "game/tutorials/puzzle/creature_tap_hints.h"

#include "game/analytics/puzzle_analytics.h"
#include "game/core/save/save_manager.h"
#include "game/puzzle/screen/puzzle_info_bubble_manager.h"
#include "game/puzzle/types/interval/interval_animal_controller.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"

COMPONENT(CreatureTapTutorial, PuzzleTutorialController)
COMPONENT(DictationTutorialController, CreatureTapTutorial)
COMPONENT(IntervalTutorialController, CreatureTapTutorial)
COMPONENT(OneByOneTutorialController, CreatureTapTutorial)

namespace {
// It may be in the middle of its greeting, and would take a tap for the wish to stop.
void LetPlay(PuzzleCreature& creature) {
    DictationCreatureController& musician = *creature.Get<DictationCreatureController>();
    musician.StopDictation();
    musician.OnColliderTouchDown();
}
}  // namespace

void CreatureTapTutorial::OnBegin() {
    // Without a creature nothing is forced, and IsTutorialDone is true from the start, so the
    // puzzle is not held up.
    if (!m_Targets.creature) return;
    PuzzleTutorialManager::Instance()->onTutorialClick.Add(this, &CreatureTapTutorial::SetDictationTapped);
    PuzzleCreature& creature = *m_Targets.creature->Get<PuzzleCreature>();
    PuzzleTutorialManager::Instance()->ShowForcedDictationTap(creature);
    Speak(creature);
}

// A pause takes the bubble away.
void CreatureTapTutorial::OnLateFrame() {
    PuzzleTutorialController::OnLateFrame();
    // The exchange yields the last frame's state and stores the present one, so this is true just
    // on the first frame after a pause.
    const bool isBack = std::exchange(m_WasPaused, Time::IsPaused()) && !m_WasPaused;
    if (isBack && !m_IsTapped && m_Targets.creature) Speak(*m_Targets.creature->Get<PuzzleCreature>());
}

void CreatureTapTutorial::Speak(PuzzleCreature& creature) { PuzzleTutorialManager::Instance()->ShowPuzzleStartBubble(creature); }

Routine CreatureTapTutorial::Demonstrate() {
    const HintSpot spot{m_Targets.creature->Get<PuzzleCreature>()->tutorialHandTarget};
    while (!IsInView(spot)) co_await Step();  // the camera is on its way there
    co_await Tap(spot);
}

void CreatureTapTutorial::SetDictationTapped() {
    // The flag is set before the creature is looked at, so a click counts even if the creature is
    // gone, and a second one stops here.
    if (std::exchange(m_IsTapped, true) || !m_Targets.creature) return;
    PuzzleTutorialManager::Instance()->HideForcedTutorial();
    OnTapped(*m_Targets.creature->Get<PuzzleCreature>());
}

void DictationTutorialController::OnTapped(PuzzleCreature& creature) {
    LetPlay(creature);
    // The one-by-one hint shares LetPlay but does not set this mark.
    PuzzleAnalytics::Instance()->tutorialSteps.isDictation = true;
}

void IntervalTutorialController::OnTapped(PuzzleCreature& creature) {
    IntervalAnimalController& mole = *creature.Get<IntervalAnimalController>();
    mole.ClearDictationEffects();
    mole.Play();
}

void OneByOneTutorialController::Speak(PuzzleCreature&) {
    PuzzleInfoBubbleManager::Instance()->ShowSpeechBubbleNPCTopBottom(EPuzzleInfoBubbleType::NPC_OneByOne_Tutorial);
}

void OneByOneTutorialController::OnTapped(PuzzleCreature& creature) {
    LetPlay(creature);
    // Saved at the tap and not at the start, so leaving the puzzle before it does not count as
    // completing the tutorial.
    SaveManager::Instance()->SetFirstPuzzleTutorialCompletedOneByOne();
}
