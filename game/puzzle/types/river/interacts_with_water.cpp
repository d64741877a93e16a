#include "game/puzzle/types/river/interacts_with_water.h"

#include "engine/drawing/sorting_group.h"
#include "engine/physics/physics.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/context/tuner.h"
#include "game/core/sound/sound_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/records/tuner_puzzles.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_colliders.h"
#include "game/puzzle/types/river/sprite_water.h"
#include "game/puzzle/types/river/water_physics.h"

COMPONENT(InteractsWithWater, Component, buoyancy, submergedAirForce, submergedDrag, airDrag, partingForce, tapJumpCurve,
          tapJumpHeightBlocks, tapJumpDuration)

namespace {
constexpr float RightingShare = 0.1f;   // each step
constexpr float FollowingShare = 0.9f;  // each frame
constexpr float GlidingShare = 0.7f;    // of its speed, each step
constexpr float StackedHeight = 0.6f;   // between two middles
constexpr float SqueezedDepth = 0.04f;
constexpr float UnderOthers = 0.6f, LongestDive = 1;  // units below the surface, seconds
constexpr float HighestLeap = 0.8f, LeapForce = 40;
constexpr float BankEdge = 0.04f;      // a block that comes so near may still rest on it
constexpr float SlippingSpeed = 0.4f;  // units in a second; a faster one would fall past the place beside the bank
}  // namespace

void InteractsWithWater::OnStep() {
    if (m_Now.isSinking) return;
    if (!Get<NoteObject>()->isIntroCollisionSound) StandUpright();
    if (LeapOut()) return;
    StayWhereLetGo();
    if (!m_Now.isSubmerged) return SlipOffTheBank();
    MakeRoom();
    if (!m_Now.isFixedNoteBlock || (m_Now.pin && !m_Now.isFixedFollowWaterSprite && !m_Now.isFixedTouchJump)) Swim();
}

// A finger may have pushed it below others, where it would stay, unseen, and still count as a part of the answer.
bool InteractsWithWater::LeapOut() {
    Grabbable& grabbable = *Get<Grabbable>();
    const float depth = m_Now.surfaceY - Owner().Position().y;
    const bool isLoose = grabbable.IsFree() && !grabbable.IsDisabled() && SnapController::IsBirdieReady();
    const bool isUnder = isLoose && m_Now.isSubmerged && depth > UnderOthers;
    m_Now.underwaterTime = isUnder ? m_Now.underwaterTime + Time::Delta() : 0;
    const bool isLeaping = isLoose && (m_Now.isLeapingOut ? depth > -HighestLeap : m_Now.underwaterTime > LongestDive);
    if (std::exchange(m_Now.isLeapingOut, isLeaping) != isLeaping) grabbable.EnableNoteBlockCollisions(!isLeaping);
    if (isLeaping) Get<RigidBody>()->AddForce({0, LeapForce});
    return isLeaping;
}

// It can't tip over, and with its middle beyond the edge it would hang there in the air.
void InteractsWithWater::SlipOffTheBank() {
    const auto ground = PuzzleColliders::Instance();
    if (!ground || !Get<Grabbable>()->IsFree()) return;
    const Rect own = Get<Collider>()->Bounds();
    const float left = ground->puzzleStartGround->Position().x, right = ground->puzzleEndGround->Position().x;
    const float middle = own.Center().x;
    RigidBody& body = *Get<RigidBody>();
    float push = 0;
    if (own.min.x < left + BankEdge && middle > left && body.velocity.x < SlippingSpeed) push = partingForce;
    if (own.max.x > right - BankEdge && middle < right && body.velocity.x > -SlippingSpeed) push = -partingForce;
    if (push != 0 && body.velocity.Length() < SlippingSpeed) m_Now.letGoAt.reset();  // it lies there, and shall not stay
    body.AddForce({push, 0});
}

