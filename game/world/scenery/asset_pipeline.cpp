/*
 * Fills scenery with decorations that differ from each other. AssetPipelineSpawner goes along a
 * strip from left to right, takes an object from a pool or copies one, and has its AssetPipeline
 * choose a look, size and tilt; an AssetPipeline without a spawner does this by itself on start.
 * SpritePipelineGroup is for a single spot: it copies one random prefab and lets its
 * SpritePipeline pick the sprite or hide it.
 */
#include "game/world/scenery/asset_pipeline.h"

#include "engine/drawing/sprite_renderer.h"
#include "game/concert/stage/cache_audience.h"
#include "game/core/util/random_bag.h"
#include "game/ui/behaviours/depth.h"

COMPONENT(AssetPipeline, Component, sprites, slotAssets, randomAssets, offsetMinY, rotationMaxZ, scaleMin, scaleMax,
          isWithAssetSpawner, isRandomFlipX)
COMPONENT(AssetPipelineSpawner, Component, cacheType, assetPrefab, assetPrefabs, spawnStartPoint, spawnEndPoint,
          spawnEndPointMarginX, spawnMarginMinX, spawnMarginMaxX, spawnMarginsMinX, spawnMarginsMaxX, sortingLayer,
          sortingOrderMin, sortingOrderMax, isAllowRepeatSprite, Init)
COMPONENT(SpritePipeline, Component, sprites, enableRotation, enableFlip, spriteRenderer, rotationMin, rotationMax,
          isRandomlyHidden, hidePercentage, SetSprite)
COMPONENT(SpritePipelineGroup, Component, prefabPipelines, ShowRandom)

namespace {
constexpr float StripLead = 2;    // it begins so far before its start point
constexpr float LeastGap = 0.1f;  // whatever is set, a strip must end

// The upper bound is excluded, so this is 0 or 1.
bool Toss() { return Random::Int(0, 2) == 1; }

template <class T>
T EntryOr(const std::vector<T>& list, int index, T otherwise) {
    // The lists may be shorter than what they describe; an index past the end gets the default.
    return index < std::ssize(list) ? list[index] : otherwise;
}

int AnyBut(int avoided, int count) {
    if (avoided < 0 || avoided >= count || count == 1) return Random::Int(0, count);
    // A step of 1 to count - 1, wrapped round, can't land on the avoided index. Avoiding 3 of 5,
    // the steps 1 to 4 give 4, 0, 1 and 2.
    return (avoided + Random::Int(1, count)) % count;
}
}  // namespace

void AssetPipeline::OnStart() {
    if (!isWithAssetSpawner) Init(-1, false);
}

int AssetPipeline::Init(int reservedSprite, bool isAllowRepeatSprite) {
    // A pooled object comes through here again and again, so its place is kept from the first time
    // only.
    if (!m_DefaultLocalPos) m_DefaultLocalPos = Owner().LocalPosition();
    const int count = slotAssets.empty() ? std::ssize(sprites) : std::ssize(slotAssets);
    const int chosen = AnyBut(isAllowRepeatSprite ? -1 : reservedSprite, count);
    // Slots go before sprites: if there are any, just the chosen one is active and no sprite is
    // set.
    for (int slot = 0; slot < std::ssize(slotAssets); ++slot) slotAssets[slot]->SetActive(slot == chosen);
    if (slotAssets.empty() && !sprites.empty()) {
        SpriteRenderer& renderer = *Get<SpriteRenderer>();
        renderer.sprite = sprites[chosen];
        if (isRandomFlipX) renderer.flipX = Toss();
    }
    for (const Ref<Object>& extra : randomAssets) extra->SetActive(Toss());

    const float size = Random::Float(scaleMin, scaleMax);
    Owner().SetLocalPosition({m_DefaultLocalPos->x, offsetMinY, m_DefaultLocalPos->z});
    Owner().SetLocalAngle(Random::Float(-rotationMaxZ, rotationMaxZ));
    Owner().SetLocalScale({size, size, 1});
    return chosen;
}

