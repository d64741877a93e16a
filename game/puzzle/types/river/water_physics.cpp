/*
 * What enters the river's trigger is listed in m_SubmergedObjects and given the height of the
 * surface; then it may splash and set off a spreading of the swimmers across the width. The list
 * holds what came in, and SubmergedObjects filters and sorts it for its readers. An object is
 * taken off through ColliderTriggerExit, which the second trigger calls for what goes out above
 * it. GetWaterSprite hands out the waves apart from this.
 */
#include "game/puzzle/types/river/water_physics.h"

#include "engine/physics/collider.h"
#include "game/core/assets/cache_puzzle_effects.h"
#include "game/core/context/tuner.h"
#include "game/core/sound/sound_manager.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/types/river/interacts_with_water.h"
#include "game/puzzle/types/river/sprite_water.h"

COMPONENT(WaterPhysics, Component, splashOffsetY)
COMPONENT(WaterColliderTriggerExit, Component, waterPhysics)

namespace {
constexpr int SpreadingSteps = 25;
constexpr float SpreadingShare = 0.05f;  // of the way that is left, each step
}  // namespace

void WaterPhysics::OnTriggerEnter(Collider& other) { OnWaterCollision(other.Owner()); }

void WaterPhysics::OnWaterCollision(Object& object) {
    const auto swimmer = object.Get<InteractsWithWater>();
    if (!swimmer || swimmer->IsSubmerged()) return;
    // Dead references go, and so does an older entry of this object: listed twice, it would be
    // given two shares of the width in UpdatePositions.
    std::erase_if(m_SubmergedObjects, [&](Object* listed) { return !listed || listed == &object; });
    m_SubmergedObjects.push_back(&object);
    swimmer->SetSubmerged(WaterSurfaceY());

    const auto grabbable = object.Get<Grabbable>();
    // A fixed piece is listed and submerged by now; it only goes without the splash and the
    // spreading.
    if (grabbable && grabbable->isFixed && !swimmer->IsFixedTouchJump()) return;
    if (m_EnableWaterEffect) Splash(object);
    if (Tuner::Instance()->isPuzzleRiverGravityEffect) UpdatePositions();
}

void WaterPhysics::ColliderTriggerExit(Object& object) {
    if (std::erase(m_SubmergedObjects, &object) == 0) return;
    InteractsWithWater& swimmer = *object.Get<InteractsWithWater>();
    // A sinking object loses its entry but stays submerged, so OnWaterCollision turns it away if
    // it touches the trigger again.
    if (!swimmer.IsSinking()) swimmer.ResetSubmerged();
}

SpriteWater* WaterPhysics::GetWaterSprite() {
    if (m_WaterSprites.empty()) {
        for (SpriteWater* wave : Owner().GetAllInChildren<SpriteWater>()) m_WaterSprites.push_back(wave);
        if (m_WaterSprites.empty()) return nullptr;
    }
    if (m_UnusedWaterSprites.empty()) m_UnusedWaterSprites = m_WaterSprites;
    SpriteWater* drawn = Random::OneOf(m_UnusedWaterSprites);
    // The last wave of a round refills the pool before it is taken out, so the next draw can't
    // repeat it. With waves A, B and C, if B is drawn last, the pool becomes A and C. A single
    // wave leaves the pool empty, and the next call fills it again.
    if (m_UnusedWaterSprites.size() == 1) m_UnusedWaterSprites = m_WaterSprites;
    std::erase(m_UnusedWaterSprites, drawn);
    return drawn;
}

std::vector<Object*> WaterPhysics::SubmergedObjects() const {
    std::vector<Object*> objects;
    for (const Ref<Object>& object : m_SubmergedObjects) {
        const InteractsWithWater* swimmer = object ? object->Get<InteractsWithWater>().Get() : nullptr;
        if (swimmer && swimmer->IsSubmerged() && !swimmer->IsSinking()) objects.push_back(object);
    }
    std::ranges::stable_sort(objects, {}, [](const Object* object) { return object->Position().x; });
    return objects;
}

void WaterPhysics::SetWidth(float width) { Get<BoxCollider>()->size.x = width; }

void WaterPhysics::Splash(const Object& object) {
    CachePuzzleEffects& effects = *CachePuzzleEffects::Instance();
    // Counted before this splash is shown. With no others the sound gets 1, with one 0.44, with
    // two 0.29.
    const auto others = static_cast<float>(effects.GetWaterSplashCount());
    effects.ShowEffect(EffectType::WaterSplash, {object.Position().x, WaterTopY() + splashOffsetY, object.Position().z});
    SoundManager::Instance()->PlaySoundWaterSplash(1 / (1 + 1.25f * others));
}

Routine WaterPhysics::UpdatePositions() {
    for (int step = 0; step < SpreadingSteps; ++step) {
        const std::vector<Object*> objects = SubmergedObjects();
        const Rect river = Get<BoxCollider>()->Bounds();
        // Three swimmers in a river 12 wide get a gap of 3 and aim at 3, 6 and 9 from its left
        // edge. List and bounds are read anew each step, so arrivals, departures and a new width
        // count at once. The 25 steps cover about 72% of a way whose target stays put.
        const float gap = river.Width() / static_cast<float>(objects.size() + 1);
        float share = river.min.x;
        for (Object* object : objects) {
            share += gap;
            object->Get<InteractsWithWater>()->SetReady(false);
            object->SetPositionXY({Lerp(object->Position().x, share, SpreadingShare), object->Position().y});
        }
        co_await Step();
    }
    for (Object* object : SubmergedObjects()) object->Get<InteractsWithWater>()->SetReady(true);
}

void WaterColliderTriggerExit::OnTriggerExit(Collider& other) {
    if (other.Owner().Position().y > Owner().Position().y) waterPhysics->ColliderTriggerExit(other.Owner());
}
