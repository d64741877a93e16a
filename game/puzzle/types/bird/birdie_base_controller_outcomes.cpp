// How an answer of the BirdieBaseController ends: wrong, incomplete, empty or right.

#include "game/analytics/analytics_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/sound/sound_manager.h"
#include "game/core/util/presence.h"
#include "game/economy/heart_container.h"
#include "game/economy/lost_hearts_pop_up.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/engine/level/puzzle_level_timer.h"
#include "game/puzzle/engine/music/puzzle_track_controller.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/screen/button_puzzle_exit.h"
#include "game/puzzle/screen/instantiate_on_victory.h"
#include "game/puzzle/screen/puzzle_confirmation_speech_bubble.h"
#include "game/puzzle/screen/puzzle_controls.h"
#include "game/puzzle/screen/puzzle_info_bubble_manager.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/creatures/puzzle_creature.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"
#include "game/types/instrument_type.h"

namespace {

constexpr int VictoryHops = 25;
constexpr float VictoryTweetDelay = 0.5f, FarewellTweetDelay = 0.75f, FirstCheerSeconds = 1.6f;
constexpr float RewardPreDelay = 0.5f, RewardTapWindow = 3.75f, HarmonyTapWindow = 2.5f, PlainTapWindow = 2;
constexpr Vector2 OutroZoomOffset{0, 2.5f};
// The zoom takes 1.4 s of the 1.5 s that OnPuzzleVictoryFlyAway waits after starting it, which
// leaves 0.1 s before the fade-out may begin.
constexpr float OutroZoomSeconds = 1.4f, FlyAwaySeconds = 1.5f;

// Returns at once when no menu is open. Otherwise it looks again after each step, so that what
// follows an awaited call can't happen behind an open menu.
Routine WaitForPauseMenu() {
    while (IsAnyOpen<PuzzlePauseMenuController>()) co_await Step();
}

// The screen controller must exist, while a missing tutorial manager just means that there are no
// hints to end.
void EndHints() {
    PuzzleScreenController::Instance()->EnablePuzzleBackgroundCanvas(false);  // the first song's written hint
    if (const auto hints = PuzzleTutorialManager::Instance()) hints->DisableActiveTutorials();
}

void HideBubbles() {
    if (const auto bubbles = PuzzleInfoBubbleManager::Instance()) bubbles->HideBubbles();
}

// The puzzle's own time ends with each solved puzzle. The level timer is rounded up only on the
// last screen, and only if there is one.
void StopPuzzleClocks() {
    PuzzleScreenController::Instance()->PuzzleTimeEnd();
    const auto timer = PuzzleLevelTimerManager::Instance();
    if (timer && PuzzleController::Instance()->IsLastPuzzleScreenStart()) timer->RoundUp();
}

void ShowBubbleAt(const PuzzleCreature& creature) {
    // The upright bass has its own bubble anchors, used only if the creature has both. With one of
    // them missing, the common pair serves for the bass too, so a bubble never mixes the two
    // pairs.
    const bool isBesideBass = InstrumentManager::GetInstrumentType(GameController::Instance()->currentPuzzleInstrument) ==
                                  EInstrumentType::Bass_Upright &&
                              creature.parentBubbleTop_UprightBass && creature.parentBubbleBottom_UprightBass;
    Object* top = isBesideBass ? creature.parentBubbleTop_UprightBass : creature.parentBubbleTop;
    Object* bottom = isBesideBass ? creature.parentBubbleBottom_UprightBass : creature.parentBubbleBottom;
    if (!top || !bottom) return;
    const auto hints = PuzzleTutorialManager::Instance();
    // The tutorial's bubble goes first. The ordinary speech bubble appears only when there is no
    // tutorial manager or it reports that it showed nothing.
    if (hints && hints->ShowPuzzleEndBubble(top, bottom)) return;
    if (const auto bubbles = PuzzleInfoBubbleManager::Instance()) bubbles->ShowPuzzleEndSpeechBubble(top, bottom);
}

}  // namespace

