// How the BirdieBaseController opens a puzzle.

#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/loading_time_utils.h"
#include "game/core/scenes/scene_fader.h"
#include "game/core/util/presence.h"
#include "game/economy/instruments/gift_instrument_pop_up.h"
#include "game/keyboards/keyboards.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/screen/puzzle_confirmation_speech_bubble.h"
#include "game/puzzle/screen/puzzle_controls.h"
#include "game/puzzle/screen/puzzle_pause_menu_controller.h"
#include "game/puzzle/screen/puzzle_screen_controller.h"
#include "game/puzzle/types/bird/birdie_base_controller.h"
#include "game/puzzle/types/bird/birdie_controller.h"
#include "game/puzzle/types/creatures/puzzle_creature.h"
#include "game/tutorials/puzzle/puzzle_tutorial_manager.h"
#include "game/ui/behaviours/params.h"
#include "game/ui/widgets/player_accessories.h"

namespace {

constexpr int StepsBeforeSetUp = 15, AppearHops = 3;
// The walk is three slots long, and its first quarter makes no landing sound.
constexpr float WalkSlots = 3, ShareOfSilentWalk = 0.25f;
constexpr float SecondsBeforeFadeIn = 0.25f, SecondsOfListening = 1.25f, SecondsAfterWalk = 0.15f;

bool IsClassicWorld() { return GameController::Instance()->currentWorldType == EWorldType::Classic; }
bool IsGiftWaiting() { return GiftInstrumentPopUp::Instance() && GiftInstrumentPopUp::Instance()->IsWaitingToShow(); }

void LightHat(PlayerAccessories* hats) {
    if (!hats) return;
    hats->InitEffects();
    hats->UpdateHatGlowParticleSize();
    hats->PlayActiveHatEffect();
}

// The message needs a river puzzle in extreme mode, a save that still asks for it, and no free
// solo jump.
bool IsExtremeRhythmMessageDue() {
    return IsRiverPuzzleKind() && GameController::Instance()->mapSongMode == ESongMode::Extreme &&
           SaveManager::Instance()->IsTutorialPuzzleExtremeRhythmStartMessage() &&
           !Tuner::Instance()->IsRiverPuzzleSoloFreeJump();
}

}  // namespace

Routine BirdieBaseController::JumpIntoScene() {
    // The bird is put in its place before the fade in is asked for, so the move is not part of
    // what the player watches.
    PlaceForWalk();
    co_await Steps(StepsBeforeSetUp);
    m_PuzzleController->SetDictationPosition();
    LightHat(m_BirdieController->GetPlayerAccessories());
    m_PuzzleController->FetchNoteObjectScripts();
    m_PuzzleController->FetchMinPuzzleNoteLength();
    // Neither waiting nor jumping: the camera input stays off during the walk.
    Ready(false);
    co_await Seconds(SecondsBeforeFadeIn);

    SceneFader::Instance()->SetFadeState(ESceneFadeState::FadeIn);
    PuzzleScreenController::Instance()->EnableHudInput(true);
    if (Tuner::Instance()->outputScenePreloadDuration) LoadingTimeUtils::OutputLoadingTime("PUZZLE PRELOAD");
    co_await Step();
    // Comes before the walk, so the pause button already works while the bird is on its way.
    PuzzlePauseMenuController::Instance()->EnableButton();
    co_await WalkIn();
    if (IsPuzzleKind(ELevelType::Interval) && IsClassicWorld()) co_await Seconds(SecondsOfListening);

    if (IsGiftWaiting()) {
        // The loop below holds the whole intro until the pop-up has gone, so the notes are not
        // shot behind it.
        GiftInstrumentPopUp::Instance()->ShowPopUp();
        while (IsAnyShowing<GiftInstrumentPopUp>()) co_await Step();
    }
    // Catches the cases in which WalkIn didn't shoot: a waiting gift, an interval puzzle, no way
    // to walk, or a fade that outlasted the walk. If the notes are already out, this does nothing.
    ShootNotesOnce();
    m_PuzzleController->EnableFixedNoteCollider(true);
    co_await Seconds(SecondsAfterWalk);
    m_PuzzleController->SetIsIntroDictation(false);
    // Set last, so that IsDoneIntroWalk turns true after the colliders of the fixed notes are on
    // and the intro dictation is over.
    m_IsDoneIntroWalk = true;
}

// Nothing answers in a puzzle that hasn't begun.
void BirdieBaseController::WalkInAgain(std::string_view failed) {
    // Failures of other routines are not handled here.
    if (failed != "JumpIntoScene") return;
    // The exchange returns the old flag: false at the first failure, which starts the walk again,
    // and true at the second, which goes to the hub instead of trying for ever.
    if (std::exchange(m_HasWalkedInAgain, true)) return GUIController::Instance()->Hub(true);
    JumpIntoScene();
}

