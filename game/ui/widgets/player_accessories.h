#pragma once

#include "engine/drawing/renderer.h"
#include "game/types/economy_types.h"

class ParticleSystem;
class SpriteRenderer;

struct PlayerAccessoryHat {
    EPlayerAccessoryHat itemType = EPlayerAccessoryHat::Invalid;
    Ref<Object> itemObject;
};

// Puts a hat on a bird: the one that the player wears, or one to try on. The template "bird_with_hat" has it set up.
class PlayerAccessories : public Component {
public:
    Ref<Object> parentHatAccessory;
    bool isSoloHappy = true;     // else the hats droop
    bool isAutoShowHat = false;  // the one that is worn, also when that changes
    bool isHatGlowEffect = true;
    SortingLayer sortingLayer;  // of hats and glows
    int sortingOrderHat = 0, sortingOrderHatGlow = 0;
    // Parts of the bird that a hat may hide or lie behind; each may be left out. Every hat hides the crest.
    std::vector<Ref<SpriteRenderer>> soloWings;
    Ref<SpriteRenderer> soloWing, soloHand, soloCrest;

    void Init();               // makes the hats, once
    void UpdateAccessories();  // shows the one that is worn
    void EnableAccessoryHat(EPlayerAccessoryHat itemType);
    const std::vector<PlayerAccessoryHat>& HatAccessories() const { return m_HatAccessories; }

    void InitEffects();  // the operations below do nothing before it
    void UpdateHatGlowParticleSize();
    void SetHatGlowSortingOrder(int offset);
    void PlayActiveHatEffect() { PlayHatEffects(); }  // only one hat is ever shown
    void PlayHatEffects();
    void StopHatEffects();

protected:
    void OnStart() override { Init(); }
    void OnFrame() override;

private:
    void CreateAccessory(EPlayerAccessoryHat itemType);
    void UpdateCharacterLayers(EPlayerAccessoryHat itemType);

    std::vector<PlayerAccessoryHat> m_HatAccessories;
    std::vector<Ref<ParticleSystem>> m_HatGlows;
    EPlayerAccessoryHat m_Worn = EPlayerAccessoryHat::Invalid;  // when it last looked
    int m_SortingOrderSoloWingDefault = 0, m_SortingOrderSoloHandDefault = 0;
    bool m_IsInitialized = false, m_IsEffectsReady = false;
};
