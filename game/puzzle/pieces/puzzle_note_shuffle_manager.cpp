/*
 * Runs the shuffle of the loose blocks as a chain of timed states. When a state's timer ends,
 * OnFrame moves on to the next value of EState, so the order of the enum is the order of the
 * shuffle, and SwitchState does the work of entering each. BackToNormal closes the chain: the
 * opening shuffle stops there, while play in Extreme goes back to the wait in Intro. Membership of
 * the ring isn't stored but read from a block's parent, which JoinRing and LeaveRing change.
 */
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"

#include "engine/physics/rigid_body.h"
#include "game/core/context/layer_utils.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/floating_bird_behaviour.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_shuffle_spinner.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/pieces/unstable_chord_controller.h"
#include "game/ui/behaviours/linear_transform.h"

COMPONENT(PuzzleNoteShuffleManager, Component, shuffleSpinner, curveNoteShakeAreaShrink, curveSpeedGettingReady,
          curveSpeedSwitchPlace, durationIntroMin, durationIntroMax, durationGettingReadyMin, durationGettingReadyMax,
          durationGatherTogether, durationSpinAround, durationSwitchPlaceIntro, durationSwitchPlaceGameplay,
          noteSpeedGettingReady, noteSpeedSwitchPlace, noteMoveAreaShrinkMax, noteShuffleScatterForceIntro,
          noteShuffleScatterForceGameplay, noteCountMin)

namespace {
constexpr float IntroShakeTime = 0.1f;

FloatingBirdBehaviour& Floater(const NoteObject& block) { return *block.Get<FloatingBirdBehaviour>(); }
}  // namespace

void PuzzleNoteShuffleManager::OnStart() {
    if (!shuffleSpinner) shuffleSpinner = Object::FindFirst<PuzzleShuffleSpinner>();
}

void PuzzleNoteShuffleManager::OnFrame() {
    using enum EState;
    if (m_State == Invalid || m_State == FreeNotesAndFinish) return SetOn(false);
    // Lasts a single frame. The exchange clears the opening flag before the switch, so that
    // shuffle runs once, and later rounds use the gameplay durations.
    if (m_State == BackToNormal) return SwitchState(std::exchange(m_IsPuzzleIntro, false) ? Invalid : Intro);
    // The timer isn't advanced while paused, so waiting or shaking resumes with the time it had
    // left. The opening shuffle ignores a pause.
    if (m_IsPaused && !m_IsPuzzleIntro && (m_State == Intro || m_State == GettingReady)) return;

    const bool hasEnded = m_Timer.Advance(Time::Delta());
    if (m_State == GettingReady && !m_IsPuzzleIntro) Shake();
    if (m_State == SwitchPlace) SpeedUpThrownBlocks(m_Timer.Share());
    if (!hasEnded) return;
    // If the wait or the shaking ends with no loose block left, the ring is skipped. BackToNormal
    // undoes the shaking, and in play a new wait follows.
    const bool isInVain = m_State < GatherTogether && !IsAvailableFloatingNotes();
    SwitchState(isInVain ? BackToNormal : static_cast<EState>(static_cast<int>(m_State) + 1));
}

void PuzzleNoteShuffleManager::SetNoteObjects(std::span<const Ref<Object>> noteObjects) {
    using enum ELevelType;
    m_NoteObject.clear();
    for (Object* object : noteObjects) {
        NoteObject* block = object ? object->Get<NoteObject>().Get() : nullptr;
        if (block && !block->IsFixed() && IsPuzzleKind(Stairs, Melody, Interval, Chord)) m_NoteObject.push_back(block);
    }
    // Too few blocks leave the list empty, which makes Activate refuse to start: with a minimum of
    // 2, a lone block is never shuffled.
    if (std::ssize(m_NoteObject) < noteCountMin) m_NoteObject.clear();
    // Read while the blocks are still in their usual place. LeaveRing gives every block this one
    // parent, so they are expected to share it.
    m_DefaultNoteParent = m_NoteObject.empty() ? nullptr : m_NoteObject.front()->Owner().Parent();
    m_IsPuzzleIntro = false;
    m_IsPaused = true;
    shuffleSpinner->Clear();
    Deactivate();
}

void PuzzleNoteShuffleManager::PuzzleIntroShuffle() {
    m_IsPuzzleIntro = true;
    m_IsPaused = false;
    SetShuffleAreaRadius();
    // Skips the wait of Intro and goes straight to the brief shaking.
    SwitchState(EState::GettingReady);
}

