/*
 * Runs the hints of a puzzle one after another, and picks the creature's bubbles and the group of
 * hints for the current puzzle. BootUpPuzzleTutorials gathers the hint controllers below the
 * puzzle, sorts them and starts RunPuzzleTutorials, which begins each one and waits until it
 * reports itself finished. m_Current is the hint now running, which StopTutorial and
 * CurrentTutorialType rely on. For a forced tap the input pauses and the dimmer stays on, with its
 * hole following the creature, until HideForcedTutorial undoes this.
 */
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"

#include "engine/interface/dimmer.h"
#include "engine/interface/rect_transform.h"
#include "engine/physics/physics.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/presence.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/screen/puzzle_confirmation_speech_bubble.h"
#include "game/puzzle/screen/puzzle_info_bubble_manager.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/chord/snakebro_controller.h"
#include "game/puzzle/types/creatures/puzzle_creature.h"
#include "game/tutorials/puzzle/creature_tap_hints.h"
#include "game/ui/buttons/disabled_sprite.h"

RECORD(PuzzleInfoBubble, puzzleType, message, isLeftAligned, isPillarPuzzle, songId, level, puzzle)
COMPONENT(PuzzleTutorialManager, Component, tutorialGroupScale, tutorialGroupMelody, tutorialGroupRhythm, tutorialGroupInterval,
          tutorialGroupChord, tutorialGroupCompose, tutorialGroupNotePillar, firstPuzzleTutorialBubbleStart,
          firstPuzzleTutorialBubbleEnd, puzzleStartConfirmationExtremeRhythm, puzzleEndConfirmationFirstTutorial, dimmer,
          buttonTutorialClick, OnClick)

namespace {
using enum EPuzzleTutorialType;

constexpr float HoleSize = 1.35f;  // of the creature's longer side

bool IsPillarPuzzle() { return PuzzleController::Instance() && PuzzleController::Instance()->IsPillarPuzzle(); }

// False also while there is no bird, so the run of hints simply goes on waiting.
bool IsPuzzleOpenToTouch() {
    const auto bird = BirdieController::Instance();
    return bird && bird->IsIntroFinished() && bird->IsReady() && !IsAnyShowing<PuzzleStartConfirmationSpeechBubble>();
}

bool Applies(const PuzzleInfoBubble& bubble) {
    const GameController& game = *GameController::Instance();
    if (bubble.message.empty() || bubble.isPillarPuzzle != IsPillarPuzzle()) return false;
    // In the first puzzle of a kind the level type alone decides. After that the type is ignored,
    // and song, level and puzzle must all match. The pillar flag has to agree in both cases.
    if (SaveManager::Instance()->IsFirstPuzzleTutorial()) return std::ranges::count(bubble.puzzleType, game.currentLevelType) > 0;
    return bubble.songId == game.currentSongPackID && bubble.level == game.currentLevelNumber &&
           bubble.puzzle == game.currentPuzzleNumber;
}
}  // namespace

// Keeps the dimmer's hole on the creature, at every zoom.
void PuzzleTutorialManager::OnLateFrame() {
    if (!dimmer->IsOn()) return;
    // The dimmer goes off when the creature is gone, or when its fade is no longer active. A
    // forced tap keeps it on regardless of the fade.
    if (!m_Creature || (!m_IsForcing && !dimmer->Get<DisabledSprite>()->IsActive())) return dimmer->SetOn(false);
    const Rect body = m_Creature->Owner().GetInChildren<BoxCollider>()->Bounds();
    // Divided by the world scale because the size is set in the dimmer's own units: a body of 2 by
    // 1 under a scale of 0.5 gives 1.35 * 2 / 0.5 = 5.4.
    const float size = HoleSize * std::max(body.Width(), body.Height()) / dimmer->Owner().WorldScale().y;
    dimmer->Owner().SetPositionXY(body.Center());
    RectTransform::Of(dimmer->Owner()).SetSize({size, size});
}

// ---- The run of hints

