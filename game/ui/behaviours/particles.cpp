/*
 * Fits particle effects to the camera's zoom, ends them after their duration, plays them in groups
 * and sets them off at taps and collisions. ParticleCameraSize notes the effect's original values
 * once and derives each later value from those, so repeated zooms do not add up. ParticleGroup
 * passes playing and stopping to a system's ParticleDecay where there is one, and the camera size
 * to its own list of ParticleCameraSize. The collision components act on the contact alone and
 * keep no state between hits.
 */
#include "game/ui/behaviours/particles.h"

#include "engine/drawing/camera.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/interface/canvas.h"
#include "engine/physics/collider.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/context/layer_utils.h"
#include "game/ui/common_assets_manager.h"

COMPONENT(ParticleCameraSize, Component, cameraDefault, cameraSizeDefault, isCameraSizeDefault, particleSpeed, particleSize,
          particleArea, particleRadius, RefreshCameraSize)
COMPONENT(ParticleDecay, Component, playOnEnable, Play, Stop)
COMPONENT(ParticleDisableAfterPlay, Component)
COMPONENT(ParticleGroup, Component, particles, particleCameraSize, Stop)
COMPONENT(ParticleOnClick, Component, particlePrefab, inheritRotation, OnColliderTouchUp)
COMPONENT(ParticlePlay, Component, myParticle, PlayParticle)
COMPONENT(CollisionEffect, Component, effectType)
COMPONENT(DestroyObjectOnCollisionEnter, Component, tags)

constexpr float HitScalePerSpeed = 0.1f, LargestHitScale = 0.57735f;

// ---- ParticleCameraSize

void ParticleCameraSize::OnCreate() {
    if (!Owner().GetInParents<CommonAssetsManager>()) return;  // in a scene its owner tells it
    CommonAssetsManager::OnCameraSize().Add(this, [this](float size) { RefreshCameraSize(size); });
}

void ParticleCameraSize::Init() {
    const auto system = Get<ParticleSystem>();
    // Without a system the flag stays false, so a later call can try again. Once it is set,
    // nothing is read any more; otherwise values that are already scaled would become the new
    // defaults.
    if (!system || std::exchange(m_Initialized, true)) return;

    const Camera* camera = cameraDefault;
    if (!camera && !isCameraSizeDefault) camera = Camera::Main();
    m_DefaultCameraSize = camera ? camera->Size() : cameraSizeDefault;
    m_DefaultSpeed = system->speed;
    m_DefaultSize = system->size;
    m_DefaultAreaScale = system->shapeScale;
    m_DefaultRadius = system->radius;
}

void ParticleCameraSize::RefreshCameraSize(float cameraSize) {
    // A zoom can arrive before OnStart, and the ratio needs the defaults.
    Init();
    const auto system = Get<ParticleSystem>();
    if (!system || Owner().GetInParents<Canvas>()) return;
    // An effect made for size 12 and seen at size 6 gets the ratio 0.5, so a speed of 4 becomes 2.
    const float ratio = DivideOrZero(cameraSize, m_DefaultCameraSize);
    if (particleSpeed) system->speed = m_DefaultSpeed * ratio;
    if (particleSize) system->size = m_DefaultSize * ratio;
    if (particleArea) system->shapeScale = m_DefaultAreaScale * ratio;
    if (particleRadius) system->radius = m_DefaultRadius * ratio;
}

// ---- ParticleDecay

void ParticleDecay::OnEnable() {
    if (playOnEnable) Play();
}

void ParticleDecay::OnFrame() {
    // The flag is cleared before the call because ActivateDecay may set it again.
    if (std::exchange(startDecay, false)) ActivateDecay();
}

void ParticleDecay::Play() {
    Get<ParticleSystem>()->Play();
    ActivateDecay();
}

void ParticleDecay::Stop() {
    Get<ParticleSystem>()->Stop();
    (Owner().Parent() ? *Owner().Parent() : Owner()).SetActive(false);
}

void ParticleDecay::ActivateDecay() {
    // Ends a countdown that is still running, so that playing again grants the whole duration
    // instead of stopping at the earlier time.
    StopRoutines();
    startDecay = !Owner().IsActiveInTree();  // the effect waits for that, too
    if (!startDecay) Decay();
}

Routine ParticleDecay::Decay() {
    // The duration is read as the countdown begins; changing it afterwards does not move the end.
    co_await Seconds(Get<ParticleSystem>()->duration);
    Stop();
}

// ---- ParticleGroup

void ParticleGroup::Play(Vector3 position) {
    // Moved before anything plays, so systems below this object start from the new place.
    Owner().SetPosition(position);
    for (const Ref<ParticleSystem>& system : particles) {
        // ParticleDecay plays the system itself and starts the countdown that ends it; playing the
        // system directly would leave out the countdown.
        if (const auto decay = system->Get<ParticleDecay>()) {
            decay->Play();
        } else {
            system->Play();
        }
    }
}

void ParticleGroup::Stop() {
    for (const Ref<ParticleSystem>& system : particles) {
        if (const auto decay = system->Get<ParticleDecay>()) {
            decay->Stop();
        } else {
            system->Stop();
        }
    }
}

void ParticleGroup::RefreshCameraSize(float cameraSize) {
    for (const Ref<ParticleCameraSize>& size : particleCameraSize) {
        if (size) size->RefreshCameraSize(cameraSize);
    }
}

// ---- The small ones

void ParticleDisableAfterPlay::OnStart() { m_ParticleSystem = Owner().GetInChildren<ParticleSystem>(); }

void ParticleDisableAfterPlay::OnFrame() {
    if (m_ParticleSystem && m_ParticleSystem->IsStopped()) Owner().SetActive(false);
}

void ParticleOnClick::OnColliderTouchUp() {
    // The new object gets the same parent, not this object as its parent, so it does not vanish
    // with the one that was tapped.
    Instantiate(*particlePrefab, {Owner().Parent(), Owner().Position(), inheritRotation ? Owner().Rotation() : Quaternion()});
}

void ParticlePlay::PlayParticle() {
    if (myParticle) myParticle->Play();
}

void CollisionEffect::OnContactBegin(const Contact& contact) {
    const auto effects = CachePuzzleEffects::Instance();
    const Layer layer = contact.OtherObject().PhysicsLayer();
    // The test for points also keeps the average below from dividing by zero.
    if (!effects || contact.points.empty() || layer == LayerUtils::Ids().player || layer == LayerUtils::Ids().standard) return;

    // The effect appears at the mean of the contact points: (0, 0) and (2, 0) give (1, 0).
    Vector2 sum;
    for (const Vector2 point : contact.points) sum += point;
    // A relative speed of 3 gives a scale of 0.3; from about 5.8 upwards the cap holds.
    const float scale = std::min(contact.relativeVelocity.Length() * HitScalePerSpeed, LargestHitScale);
    effects->ShowEffect(effectType, sum / contact.points.size(), {}, {scale, scale, scale});
}

void DestroyObjectOnCollisionEnter::OnContactBegin(const Contact& contact) {
    Object& other = contact.OtherObject();
    // An empty tag would be found in every text, so untagged objects are ruled out first. The
    // search is for a substring: with "Rockfall" in the text, the tag "Rock" matches too.
    if (!other.Tag().empty() && tags.find(other.Tag()) != std::string::npos) other.Destroy();
}
