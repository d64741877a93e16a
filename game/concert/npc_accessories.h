#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

// Puts instruments into a musician's hands. For now each musician is drawn with its own.
class NpcAccessories : public Component {
public:
    virtual void SetCharacterAssets(EWorldType) {}
    virtual void SetInstrumentObject(std::string_view /*instrumentId*/) {}
    virtual void SetPositionByHair(Object& /*object*/, Vector2 /*offset*/) {}  // above the head, once it is dressed
};