PuzzleTutorialManager::Group PuzzleTutorialManager::GetPuzzleTutorials() const {
    // Past the first puzzle of a kind the group is empty.
    if (!SaveManager::Instance()->IsFirstPuzzleTutorial()) return {};
    switch (GameController::Instance()->currentLevelType) {
        // Stairs and melody puzzles share one group when they are played with pillars.
        case ELevelType::Stairs: return IsPillarPuzzle() ? tutorialGroupNotePillar : tutorialGroupScale;
        case ELevelType::Melody: return IsPillarPuzzle() ? tutorialGroupNotePillar : tutorialGroupMelody;
        case ELevelType::RiverBasic:
        case ELevelType::RiverMelody: return tutorialGroupRhythm;
        case ELevelType::Interval: return tutorialGroupInterval;
        case ELevelType::Chord: return tutorialGroupChord;
        case ELevelType::Compose: return tutorialGroupCompose;
        default: return {};
    }
}

void PuzzleTutorialManager::SetPuzzleNpcController(PuzzleCreature* creature) {
    m_Creature = creature;
    // The creature fades the dimmer through this sprite, and OnLateFrame reads from the same
    // sprite when to turn the dimmer off.
    if (creature) creature->tutorialFader = dimmer->Get<DisabledSprite>().Get();
}

void PuzzleTutorialManager::BootUpPuzzleTutorials() {
    // An earlier run is stopped before its list is cleared, so booting again never leaves two runs
    // side by side.
    m_Run.Stop();
    m_ActivePuzzleTutorials.clear();
    for (PuzzleTutorialController* hint :
         PuzzleBaseController::Instance()->Owner().GetAllInChildren<PuzzleTutorialController>()) {
        // One-by-one hints stay out of the list, as the run only waits while one of them is alive.
        if (hint->tutorialType != OnyByOneMode) m_ActivePuzzleTutorials.emplace_back(hint);
    }
    // The sort is not stable: hints with the same orderId may come in either order.
    std::ranges::sort(m_ActivePuzzleTutorials, {}, [](const PuzzleTutorialController* hint) { return hint->orderId; });
    // Checked only after the list is filled, so that the hints found can be aborted and their
    // objects switched off.
    if (!PuzzleBaseController::Instance()->IsValidPuzzleForTutorials()) return DisableActiveTutorials();
    if (!m_ActivePuzzleTutorials.empty()) m_Run = RunPuzzleTutorials();
}

Routine PuzzleTutorialManager::RunPuzzleTutorials() {
    while (!IsPuzzleOpenToTouch()) co_await Step();
    co_await Steps(2);  // a bubble that has to be confirmed comes a step after the start
    EPuzzleTutorialType previous = MaxValue;
    bool areDragHintsBound = false;
    // Walks over a copy, so a change to the member list during one of the waits can't break the
    // loop.
    for (const Ref<PuzzleTutorialController>& hint : std::vector(m_ActivePuzzleTutorials)) {
        while (!IsPuzzleOpenToTouch() || OneByOneTutorialController::IsAlive()) co_await Step();
        // Decided only after the wait, because a hint may be gone by then and the snake may have
        // changed during the hints before it.
        if (!hint || IsSkipped(hint->tutorialType, previous)) continue;
        const bool isDrag = hint->tutorialType == NoteDragSnap || hint->tutorialType == NoteDragWater;
        // Happens at most once in a run, right before the first drag hint begins, whichever of the
        // two kinds it is.
        if (isDrag && !std::exchange(areDragHintsBound, true)) PuzzleBaseController::Instance()->InitNoteDragTutorials();
        // Set only for hints that begin, so a skipped one doesn't count as the previous one.
        previous = hint->tutorialType;
        m_Current = hint;
        hint->Begin();
        while (hint && !hint->IsFinished()) co_await Step();
        if (hint) hint->Owner().SetActive(false);
        m_Current = nullptr;
    }
}

// On the snake: no bird before the chord is whole, and no spring for a child who was ahead of the drag.
bool PuzzleTutorialManager::IsSkipped(EPuzzleTutorialType type, EPuzzleTutorialType previous) const {
    if (!IsPuzzleKind(ELevelType::Chord)) return false;
    if (type == SoloTap) return !SnakebroController::Instance() || !SnakebroController::Instance()->AllSnapsContainNotes();
    // The spring is dropped only directly after the snap drag, and only if that flag is false.
    // After any other hint it is shown.
    return type == ChordSpring && previous == NoteDragSnap && !isPuzzleTutorialNoteDragValid;
}

