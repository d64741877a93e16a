/*
 * Makes a hidden object for each hat that the cache supplies, then shows at most one by switching
 * them on and off. EnableAccessoryHat calls Init itself, so a hat can be chosen before OnStart.
 * With isAutoShowHat, OnFrame compares the saved hat with m_Worn and swaps when they differ. Glows
 * are gathered separately by InitEffects, and the other effect methods work on that list.
 */
#include "game/ui/widgets/player_accessories.h"

#include "engine/drawing/camera.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/drawing/sprite_renderer.h"
#include "game/core/assets/cache_player_accessories.h"
#include "game/core/save/save_manager.h"
#include "game/ui/behaviours/particles.h"

COMPONENT(PlayerAccessories, Component, parentHatAccessory, isSoloHappy, isAutoShowHat, isHatGlowEffect, sortingLayer,
          sortingOrderHat, sortingOrderHatGlow, soloWings, soloWing, soloHand, soloCrest, UpdateAccessories, EnableAccessoryHat)

void PlayerAccessories::Init() {
    // The flag is set before the work, because UpdateAccessories below comes back here through
    // EnableAccessoryHat and would otherwise recurse without end.
    if (std::exchange(m_IsInitialized, true)) return;
    // The orders at rest must be read before the first hat changes them; UpdateCharacterLayers
    // goes back to them.
    if (soloWing) m_SortingOrderSoloWingDefault = soloWing->order;
    if (soloHand) m_SortingOrderSoloHandDefault = soloHand->order;
    for (int type = 1; type < static_cast<int>(EPlayerAccessoryHat::MaxCount); ++type)
        CreateAccessory(static_cast<EPlayerAccessoryHat>(type));
    if (isAutoShowHat) UpdateAccessories();
}

void PlayerAccessories::OnFrame() {
    if (!isAutoShowHat || SaveManager::Instance()->PlayerHatType() == m_Worn) return;
    UpdateAccessories();
    // Comes after the swap, so that the new hat's glow is the one found active.
    PlayHatEffects();
}

void PlayerAccessories::UpdateAccessories() {
    m_Worn = SaveManager::Instance()->PlayerHatType();
    EnableAccessoryHat(m_Worn);
}

void PlayerAccessories::EnableAccessoryHat(EPlayerAccessoryHat itemType) {
    Init();
    // Invalid counts as known: it means no hat, so every hat goes off and the crest shows.
    bool isKnown = itemType == EPlayerAccessoryHat::Invalid;
    for (const PlayerAccessoryHat& hat : m_HatAccessories) {
        hat.itemObject->SetActive(hat.itemType == itemType);
        isKnown |= hat.itemType == itemType;
    }
    if (soloCrest) soloCrest->Owner().SetActive(!isKnown || itemType == EPlayerAccessoryHat::Invalid);
    if (isKnown) UpdateCharacterLayers(itemType);
}

void PlayerAccessories::InitEffects() {
    if (std::exchange(m_IsEffectsReady, true)) return;
    Init();
    for (const PlayerAccessoryHat& hat : m_HatAccessories) {
        const auto effect = hat.itemObject->DeepChild("EffectGlow");
        // Hats without an "EffectGlow", or with one that has no particle system, are passed over.
        if (const auto glow = effect ? effect->Get<ParticleSystem>() : nullptr) {
            glow->layer = sortingLayer;
            glow->order = sortingOrderHatGlow;
            glow->Play();
            m_HatGlows.push_back(glow);
        }
    }
}

void PlayerAccessories::UpdateHatGlowParticleSize() {
    const Camera* camera = Camera::Main();
    if (!camera) return;
    for (const Ref<ParticleSystem>& glow : m_HatGlows) {
        if (const auto sizer = glow->Get<ParticleCameraSize>()) sizer->RefreshCameraSize(camera->Size());
    }
}

void PlayerAccessories::SetHatGlowSortingOrder(int offset) {
    // Counts from sortingOrderHatGlow, not from the present order: with 10 there, an offset of 5
    // gives 15 however often it is set.
    for (const Ref<ParticleSystem>& glow : m_HatGlows) glow->order = sortingOrderHatGlow + offset;
}

void PlayerAccessories::PlayHatEffects() {
    for (const Ref<ParticleSystem>& glow : m_HatGlows) {
        // Hats are hidden by switching objects off, so a glow whose parent is off is left alone.
        if (glow->Owner().Parent()->IsActive()) glow->Play();
    }
}

void PlayerAccessories::StopHatEffects() {
    for (const Ref<ParticleSystem>& glow : m_HatGlows) glow->StopAndClear();
}

// Hidden, or a bird that is asked for no hat would wear all seven.
void PlayerAccessories::CreateAccessory(EPlayerAccessoryHat itemType) {
    const CachePlayerAccessories& cache = *CachePlayerAccessories::Instance();
    Object* hat = isSoloHappy ? cache.GetHatObject_SoloHappy(itemType) : cache.GetHatObject_SoloSad(itemType);
    // A type without an object gets no entry, so the list may have gaps: find hats by itemType,
    // not by index.
    if (!hat) return;
    hat->SetActive(false);
    hat->SetName(Enum::Name(itemType));
    hat->SetParent(parentHatAccessory.Get(), EKeep::LocalValues);
    // Puts the hat at its parent's origin, while its own local scale and rotation stay.
    hat->SetLocalPosition({});
    if (const auto glow = hat->GetInChildren<ParticleSystem>(EFind::AlsoInactive); glow && !isHatGlowEffect)
        glow->Owner().SetActive(false);
    if (const auto renderer = hat->GetInChildren<SpriteRenderer>(EFind::AlsoInactive)) {
        renderer->layer = sortingLayer;
        renderer->order = sortingOrderHat;
    }
    m_HatAccessories.push_back({itemType, hat});
}

void PlayerAccessories::UpdateCharacterLayers(EPlayerAccessoryHat itemType) {
    const CachePlayerAccessories& cache = *CachePlayerAccessories::Instance();
    // A bare bird has its wings; with a hat, the cache decides.
    const bool hasWings = itemType == EPlayerAccessoryHat::Invalid || cache.IsSoloWings(itemType);
    for (const Ref<SpriteRenderer>& wing : soloWings) wing->SetOn(hasWings);
    // One above the hat draws the wing in front: with sortingOrderHat 20 it gets 21, else its
    // order from Init.
    if (soloWing && hasWings)
        soloWing->order = cache.IsSoloWingInFront(itemType) ? sortingOrderHat + 1 : m_SortingOrderSoloWingDefault;
    if (soloHand) soloHand->order = cache.IsSoloHandInFront(itemType) ? sortingOrderHat + 1 : m_SortingOrderSoloHandDefault;
}
