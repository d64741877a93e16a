#pragma once

#include "engine/objects/component.h"
#include "game/types/economy_types.h"

class Sprite;

struct PlayerAccessoryHatPrefab {
    std::string name;
    std::string pathPrefab, pathPrefab_SoloSad;  // templates: the hat of a happy bird, and of a sad one
    EPlayerAccessoryHat itemType = EPlayerAccessoryHat::Invalid;
    bool isSoloWings = false;                                   // the wings show with it
    bool isSoloWingInFront = false, isSoloHandInFront = false;  // of the hat
};

// Makes the bird's hats. A hat that isn't listed gives none and false.
class CachePlayerAccessories : public SingletonComponent<CachePlayerAccessories> {
public:
    std::vector<PlayerAccessoryHatPrefab> prefabHats;

    Object* GetHatObject_SoloHappy(EPlayerAccessoryHat itemType) const;  // a new one with each call
    Object* GetHatObject_SoloSad(EPlayerAccessoryHat itemType) const;
    Asset<Sprite> GetSpriteHat_SoloHappy(EPlayerAccessoryHat hatType) const;
    Asset<Sprite> GetSpriteHat_SoloSad(EPlayerAccessoryHat hatType) const;

    bool IsSoloWings(EPlayerAccessoryHat itemType) const { return Entry(itemType).isSoloWings; }
    bool IsSoloWingInFront(EPlayerAccessoryHat itemType) const { return Entry(itemType).isSoloWingInFront; }
    bool IsSoloHandInFront(EPlayerAccessoryHat itemType) const { return Entry(itemType).isSoloHandInFront; }

private:
    const PlayerAccessoryHatPrefab& Entry(EPlayerAccessoryHat itemType) const;
};
