/*
 * Dresses a bird made of images in one hat. FollowSave runs on enabling and on each frame, takes
 * the hat tried on or else the saved one, and touches the images only when that differs from
 * m_Shown.
 */
#include "game/ui/widgets/portrait_hat.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "game/core/assets/cache_player_accessories.h"
#include "game/core/save/save_manager.h"

COMPONENT(PortraitHat, Component, hat, crest, wing, figure, scaleBare, scaleWithHat, isSoloHappy)

void PortraitHat::TryOn(EPlayerAccessoryHat hatType) {
    m_TriedOn = hatType;
    FollowSave();
}

void PortraitHat::FollowSave() {
    const CachePlayerAccessories* hats = CachePlayerAccessories::Instance();
    // Leaves before m_Shown is written, so a later frame tries again.
    if (!hats) return;
    const EPlayerAccessoryHat worn = m_TriedOn.value_or(SaveManager::Instance()->PlayerHatType());
    // m_Shown starts empty, so the first pass always dresses the bird, even for no hat.
    if (std::exchange(m_Shown, worn) == worn) return;

    const Asset<Sprite> sprite = isSoloHappy ? hats->GetSpriteHat_SoloHappy(worn) : hats->GetSpriteHat_SoloSad(worn);
    const bool isBare = !sprite;
    hat->SetSprite(sprite);
    hat->SetOn(!isBare);
    crest->SetOn(isBare);
    wing->SetOn(isBare || hats->IsSoloWings(worn));
    const float scale = isBare ? scaleBare : scaleWithHat;
    for (const Ref<Object>& part : figure) part->SetLocalScale({scale, scale, 1});
}