void PuzzleNoteShuffleManager::Activate() {
    // Cuts off an opening shuffle that is still running. The flag must still be set here, because
    // LeaveRing uses it to choose where the blocks head next.
    if (m_IsPuzzleIntro) SetFreeNotesAndFinish();
    m_IsPuzzleIntro = false;
    if (GameController::Instance()->mapSongMode != ESongMode::Extreme || m_NoteObject.empty()) return Deactivate();
    m_IsPaused = false;
    SwitchState(EState::Intro);
}

void PuzzleNoteShuffleManager::Continue() { m_IsPaused = !SnapController::IsBirdieReady(); }

void PuzzleNoteShuffleManager::RestartShuffleLogic() {
    if (m_State < EState::GettingReady || m_State > EState::SwitchPlace) return;
    // Called directly and not through SwitchState, as the state that follows is a new wait and not
    // the end.
    SetFreeNotesAndFinish();
    SwitchState(EState::Intro);
}

void PuzzleNoteShuffleManager::SetShuffleAreaRadius() { shuffleSpinner->SetShuffleAreaRadius(); }

void PuzzleNoteShuffleManager::SwitchState(EState nextState) {
    switch (nextState) {
        case EState::Invalid: break;
        case EState::Intro: m_Timer.Start(Random::Float(durationIntroMin, durationIntroMax)); break;
        case EState::GettingReady: SetGettingReady(); break;
        case EState::GatherTogether: SetGatherTogether(); break;
        case EState::SpinAround: m_Timer.Start(SpinSeconds()); break;
        case EState::SwitchPlace: SetSwitchPlace(); break;
        case EState::BackToNormal: SetBackToNormal(); break;
        case EState::FreeNotesAndFinish: SetFreeNotesAndFinish(); break;
    }
    m_State = nextState;
    // Needed because OnFrame switches the component off in the idle states, after which no timer
    // would advance.
    SetOn(true);
}

bool PuzzleNoteShuffleManager::IsAvailableFloatingNotes() const {
    return std::ranges::any_of(Blocks(), [](NoteObject* block) { return IsValidNoteBlockToShuffle(*block->GetGrabbable()); });
}

bool PuzzleNoteShuffleManager::IsValidNoteBlockToShuffle(const Grabbable& noteGrabbable) {
    return noteGrabbable.Owner().IsActiveInTree() && !noteGrabbable.snappedTo;
}

void PuzzleNoteShuffleManager::SetGettingReady() {
    m_Timer.Start(m_IsPuzzleIntro ? IntroShakeTime : Random::Float(durationGettingReadyMin, durationGettingReadyMax));
    for (NoteObject* block : Blocks()) {
        if (block->GetGrabbable()->IsFree() && !block->SnappedTo()) Floater(*block).SetShuffleInterpolation();
    }
}

void PuzzleNoteShuffleManager::Shake() {
    // The speed multiplier starts from 1 where the curve is 0. With the default 1000, a curve
    // value of 0.5 gives 501; the area at 0.5 shrinks from 1 to 0.5125 with the default 0.025.
    const float speed = curveSpeedGettingReady.Evaluate(m_Timer.Share()) * noteSpeedGettingReady + 1;
    const float area = Lerp(1.f, noteMoveAreaShrinkMax, curveNoteShakeAreaShrink.Evaluate(m_Timer.Share()));
    for (NoteObject* block : Blocks()) {
        Floater(*block).SetMoveSpeedMultiplier(speed);
        Floater(*block).SetMoveAreaShrinker(area);
    }
}

void PuzzleNoteShuffleManager::SetGatherTogether() {
    if (const auto builder = PuzzleBaseController::Instance()) builder->EnablePlayerCameraInput(true);
    std::vector<NoteObject*> ring = Blocks();
    std::erase_if(ring, [](NoteObject* block) { return !IsValidNoteBlockToShuffle(*block->GetGrabbable()); });
    shuffleSpinner->SetObjectCount(static_cast<int>(ring.size()));
    int order = 0;
    for (NoteObject* block : ring) {
        JoinRing(*block);
        block->SetSortingOrderInFront(++order);
    }
    // One rotation covers this state and the next: by default 0.4 + 1 = 1.4 seconds, or 0.9 in the
    // opening shuffle, where the spin is halved. The timer below measures the gathering alone.
    shuffleSpinner->ActivateRotation(durationGatherTogether + SpinSeconds());
    m_Timer.Start(durationGatherTogether);
}