// The river is only as wide as its blocks, and no child aims to a hair.
void InteractsWithWater::MakeRoom() {
    for (const Ref<Object>& other : m_TouchedBlocks) {
        if (!other) continue;
        const Vector3 way = other->Position() - Owner().Position();
        if (IsSqueezedBy(*other)) Get<RigidBody>()->AddForce({0, submergedAirForce + buoyancy});
        if (way.y < StackedHeight) continue;
        const Vector2 push{std::copysign(partingForce, way.x), 0};
        other->Get<RigidBody>()->AddForce(push);
        Get<RigidBody>()->AddForce(-push);
    }
}

// Between two that can't give way, in a gap that is too narrow for it: it comes up, to be seen and taken.
bool InteractsWithWater::IsSqueezedBy(const Object& other) const {
    if (Get<RigidBody>()->freezeX || !other.Get<RigidBody>()->freezeX || !Get<Grabbable>()->IsFree()) return false;
    const Rect own = Get<Collider>()->Bounds(), others = other.Get<Collider>()->Bounds();
    const bool isBeside = std::abs(own.Center().y - others.Center().y) < own.Height() - SqueezedDepth;
    return isBeside && std::min(own.max.x - others.min.x, others.max.x - own.min.x) > SqueezedDepth;
}

void InteractsWithWater::Swim() {
    RigidBody& body = *Get<RigidBody>();
    const float depth = m_Now.surfaceY + WaveOffset() - Owner().Position().y;
    if (depth < 0) body.AddForce({0, -submergedAirForce});
    body.AddForce({0, buoyancy * depth});
}

// A quick finger would fling it past the next places, to the other bank or into the sky. One that lags behind still flies up to
// the finger.
void InteractsWithWater::StayWhereLetGo() {
    if (!Get<Grabbable>()->IsFree() || (m_Now.isSubmerged && !m_TouchedBlocks.empty())) return;
    Vector2& speed = Get<RigidBody>()->velocity;
    if (m_Now.isSubmerged) speed.x *= GlidingShare;
    if (!m_Now.letGoAt) return;
    const Vector2 arriving = (*m_Now.letGoAt - Owner().Position().XY()) / Time::Delta();  // within this step
    speed.x = std::clamp(speed.x, std::min(arriving.x, 0.f), std::max(arriving.x, 0.f));
    if (!m_Now.isSubmerged) speed.y = std::min(speed.y, std::max(arriving.y, 0.f));
}

// On the bank too: its width is its length, and a sixteenth on its side would look like a quarter.
void InteractsWithWater::StandUpright() {
    Get<RigidBody>()->freezeRotation = true;
    const Quaternion turn = Owner().Rotation();
    if (turn != Quaternion())
        Owner().SetRotation(turn.DegreesTo({}) < 0.5f ? Quaternion() : Quaternion::Blend(turn, {}, RightingShare));
}

void InteractsWithWater::OnFrame() {
    if (Grabbable& grabbable = *Get<Grabbable>(); !grabbable.IsFree()) m_Now.letGoAt = grabbable.PlaceInHand();
    if (!m_Now.isFixedNoteBlock) return;
    if (!m_Now.pin) {
        m_Now.pin = Owner().Position().XY();
        m_Now.isFixedFollowWaterSprite = TunerPuzzles::Instance()->isRiverPuzzleFixedUnmovableBlock;
        return;
    }
    const float baseY = m_Now.pin->y + WaveOffset();
    if (m_Now.isFixedTouchJump) {
        m_Now.tapJumpTimer = std::min(m_Now.tapJumpTimer + Time::Delta(), tapJumpDuration);
        const float height = tapJumpHeightBlocks * GridManager::Instance()->slotSize;
        Owner().SetPositionXY({m_Now.pin->x, baseY + tapJumpCurve.Evaluate(m_Now.tapJumpTimer / tapJumpDuration) * height});
        if (m_Now.tapJumpTimer < tapJumpDuration) return;
        m_Now.isFixedTouchJump = false;
        m_Now.isSubmerged = true;
    } else if (m_Now.isFixedFollowWaterSprite) {
        Owner().SetPositionXY({m_Now.pin->x, Lerp(Owner().Position().y, baseY, FollowingShare)});
    }
}