void PuzzleTutorialManager::SetPuzzleSolved() {
    for (const Ref<PuzzleTutorialController>& hint : m_ActivePuzzleTutorials) {
        // Reaches the hints that are still to come as well: each finds itself done in its Begin
        // and finishes without a demonstration.
        if (hint) hint->SetPuzzleSolved();
    }
}

void PuzzleTutorialManager::DisableActiveTutorials() {
    // Stopped first, because an aborted hint counts as finished and the run would otherwise go on
    // to the next one.
    m_Run.Stop();
    m_Current = nullptr;
    // The member list is emptied before the first Abort, so anything that calls back into this
    // class finds no hints left in it.
    for (const Ref<PuzzleTutorialController>& hint : std::exchange(m_ActivePuzzleTutorials, {})) {
        if (hint) hint->Abort();
    }
    // Aborted separately, since BootUpPuzzleTutorials keeps this kind out of the list.
    if (OneByOneTutorialController::IsAlive()) OneByOneTutorialController::Instance()->Abort();
    HideForcedTutorial();
}

void PuzzleTutorialManager::EnableTutorialVisuals(bool enable) {
    for (const Ref<PuzzleTutorialController>& hint : m_ActivePuzzleTutorials) {
        // Only hides the hands. The hints keep running and can still finish.
        if (hint) hint->EnableHandSprite(enable);
    }
    if (const auto oneByOne = OneByOneTutorialController::Instance()) oneByOne->EnableHandSprite(enable);
}

void PuzzleTutorialManager::StopTutorial(EPuzzleTutorialType type) {
    // A request rather than a stop: SetFinished does nothing in the base, so only a kind that
    // overrides it reacts.
    if (m_Current && m_Current->tutorialType == type) m_Current->SetFinished();
}

EPuzzleTutorialType PuzzleTutorialManager::CurrentTutorialType() const { return m_Current ? m_Current->tutorialType : MaxValue; }

// ---- A forced tap

void PuzzleTutorialManager::ShowForcedDictationTap(PuzzleCreature& creature) {
    if (IsAnyOpen<PuzzlePauseMenuController>()) PuzzlePauseMenuController::Instance()->OnPause();
    // The first flag keeps OnLateFrame from turning the dimmer off, and the second makes it hold
    // back touches.
    m_IsForcing = dimmer->blocksTouches = true;
    PuzzleScreenInput::Instance()->Pause();
    buttonTutorialClick->SetActive(true);
    creature.ShowDictationTutorial();
}

void PuzzleTutorialManager::HideForcedTutorial() {
    // Does nothing unless a tap is being forced, so DisableActiveTutorials can call it every time
    // and input is continued only after a matching pause.
    if (!std::exchange(m_IsForcing, false)) return;
    dimmer->blocksTouches = false;
    buttonTutorialClick->SetActive(false);
    if (m_Creature) m_Creature->HideDictationTutorial();
    // Under an open pause menu the puzzle's input is not continued here.
    if (!IsAnyOpen<PuzzlePauseMenuController>()) PuzzleScreenInput::Instance()->Continue();
    PuzzleInfoBubbleManager::Instance()->HideBubbles();
}

// ---- Bubbles

bool PuzzleTutorialManager::ShowPuzzleStartBubble(const PuzzleCreature& creature) {
    return ShowBubble(firstPuzzleTutorialBubbleStart, creature.parentBubbleTop, creature.parentBubbleBottom);
}

bool PuzzleTutorialManager::ShowBubble(const std::vector<PuzzleInfoBubble>& bubbles, Object* top, Object* bottom) {
    // The first bubble that applies wins, so the order of the list matters where two of them
    // match.
    const auto bubble = std::ranges::find_if(bubbles, Applies);
    if (bubble == bubbles.end() || !top) return false;
    return PuzzleInfoBubbleManager::Instance()->ShowSpeechBubbleNPC(bubble->message, bubble->isLeftAligned, top, bottom);
}
