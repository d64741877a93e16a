#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

class Sprite;

// What the musicians of one world wear.
struct NpcOutfit {
    EWorldType worldType = EWorldType::Natural;
    Asset<Sprite> hair, cuff, glasses, wing;  // the last two may be none
    Color wingColor;
};

// Brings the animal that plays an instrument, one of "musicians/…", below its object, and dresses it.
class NpcAccessories : public Component {
public:
    std::vector<NpcOutfit> outfits;
    float headScale = 1;     // a small one needs a larger head
    float glassesShare = 0;  // of those who wear the world's glasses
    bool isWings = false;

    void SetInstrumentObject(std::string_view instrumentId);  // in place of the one before
    void SetCharacterAssets(EWorldType world);
    void SetPositionByHair(Object& object, Vector2 offset) const;
    Object& Body() const { return *m_Body; }

private:
    void Wear(std::string_view slot, const Asset<Sprite>& sprite, Color color = {}) const;

    Ref<Object> m_Body;
};