void BirdieBaseController::PlaceForWalk() {
    ResetGameContent();
    GameController::Instance()->isPuzzleNoteTapEnabled = false;
    m_BirdieController->EnableGameControls(false);
    m_BirdieController->ResetCollisions();
    m_PuzzleController->SetCameraDefaultZoomLimits();
    m_PuzzleController->SetPuzzleLayers();

    // The borders are for the blocks: the bird comes from beyond the left one.
    for (Collider* collider : m_PuzzleController->Owner().GetAllInChildren<Collider>(EFind::AlsoInactive)) {
        // Borders are recognised by the end of their object's name; one that is named otherwise
        // would still block the bird.
        if (collider->Owner().Name().ends_with("Border Collider")) m_BirdieController->EnableCollision(collider, false);
    }
    // In the classic world, except over a river, the bird starts on its final spot and the walk
    // has no length. Elsewhere it starts three slots to the left, which is 6 units for a slot size
    // of 2.
    const bool isThereAlready = IsClassicWorld() && !IsRiverPuzzleKind();
    const float way = isThereAlready ? 0 : WalkSlots * GridManager::Instance()->slotSize;
    Owner().SetPositionXY(m_PuzzleController->StartPosition() - Vector2{way, 0});
}

Routine BirdieBaseController::WalkIn() {
    const float from = Owner().Position().x, to = m_PuzzleController->StartPosition().x;
    // In these two cases the notes wait until JumpIntoScene shoots them after the walk.
    const bool mayShoot = !IsGiftWaiting() && !IsPuzzleKind(ELevelType::Interval);
    const Vector2 pace = m_BirdieController->walkVelocity;
    m_BirdieController->ShowWalkAnimation(true);
    co_await Step();
    // By the steps that the way takes, so that nothing in its way can hold up the puzzle.
    for (float x = from; x < to; x += pace.x * Time::Delta()) {
        const float rise = m_Body->velocity.y;
        // The forward speed is set anew at each step. A vertical speed of 0 starts the next hop;
        // otherwise the current one goes on.
        m_Body->velocity = {pace.x, rise == 0 ? pace.y : rise};  // little hops
        // For a walk from 0 to 6 the sound comes on once x reaches 1.5.
        if (InverseLerp(from, to, x) >= ShareOfSilentWalk) m_BirdieController->EnableLandingSound(true);
        if (mayShoot && SceneFader::Instance()->IsFinishedFading()) ShootNotesOnce();
        co_await Step();
    }
    // The body may have fallen behind the reckoned way, so its x is set outright; its height is
    // kept.
    Owner().SetPositionXY({to, Owner().Position().y});
    m_Body->velocity = {};
    m_BirdieController->FreezeHorizontalMovement(true);
    // Needed again here, because a walk without length never enters the loop.
    m_BirdieController->EnableLandingSound(true);
    m_BirdieController->ShowWalkAnimation(false);
}

void BirdieBaseController::ShootNotesOnce() {
    // The shooting runs on its own and the walk doesn't wait for it. The flag is never cleared
    // here, so a second walk-in doesn't shoot again.
    if (!std::exchange(m_HasShotNotes, true)) Start(*this, m_PuzzleController->ShootNotes());
}

Routine BirdieBaseController::ShowBirdAppearHops() {
    m_BirdieController->Tweet();
    co_await DoIdleHops(AppearHops, false);
}

void BirdieBaseController::OnPuzzleStarted() {
    const auto shuffle = PuzzleNoteShuffleManager::Instance();
    // The radius is set ahead of Activate, which comes further down once the bird is ready.
    if (shuffle) shuffle->SetShuffleAreaRadius();
    m_PuzzleController->SetIsUpdateForegroundClouds(false);
    m_PuzzleController->OnBirdieReady();
    m_BirdieController->SetIntroFinished(true);
    Ready(true);
    if (PuzzleCreature* creature = Creature()) {
        // Not awaited, so the delay in it holds up neither the creature's start nor the controls.
        ShowDictationNpcIntro();
        creature->OnPuzzleStarted();
    }
    if (shuffle) shuffle->Activate();
    PuzzleControls::EnableZoomButtons(true);
    PuzzleControls::EnableTempoButton(true);
    OnPuzzleStartedWithIntroSpinDone();
}

Routine BirdieBaseController::ShowDictationNpcIntro() {
    co_await Seconds(TunerPuzzles::Instance()->dictationNpcIntroDelay);
    // The player may have tapped the bird during the delay; the creature then leaves out its
    // reaction, so as not to disturb the jump.
    if (!m_IsJumpingOnBlocks) co_await NotNone(Creature())->IdleReaction();
}

Routine BirdieBaseController::OnPuzzleStartedWithIntroSpinDone() {
    while (PuzzleNoteShuffleManager::Instance() && PuzzleNoteShuffleManager::Instance()->IsPuzzleIntro()) co_await Step();
    // Reached once the shuffle's intro is over, or at once in a puzzle without a shuffle manager.
    if (VirtualInstrumentManager* keyboard = ActiveKeyboard()) keyboard->SetPuzzleStarted();
    const auto hints = PuzzleTutorialManager::Instance();
    const auto bubble = PuzzleStartConfirmationSpeechBubble::Instance();
    if (hints && bubble && IsExtremeRhythmMessageDue()) bubble->Show(hints->puzzleStartConfirmationExtremeRhythm);
}
