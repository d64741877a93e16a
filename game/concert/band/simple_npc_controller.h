#pragma once

#include "engine/objects/component.h"
#include "game/types/instrument_type.h"
#include "game/types/music_types.h"

class Musician;

struct NpcOffset {
    EInstrumentType instrument = EInstrumentType::Max;  // Max: the size of all that have none of their own
    Vector2 offset;
    Vector3 rotation;  // degrees
    float npcScale = 0, objectHeight = 0;
};

// Sizes and places a musician of a pop-up for its instrument; it waves when it comes into sight. Each reference may be none.
class SimpleNpcController : public Component {
public:
    Ref<Object> characterParentContent, characterContainer;  // the first is scaled, the second moved and turned
    std::vector<NpcOffset> characterOffset;
    Ref<Musician> musician;

    void SetupCharacter(EWorldType genre, std::string_view instrumentId);
    void SetCharacterOffset(std::string_view instrumentId);
    void SetOffset(const NpcOffset& offsetData);
    float GetObjectHeight() const { return m_ObjectHeight; }

protected:
    void OnEnable() override { Greet(); }

private:
    Routine Greet();
    NpcOffset SizeOf(EInstrumentType instrument) const;

    float m_ObjectHeight = 0;
};