void InteractsWithWater::OnReset() {
    m_Now = {};
    m_CurrentWaterSprite = nullptr;
    m_LevelController = nullptr;
}

void InteractsWithWater::OnContactBegin(const Contact& contact) {
    if (contact.other.Get<InteractsWithWater>()) m_TouchedBlocks.push_back(&contact.OtherObject());
}

void InteractsWithWater::OnContactEnd(const Contact& contact) { std::erase(m_TouchedBlocks, &contact.OtherObject()); }

void InteractsWithWater::SetSubmerged(float surfaceY) {
    if (!IsOn()) return;
    SetWaterSpriteLayers();
    if (m_Now.isFixedTouchJump) return;
    m_Now.surfaceY = surfaceY;
    m_Now.isSubmerged = true;
    m_Now.isSinking = false;
    Get<NoteObject>()->isIntroCollisionSound = false;
    Get<RigidBody>()->drag = submergedDrag;
    if (!m_Now.isFixedNoteBlock || !m_CurrentWaterSprite) m_CurrentWaterSprite = WaterPhysics::Instance()->GetWaterSprite();
    StopRoutines();
}

void InteractsWithWater::ResetSubmerged() {
    if (!IsOn()) return;
    m_Now.isSubmerged = false;
    m_Now.isReady = true;  // the river spreads only what swims
    Get<RigidBody>()->drag = airDrag;
    Get<NoteObject>()->SetNoteDrawOrderVersusPlayer(true);
}

void InteractsWithWater::SetWaterSpriteLayers() {
    Get<SortingGroup>()->layer = SortingLayer::Named(Tuner::Instance()->sortingLayerPuzzleWater);
}

void InteractsWithWater::SetReady(bool isReady) {
    if (IsOn()) m_Now.isReady = isReady;
}

void InteractsWithWater::SetLevelController(PuzzleBaseController* builder) {
    if (!m_LevelController) m_LevelController = builder;
}

void InteractsWithWater::Sink() {
    if (!IsOn() || m_Now.isFixedNoteBlock) return;
    m_Now.isSinking = true;
    m_Now.letGoAt.reset();
    StopRoutines();
    SinkAndReturn();
}

Routine InteractsWithWater::SinkAndReturn() {
    NoteObject& block = *Get<NoteObject>();
    block.EnableCollisionBox(false);
    const GridManager& grid = *GridManager::Instance();
    while (Owner().Position().y > grid.GetBorderValue(EScreenBorder::Bottom) - grid.slotSize) co_await Step();
    m_Now.isSinking = false;
    ResetSubmerged();
    block.EnableCollisionBox(true);
    m_LevelController->ShootNote(Owner());
}

void InteractsWithWater::SetAsFixedNote() {
    if (!IsRiverPuzzleKind()) return;
    SetWaterSpriteLayers();
    m_CurrentWaterSprite = WaterPhysics::Instance()->GetWaterSprite();
    m_Now.pin.reset();
    m_Now.isFixedNoteBlock = true;
}

void InteractsWithWater::SetIsFixedFollowWaterSprite(bool isFollowing) {
    m_Now.isFixedFollowWaterSprite = isFollowing;
    const bool isUnmovable = isFollowing && TunerPuzzles::Instance()->isRiverPuzzleFixedUnmovableBlock;
    Get<RigidBody>()->type = isUnmovable ? EBodyType::Kinematic : EBodyType::Dynamic;
}

void InteractsWithWater::TouchInteraction() {
    if (!m_Now.isReady || !m_Now.isSubmerged || !m_Now.isFixedNoteBlock || !m_Now.pin) return;
    if (!TunerPuzzles::Instance()->isRiverPuzzleFixedNoteTapJump) return;
    m_Now.tapJumpTimer = 0;
    m_Now.isFixedTouchJump = true;
    CachePuzzleEffects::Instance()->ShowEffect(EffectType::WaterSplash, Owner().Position());
    SoundManager::Instance()->PlaySoundWaterSplashQuiet();
}

float InteractsWithWater::WaveOffset() const { return m_CurrentWaterSprite ? m_CurrentWaterSprite->CurrentOffsetY() : 0; }