// ---- Back to the start

Routine BirdieBaseController::OnJumpingOnWrongAnswer(bool isFixedNote) {
    const auto shuffle = PuzzleNoteShuffleManager::Instance();
    // The hearts are read before this mistake takes one, so a count of 1 means that the coming
    // loss uses up the last. A fixed note costs no heart and so can't be the last one.
    const bool isLastHeart = m_IsEnabledLoseHearts && !isFixedNote && SaveManager::Instance()->PlayerHearts() == 1;
    if (shuffle && isLastHeart) shuffle->RestartShuffleLogic();
    co_await JumpBackToStart();
    OnFinishWrongAnswer(isFixedNote);
}

// A fixed note gets the same sad reaction and return as any wrong answer, but adds no mistake and
// takes no heart.
Routine BirdieBaseController::OnFinishWrongAnswer(bool isFixedNote) {
    m_BirdieController->OnWrongAnswer();
    m_BirdieController->TurnSoloRight();
    co_await Step();
    if (!isFixedNote) ++m_MyPuzzleMistakes;
    m_BirdieController->Frustrated();
    co_await DoIdleHops(1, false);
    // Awaited, so the next try opens only after the loss of the heart, and the pop-up if it was
    // the last, have been dealt with.
    if (!isFixedNote) co_await OnFinishWrongAnswerLoseHeart();
    if (IsPuzzleKind(ELevelType::Chord)) co_await Seconds(Tuner::Instance()->unstableChordSoloWaitDuration);
    ReadyForNextTry();
    // Gets the total for this puzzle, not just the latest mistake. After a fixed note the total is
    // unchanged.
    m_PuzzleController->ForceOneByOneModeByMistakes(m_MyPuzzleMistakes);
}

Routine BirdieBaseController::OnFinishWrongAnswerLoseHeart() {
    // Counted even where hearts can't be lost, hence before the return below.
    ++GameController::Instance()->currentMistakes;
    if (!m_IsEnabledLoseHearts) co_return;
    HeartContainer::Instance()->RemoveHeart();
    // With hearts left the routine ends here and the next try follows. At zero the heart's effect
    // plays out first, so that the pop-up doesn't cover it.
    if (SaveManager::Instance()->PlayerHearts() > 0) co_return;
    while (HeartContainer::Instance()->IsHeartLostEffect()) co_await Step();
    AnalyticsManager::Instance()->SendPuzzleFailEvent();
    LostHeartsPopUp::Instance()->ShowPopUp();
    co_await Step();  // time stands still until the player is back
}

// An incomplete answer is no mistake: the bird flies back and hops once, with no sad reaction, no
// heart lost and nothing counted.
Routine BirdieBaseController::OnJumpingOnPartialAnswer() {
    co_await JumpBackToStart();
    co_await DoIdleHops(1, false);
    ReadyForNextTry();
}

// With the first place empty there is no flight to undo, so the bird hops once on the spot instead
// of going through JumpBackToStart.
Routine BirdieBaseController::OnFirstNoteEmpty() {
    co_await WaitForAutoZoom();
    ShowJumpStartEffects();
    m_PuzzleController->StopPuzzleTracks();
    PuzzleScreenController::Instance()->SetPuzzleAnswerFirework(false);
    co_await DoIdleHops(1, false);
    Ready(true);
}

// Shared by wrong and incomplete answers. It ends with the bird at rest at the start, but the
// controls wait for ReadyForNextTry, which the callers run after their own reactions.
Routine BirdieBaseController::JumpBackToStart() {
    m_BirdieController->SetDefaultJumpTempo(true);
    // Blocks must stop touching the bird before it sets off, or those it met on the way out could
    // stand in its way back.
    m_BirdieController->ResetCollisions();
    PuzzleControls::EnablePuzzleInput(true);
    co_await JumpTowardsPosition(m_PuzzleController->StartPosition());
    RestAfterJumps();
    m_BirdieController->PlayLandindSound();
}