// Whatever else moves it ends: a finger, a fall, a wobble.
void PuzzleNoteShuffleManager::JoinRing(NoteObject& block) {
    if (const auto unstable = block.Get<UnstableChordController>()) unstable->OnFinishCountdown();
    block.GetGrabbable()->SetFree();
    block.GetGrabbable()->ResetForces();
    FloatingBirdBehaviour& floater = Floater(block);
    // Its own floating has to stop, or it would pull against the move into the ring.
    floater.Deactivate();
    floater.Enable(false);
    floater.SetShuffleInterpolation();
    shuffleSpinner->AddChildObject(block.Owner());
    // The target is local to the ring, so the block must already be the spinner's child.
    block.Get<LinearLocalTransform>()->Activate(shuffleSpinner->GetGatherAroundPosition(), durationGatherTogether);
    block.Owner().SetLayer(LayerUtils::Ids().shufflingNote);
}

void PuzzleNoteShuffleManager::SetSwitchPlace() {
    // Takes back the speed and the narrowed area that Shake left behind.
    CalmDown();
    const float force = m_IsPuzzleIntro ? noteShuffleScatterForceIntro : noteShuffleScatterForceGameplay;
    // The list is a copy made beforehand, so blocks can change their parent inside the loop.
    for (NoteObject* block : BlocksInRing()) {
        // Stays off during the throw; SetBackToNormal turns it on again.
        block->EnableCollisionBox(false);
        LeaveRing(*block);
        // Once out of the ring, a block can't be told by its parent any more; this mark is how
        // SpeedUpThrownBlocks finds it.
        Floater(*block).SetIsPuzzleShuffleChild(true);
        block->GetGrabbable()->EnableNoteBlockCollisions(false);  // until it has arrived: all their ways cross in the middle
        block->Get<RigidBody>()->AddForce(shuffleSpinner->GetShuffleScatterForceDirection() * force);
    }
    SpeedUpThrownBlocks(0);
    m_Timer.Start(m_IsPuzzleIntro ? durationSwitchPlaceIntro : durationSwitchPlaceGameplay);
}

void PuzzleNoteShuffleManager::SpeedUpThrownBlocks(float share) {
    // With the default 3.5, a curve value of 0 leaves the normal speed of 1 and a value of 1 gives
    // 4.5.
    const float speed = curveSpeedSwitchPlace.Evaluate(share) * noteSpeedSwitchPlace + 1;
    for (NoteObject* block : Blocks()) {
        if (Floater(*block).IsPuzzleShuffleChild()) Floater(*block).SetMoveSpeedMultiplier(speed);
    }
}

// Also runs when no ring was formed, so it resets every block and not just those thrown. It
// doesn't take blocks out of the ring: that must be done before the spinner is cleared.
void PuzzleNoteShuffleManager::SetBackToNormal() {
    for (NoteObject* block : Blocks()) {
        block->SetSortingOrderDefault();
        block->EnableCollisionBox(true);
        Floater(*block).SetDefaultInterpolation();
    }
    CalmDown();
    shuffleSpinner->Clear();
}

// Ends a shuffle at any stage: blocks still in the ring leave it without being thrown, then all
// are restored.
void PuzzleNoteShuffleManager::SetFreeNotesAndFinish() {
    for (NoteObject* block : BlocksInRing()) {
        LeaveRing(*block);
        Floater(*block).SetIsPuzzleShuffleChild(false);
    }
    SetBackToNormal();
}

void PuzzleNoteShuffleManager::LeaveRing(NoteObject& block) {
    block.Get<LinearLocalTransform>()->Deactivate();
    block.Owner().SetParent(m_DefaultNoteParent);
    // Restores the block's width from its length: a multiplier of 0.5 gives the scale 0.5, 1, 1.
    block.Owner().SetLocalScale({block.NoteLengthMultiplier(), 1, 1});
    block.Owner().SetLayer(LayerUtils::Ids().note);
    Floater(block).Enable(true);
    if (m_IsPuzzleIntro) return Floater(block).SetStartingTarget();
    Floater(block).SetFloatingTarget();
}

void PuzzleNoteShuffleManager::CalmDown() {
    for (NoteObject* block : Blocks()) {
        Floater(*block).SetMoveSpeedMultiplier(1);
        Floater(*block).SetMoveAreaShrinker(1);
    }
}

// Blocks may be destroyed while they are listed here, so empty references are dropped on each
// call.
std::vector<NoteObject*> PuzzleNoteShuffleManager::Blocks() const {
    std::vector<NoteObject*> blocks(m_NoteObject.begin(), m_NoteObject.end());
    std::erase(blocks, nullptr);
    return blocks;
}

std::vector<NoteObject*> PuzzleNoteShuffleManager::BlocksInRing() const {
    std::vector<NoteObject*> blocks = Blocks();
    std::erase_if(blocks, [this](NoteObject* block) { return block->Owner().Parent() != &shuffleSpinner->Owner(); });
    return blocks;
}