void AssetPipelineSpawner::Init() {
    const float end = spawnEndPoint->Position().x + spawnEndPointMarginX;
    RandomBag kinds(std::ssize(assetPrefabs));
    // Nothing is avoided at first. After that each look reports its choice, and the next one
    // avoids it unless repeats are allowed.
    int reserved = -1;
    for (float x = spawnStartPoint->Position().x - StripLead; x < end;) {
        const int kind = kinds.Draw();
        if (Object* decoration = Take(kind)) {
            decoration->SetActive(true);
            // Must precede Init: an AssetPipeline on the decoration itself remembers the place it
            // finds the first time.
            decoration->SetLocalPosition({});
            if (!IsMixed()) SetDrawOrder(*decoration);
            if (const auto look = decoration->GetInChildren<AssetPipeline>())
                reserved = look->Init(reserved, isAllowRepeatSprite);
            decoration->SetPositionXY({x, decoration->Position().y});  // last: one from the pool remembers its first strip
        }
        // Moves on even if nothing could be placed. A kind without margins has a gap of 0, which
        // is raised to 0.1, so x still reaches the end.
        x += std::max(LeastGap, GapAfter(kind));
    }
}

// Gives null when the pool has no object to lend or the prefab isn't set; the spot then stays
// empty.
Object* AssetPipelineSpawner::Take(int kind) {
    if (IsPooled()) {
        const auto audience = CacheAudience::Instance();
        Object* listener = audience ? audience->GetObject(cacheType) : nullptr;
        if (listener) listener->SetParent(&Owner());
        return listener;
    }
    const Ref<Object>& original = IsMixed() ? assetPrefabs[kind] : assetPrefab;
    return original ? &Instantiate(*original, {&Owner()}) : nullptr;
}

float AssetPipelineSpawner::GapAfter(int kind) const {
    if (!IsMixed()) return Random::Float(spawnMarginMinX, spawnMarginMaxX);
    return Random::Float(EntryOr(spawnMarginsMinX, kind, 0.f), EntryOr(spawnMarginsMaxX, kind, 0.f));
}

void AssetPipelineSpawner::SetDrawOrder(const Object& decoration) const {
    const auto renderer = decoration.GetInChildren<SpriteRenderer>();
    if (!renderer) return;
    if (sortingLayer != SortingLayer()) renderer->layer = sortingLayer;
    // One is added so that sortingOrderMax itself can be drawn.
    renderer->order = Random::Int(sortingOrderMin, sortingOrderMax + 1);
}

void SpritePipeline::SetSprite() {
    const bool isHidden = sprites.empty() || (isRandomlyHidden && Random::Float(0, 100) <= hidePercentage);
    Owner().SetActive(!isHidden);
    if (isHidden) return;

    const int chosen = Random::Int(0, std::ssize(sprites));
    spriteRenderer->sprite = sprites[chosen];
    spriteRenderer->flipX = EntryOr(enableFlip, chosen, false) && Toss();
    if (EntryOr(enableRotation, chosen, false)) {
        const Vector3 angles{Random::Float(rotationMin.x, rotationMax.x), Random::Float(rotationMin.y, rotationMax.y),
                             Random::Float(rotationMin.z, rotationMax.z)};
        // A flipped sprite turns the other way, so it leans as a mirror image: 10 degrees become
        // -10.
        spriteRenderer->Owner().Rotate(angles * (spriteRenderer->flipX ? -1.f : 1.f));
    }
    if (const auto sizer = Get<YCorrespondsToScaleMultiplier>()) sizer->Refresh();
}

void SpritePipelineGroup::OnStart() {
    ShowRandom();
    if (const auto placeholder = Get<SpriteRenderer>()) placeholder->SetOn(false);
}

void SpritePipelineGroup::ShowRandom() {
    if (prefabPipelines.empty()) return;
    Object& spot = Instantiate(*Random::OneOf(prefabPipelines), {&Owner()});
    spot.SetLocalPosition({});
    // This may hide the copy again, so a group can end up showing nothing.
    spot.Get<SpritePipeline>()->SetSprite();
}
