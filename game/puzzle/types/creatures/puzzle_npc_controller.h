#pragma once

#include "engine/objects/component.h"
#include "game/types/instrument_type.h"
#include "game/types/music_types.h"

class NpcAccessories;

enum class ENpcType { Dictation, Interval };

// Which musician plays an instrument in a kind of puzzle.
struct PuzzleNpcData {
    ENpcInstrument instrument = ENpcInstrument::Marimba;
    ENpcType type = ENpcType::Dictation;
    std::string path;  // of its template
};

// The base of every character that holds an instrument, in a puzzle.
class PuzzleNpcController : public Component {
public:
    // How the body stands with one instrument.
    struct NpcOffset {
        EInstrumentType instrument = EInstrumentType::Max;
        Vector2 offset;
        Vector3 rotation;  // degrees, in the world
    };

    Ref<Object> parentBubbleTop, parentBubbleBottom;  // where speech bubbles stand
    Ref<Object> parentBubbleTop_UprightBass, parentBubbleBottom_UprightBass;
    Ref<Object> characterContainer;  // carries the body
    std::vector<NpcOffset> characterOffset;
    Ref<NpcAccessories> npcAccessories;  // may be none

    void SetupCharacter();  // dressed for the world, and posed for the puzzle's instrument
    void SetCharacterOffset(std::string_view instrumentId);
};
