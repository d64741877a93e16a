/*
 * Runs the dictation of a creature that can be tapped and keeps its looks in step. A tap either
 * starts the Dictation routine, which takes steps until the creature is ready again, or stops it;
 * a creature with nothing to play just hops. IsReady links these paths: it decides what a tap does
 * and when the routine ends. The looks switch the animation, the ready effect and an optional
 * progress bar.
 */
#include "game/puzzle/types/melody/dictation_creature_controller.h"

#include "engine/drawing/particles/particle_system.h"
#include "game/analytics/puzzle_analytics.h"
#include "game/concert/band/npc_accessories.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/puzzle_kind.h"

COMPONENT(DictationCreatureController, MelodyDictationButton, progressBar, playProgressBarOffsetExtra, OnColliderTouchDown)

void DictationCreatureController::OnStart() {
    MelodyDictationButton::OnStart();
    ShowIdle();
    ClearDictationEffects();
    if (progressBar && !IsPuzzleKind(ELevelType::Chord)) CreateProgressBar();
}

// ---- Taps

// A long dictation is stopped by a second tap; a single note or a chord begins anew.
void DictationCreatureController::OnColliderTouchDown(Object*) {
    if (!m_IsClickable || !m_PuzzleStarted) return;
    PuzzleBaseController& puzzle = *PuzzleBaseController::Instance();
    // The tap is passed on to the end scenario and then still handled as usual below.
    if (puzzle.IsPuzzleEndScenario()) puzzle.OnPuzzleEndScenarioScreenTap();
    if (!m_RepeatsDictation) {
        if (IsReady()) TapJump();
        return;
    }
    // Compose is left out, so there a second tap stops the dictation even in the one-by-one mode.
    const bool isSingleStep = puzzle.IsOneByOneModeActivated() && !IsPuzzleKind(ELevelType::Compose);
    if (IsReady() || isSingleStep || IsPuzzleKind(ELevelType::Interval, ELevelType::Chord)) {
        ActivateDictation();
    } else {
        StopDictation();
    }
}

void DictationCreatureController::ActivateDictation() {
    PuzzleAnalytics::Instance()->AddDictationTap();
    PuzzleBaseController::Instance()->StopNoteBlockMelodies();
    OnClicked();
    Dictation();
}

Routine DictationCreatureController::Dictation() {
    ShowAction();
    // Tested after the step, so at least one is played even if the creature is still ready on
    // entry.
    do {
        co_await Step();
    } while (!IsReady());
    ShowIdle();
}

Routine DictationCreatureController::TapJump() {
    // Not being ready keeps further taps from starting a second hop until this one is over.
    SetReady(false);
    PlayTweetSound();
    co_await DoIdleHops(1);
    SetReady(true);
}

bool DictationCreatureController::StopDictation() {
    // The idle look returns only if something was really stopped.
    if (!MelodyDictationButton::StopDictation()) return false;
    ShowIdle();
    return true;
}

void DictationCreatureController::OnBirdieReady(bool ready) {
    if (ready || !m_PuzzleStarted) return ShowIdle();
    // ShowAction has to come last: StopDictation may end in ShowIdle, which would light the ready
    // effect again.
    StopRoutines();
    StopDictation();
    SetReady(true);  // also where that cut a hop short
    ShowAction();
}

// ---- Looks

void DictationCreatureController::ShowIdle() {
    EnablePlayingAnimation(false);
    EnableDictationReadyEffect(true);
}

void DictationCreatureController::ShowAction() {
    EnablePlayingAnimation(true);
    EnableDictationReadyEffect(false);
}

// Differs from ShowIdle in putting the ready effect out, since no further tap is invited.
void DictationCreatureController::ShowPuzzleSolved() {
    EnablePlayingAnimation(false);
    EnableDictationReadyEffect(false);
}

void DictationCreatureController::EnableDictationReadyEffect(bool enable) {
    // Turning on also needs a started puzzle. A creature without a dictation leaves the effect
    // alone in both directions.
    if (m_RepeatsDictation && (m_PuzzleStarted || !enable)) PlayDictationReadyEffect(enable);
}

// ---- The bar over its head

void DictationCreatureController::CreateProgressBar() {
    Object& bar = Instantiate(*progressBar, {.parent = &Owner()});
    // The creature's own offset and the common height from the tuner add up: (0, 2) and 0.5 give
    // (0, 2.5).
    const Vector2 offset = playProgressBarOffsetExtra + Vector2{0, TunerPuzzles::Instance()->dictationBarPosOffsetY};
    npcAccessories->SetPositionByHair(bar, offset);
    m_PlayProgressBar = bar.Get<ProgressBarSprite>();
}

// Without a bar, as in a chord puzzle, this and StopProgressBar do nothing and IsActiveProgressBar
// is false.
void DictationCreatureController::ShowProgressBar(float duration) {
    if (m_PlayProgressBar) m_PlayProgressBar->ShowFillUp(duration);
}

void DictationCreatureController::StopProgressBar() {
    if (m_PlayProgressBar) m_PlayProgressBar->Stop();
}

bool DictationCreatureController::IsActiveProgressBar() const { return m_PlayProgressBar && m_PlayProgressBar->IsActive(); }
