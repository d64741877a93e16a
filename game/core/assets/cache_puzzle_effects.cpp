/*
 * Keeps a pool of copies for each effect type and shows an effect by placing a free copy and
 * activating it. OnStart fills the pools up to a count from the Tuner or from the component's own
 * limits; ShowEffect takes from them and lets them grow only for types outside the group. The
 * copies are children of the owner, through which Clear switches them off.
 */
#include "game/core/assets/cache_puzzle_effects.h"

#include "game/core/context/tuner.h"

RECORD(CachePuzzleEffects::Kind, type, effect)
COMPONENT(CachePuzzleEffects, Component, kinds, maxCountFireworks, maxCountConfetti)

namespace {
constexpr float FireworkCameraSize = 5.4f;  // for which their templates are made

bool IsFirework(EffectType type) { return type == EffectType::FireworksBig || type == EffectType::FireworksSmall; }

// Relies on the order of EffectType: a type inserted between the two named ends joins the group,
// and is then neither turned, scaled nor given extra copies.
bool IsGroup(EffectType type) {
    return IsFirework(type) || (type >= EffectType::BirdPuzzleEndCelebration && type <= EffectType::ConfettiBackgroundSmall);
}

bool IsInUse(const Ref<Object>& effect) { return effect->IsActive(); }
}  // namespace

void CachePuzzleEffects::OnStart() {
    // Rows of the same type share a pool: the first fills it, and a second finds it full.
    for (const Kind& kind : kinds) {
        while (std::ssize(Pool(kind.type)) < StartCount(kind.type)) CreateCopy(kind);
    }
}

void CachePuzzleEffects::ShowEffect(EffectType type, Vector3 position, Quaternion rotation, Vector3 localScale) {
    const auto kind = std::ranges::find(kinds, type, &Kind::type);
    if (kind == kinds.end()) return;
    const auto free = std::ranges::find_if_not(Pool(type), IsInUse);
    const bool isUsedUp = free == Pool(type).end();
    if (isUsedUp && IsGroup(type)) return;

    Object& effect = isUsedUp ? CreateCopy(*kind) : **free;
    effect.SetPosition(position);
    if (!IsGroup(type)) {
        effect.SetRotation(rotation);
        effect.SetLocalScale(localScale);
    }
    effect.SetActive(true);
}

void CachePuzzleEffects::Clear() {
    for (Object* effect : Owner().Children()) effect->SetActive(false);
}

void CachePuzzleEffects::RefreshCameraSize(float cameraSize) {
    // A camera size of 10.8 gives a scale of 10.8 / 5.4 = 2, for copies in use as well as free
    // ones.
    const float scale = cameraSize / FireworkCameraSize;
    for (const EffectType type : {EffectType::FireworksBig, EffectType::FireworksSmall}) {
        for (const Ref<Object>& firework : Pool(type)) firework->SetLocalScale({scale, scale, 1});
    }
}

int CachePuzzleEffects::ShownCount(EffectType type) const {
    return static_cast<int>(std::ranges::count_if(m_Pools.at(static_cast<size_t>(type)), IsInUse));
}

int CachePuzzleEffects::StartCount(EffectType type) const {
    const Tuner& tuner = *Tuner::Instance();
    using enum EffectType;
    switch (type) {
        case Ground:
        case WrongAnswer: return tuner.cacheEffects;
        case Notes:
        case NoteBlockJump: return tuner.cacheEffectsPuzzleNotePlay;
        case BirdJump:
        case BirdFeather: return tuner.cacheBirdEffects;
        case WaterSplash: return tuner.cacheWaterSplashEffects;
        case JokerNoteRippleSlim: return tuner.cacheJokerNoteEffects;
        case InstrumentDrumPopKick: return tuner.cacheInstrumentDrumPopKick;
        case BirdPuzzleEndCelebration: return 1;
        default: return IsFirework(type) ? maxCountFireworks : maxCountConfetti;
    }
}

Object& CachePuzzleEffects::CreateCopy(const Kind& kind) {
    Object& copy = Instantiate(*kind.effect, {.parent = &Owner()});
    copy.SetActive(false);
    // The pool's size is read before the copy joins it, so the first name ends in _0.
    copy.SetName(Join(copy.Name(), "_", Pool(kind.type).size()));
    Pool(kind.type).push_back(&copy);
    return copy;
}