// Takes back what the flight over the answer changed: the synced animation, the creature's
// playing, the mass, the river gravity and the firework. Each landing at the start or the end goes
// through it, so a new in-flight setting should be reset here too.
void BirdieBaseController::RestAfterJumps() {
    PuzzleTrackController::Instance()->StopAnimationSync();
    if (PuzzleCreature* creature = Creature()) creature->StopPlayAnimation();
    SetDefaultMass();
    m_BirdieController->EnableRiverGravityScale(false);
    PuzzleScreenController::Instance()->SetPuzzleAnswerFirework(false);
}

// The common end of a wrong answer, an incomplete one and a failed routine before the solution.
// All three leave the bird waiting for a tap with the zoom, tempo and keyboard buttons back.
void BirdieBaseController::ReadyForNextTry() {
    PuzzleControls::EnableZoomButtons(true);
    Ready(true);
    m_Active = false;
    ActivateNoteCollisionSounds();
    PuzzleControls::EnableTempoButton(true);
    PuzzleControls::ShowKeyboardButton();
}

// Finds a way on from wherever the routine broke off: before the end of the intro the bird walks
// in again, before the solution it is put at the start without a flight, and after the solution
// the puzzle is left.
void BirdieBaseController::OnRoutineFailed(std::string_view routine) {
    if (!m_IsDoneIntroWalk) return WalkInAgain(routine);
    if (!m_PuzzleController->IsPuzzleSolved()) {
        // Other routines and the jump tracks are stopped before the bird is moved, or they could
        // carry it off again.
        StopRoutines();
        StopSoloJumpTracks();
        Owner().SetPositionXY(m_PuzzleController->StartPosition());
        return ReadyForNextTry();
    }
    // In the end scenario the player already has controls of their own, so nothing is closed here.
    if (!m_PuzzleController->IsPuzzleEndScenario()) PuzzleVictoryFadeOut();
}

// ---- The victory

void BirdieBaseController::LockSolvedPuzzle() {
    FinalNoteBlockJump(true);
    EndHints();
    PuzzleControls::EnablePuzzleInput(false);
}

// Flies to the end, saves, celebrates and then either opens the end scenario or waits a short time
// for a tap before fading out.
Routine BirdieBaseController::OnJumpingOnCorrectAnswer(std::optional<float> jumpSeconds) {
    const bool hasEndScenario = Tuner::Instance()->enablePuzzleEndScenario;
    m_BirdieController->EnableOutroTap(false);
    m_BirdieController->ResetCollisions();
    // Set before the flight, since OnRoutineFailed asks whether the puzzle is solved: a failure
    // from here on leads out of the puzzle and not back to another try.
    m_PuzzleController->SetPuzzleSolved();
    PuzzleControls::EnableZoomButtons(false);
    EndHints();
    if (!hasEndScenario) ButtonPuzzleExit::Instance()->EnableButton(false);

    co_await JumpTowardsPosition(m_PuzzleController->EndPosition(), jumpSeconds);
    RestAfterJumps();
    StopPuzzleClocks();
    // Saved at the landing, so the result doesn't depend on the confetti, bubbles and waits that
    // follow.
    PuzzleController::Instance()->SavePuzzleCompletedState();
    m_PuzzleController->EnableLayerScrolling(false);
    // Not awaited: the instruments fade while the celebration is already running.
    PuzzleInstrumentFadeOut(Tuner::Instance()->puzzleEndInstrumentFadeOut);
    // Has to come before WaitForOutroTap, which picks its waiting time by the reward that
    // Celebrate may set.
    Celebrate();
    if (hasEndScenario && SaveManager::Instance()->IsTutorialPuzzleEndMessage()) {  // the first message would cover the confetti
        co_await Seconds(FirstCheerSeconds);
        co_await WaitForPauseMenu();
    }
    // Must come before the first tutorial is marked as completed below, because the choice of
    // bubble asks whether it still is the first.
    ShowPuzzleEndBubble();
    // A puzzle that could show no hand leaves it to the next of its kind.
    if (m_PuzzleController->IsValidPuzzleForTutorials()) SaveManager::Instance()->SetFirstPuzzleTutorialCompleted();
    if (hasEndScenario) co_return OpenEndScenario();
    co_await WaitForOutroTap();
}

void BirdieBaseController::Celebrate() {
    PuzzleCreature* creature = Creature();
    if (creature) creature->OnPuzzleSolved();
    m_BirdieController->OnVictory();
    m_BirdieController->ShortTweet();
    // These hops and the creature's run on by themselves, so Celebrate returns at once and the
    // caller goes on to the bubble.
    DoIdleHops(VictoryHops, false);
    if (creature) {
        Start(*this, creature->DoIdleHops(VictoryHops));
        Start(*this, creature->TweetAfterDelay(VictoryTweetDelay));
    }
    // Interval and chord puzzles give no reward block, so m_VictoryObject is left as it was.
    if (IsPuzzleKind(ELevelType::Interval, ELevelType::Chord)) return;
    m_VictoryObject = PuzzleController::Instance()->EffectAcquireSpecialBlock();
    if (m_VictoryObject) m_VictoryObject->Activate();
}

// The confirmation is tried only for the first tutorial with an end scenario. If it can't be
// shown, the creature's bubble takes its place, and without a creature there is none.
void BirdieBaseController::ShowPuzzleEndBubble() {
    const auto hints = PuzzleTutorialManager::Instance();
    const auto confirmation = PuzzleEndConfirmationSpeechBubble::Instance();
    const bool isFirst = Tuner::Instance()->enablePuzzleEndScenario && SaveManager::Instance()->IsFirstPuzzleTutorial();
    if (isFirst && hints && confirmation && confirmation->Show(hints->puzzleEndConfirmationFirstTutorial, Owner())) return;
    if (const PuzzleCreature* creature = Creature()) ShowBubbleAt(*creature);
}

void BirdieBaseController::OpenEndScenario() {
    m_BirdieController->EnablePuzzleEndControls();
    m_PuzzleController->ActivatePuzzleEndScenario();
}

// Leaves by itself when no tap comes. A reward makes it 0.5 + 3.75 = 4.25 s, an interval or chord
// without one 0.5 + 2.5 = 3 s, and other puzzles 2 s with no delay first. A tap goes to
// PuzzleVictoryFlyAway, which stops this routine.
Routine BirdieBaseController::WaitForOutroTap() {
    const bool isHarmony = IsPuzzleKind(ELevelType::Interval, ELevelType::Chord);
    float window = isHarmony ? HarmonyTapWindow : PlainTapWindow;
    if (m_VictoryObject) window = RewardTapWindow;
    if (isHarmony || m_VictoryObject) co_await Seconds(RewardPreDelay);
    m_BirdieController->EnableOutroTap(true);
    co_await Seconds(window);
    m_BirdieController->EnableOutroTap(false);
    co_await WaitForPauseMenu();
    PuzzleVictoryFadeOut();
}

Routine BirdieBaseController::PuzzleInstrumentFadeOut(float duration) {
    if (!Tuner::Instance()->isPuzzleEndInstrumentFadeOut) co_return;
    InstrumentManager::Instance()->FadeOutAllInstruments(duration);
    co_await Seconds(duration);
    // The tracks stop only after the fade has had its full time, as an earlier stop would cut it
    // short.
    m_PuzzleController->StopPuzzleTracks();
}

// ---- Leaving

void BirdieBaseController::PuzzleVictoryFlyAway() {
    // The exchange sets the flag and returns its old value, so the first call passes and later
    // ones end here.
    if (std::exchange(m_IsFlyingAway, true)) return;
    AnalyticsManager::Instance()->SendPuzzleEndSoloJumpEvent();
    if (m_VictoryObject) m_VictoryObject->Deactivate();
    if (m_PuzzleController->IsPuzzleEndScenario()) {
        SoloTapPreparations(true);
        EnableGameContent(false, false);
        PuzzleControls::HideKeyboardButton(false);
        m_PuzzleController->FinishPuzzleEndScenario();
        PuzzleScreenController::Instance()->EnablePuzzleEndSwipeTutorial(false);
        if (PuzzleCreature* creature = Creature()) creature->StopDictation();
    }
    PuzzleControls::ClearZoom();
    // Ends the wait for a tap and the hops. The farewell routine must start after this, or it
    // would be stopped as well.
    StopRoutines();
    OnPuzzleVictoryFlyAway();
}

Routine BirdieBaseController::OnPuzzleVictoryFlyAway() {
    HideBubbles();
    m_BirdieController->Tweet();
    // Not awaited; the bird's jump runs beside the tweet, the zoom and the fixed wait below.
    m_BirdieController->OnPuzzleOutroJumpAway();
    co_await Step();
    if (PuzzleCreature* creature = Creature()) {
        Start(*this, creature->TweetJumpAfterDelay(FarewellTweetDelay));
        m_PuzzleController->ShowPuzzleOutroZoom(creature->GetPosition().XY() + OutroZoomOffset, OutroZoomSeconds);
    }
    co_await Seconds(FlyAwaySeconds);
    co_await WaitForPauseMenu();
    PuzzleVictoryFadeOut();
}

void BirdieBaseController::PuzzleVictoryFadeOut() {
    // The tap window, the farewell, the skip and a failed routine can all lead here, but the
    // puzzle may be cleared only once.
    if (std::exchange(m_HasLeft, true)) return;
    if (IsRiverPuzzleKind() && GameController::Instance()->mapSongMode == ESongMode::Extreme) {
        SaveManager::Instance()->SetTutorialPuzzleExtremeRhythmStartMessage(false);
    }
    // Asked before the clearing, so that the answer still concerns the puzzle being left.
    const bool keepsSound = SongDataManager::IsCurrentlyPracticeMode() || SongDataManager::IsCurrentlyTutorialSongPack();
    HideBubbles();
    m_PuzzleController->Clear();
    PuzzleController::Instance()->OnPuzzleCleared();
    if (!keepsSound) SoundManager::Instance()->SoundFadeOut();
}

// ---- The developers' skips

void BirdieBaseController::CheatSkipPuzzle() {
    if (std::exchange(m_IsCheatSkipPuzzle, true)) return;
    // Whatever jump or wait is under way ends first, so it can't compete with the skip's own
    // ending.
    StopRoutines();
    OnCheatCorrectAnswer();
}

void BirdieBaseController::CheatSkipLevel() {
    // Without this check a repeated skip would still change the current puzzle number, although
    // CheatSkipPuzzle would then do nothing.
    if (m_IsCheatSkipPuzzle) return;
    PuzzleController::Instance()->SetCurrentPuzzle(PuzzleController::Instance()->LastPuzzleNumber());
    CheatSkipPuzzle();
}

// A short form of the victory, with no flight to the end, no reward block, no bubble and no time
// for a tap.
Routine BirdieBaseController::OnCheatCorrectAnswer() {
    EndHints();
    m_PuzzleController->StopPuzzleTracks();
    PuzzleScreenController::Instance()->SetPuzzleAnswerFirework(false);
    PuzzleInstrumentFadeOut(Tuner::Instance()->puzzleEndInstrumentFadeOut);
    if (PuzzleCreature* creature = Creature()) creature->OnPuzzleSolved();
    co_await WaitForPauseMenu();
    m_BirdieController->OnVictory();
    PuzzleVictoryFadeOut();
}
