/*
 * Instantiates the animal for an instrument below the owner, and then puts a world's outfit on it.
 * SetInstrumentObject has to run before SetCharacterAssets, because Wear finds the slots by name
 * among the renderers that exist at that moment, and a new body comes undressed. Body and
 * SetPositionByHair depend on that body as well.
 */
#include "game/concert/band/npc_accessories.h"

#include "engine/data/content.h"
#include "engine/data/unicode.h"
#include "engine/drawing/sprite.h"
#include "engine/drawing/sprite_renderer.h"
#include "game/music/instruments/instrument_data.h"

RECORD(NpcOutfit, worldType, hair, cuff, glasses, wing, wingColor)
COMPONENT(NpcAccessories, Component, outfits, headScale, glassesShare, isWings)

namespace {
std::string AnimalOf(const InstrumentData& instrument) { return Join("musicians/", Unicode::Lower(instrument.instrumentID)); }

// One without an animal of its own is played like the first instrument of its kind.
const InstrumentData& PlayedLike(const InstrumentData& instrument) {
    const auto hasAnimal = [](const InstrumentData& data) {
        return Content::Locate(Join("templates/", AnimalOf(data), ".json")).has_value();
    };
    if (hasAnimal(instrument)) return instrument;
    // The result is dereferenced unchecked, so each kind of musician needs at least one instrument
    // that has a template of its own.
    return *std::ranges::find_if(InstrumentData::All(), [&](const InstrumentData& other) {
        return other.musician == instrument.musician && hasAnimal(other);
    });
}
}  // namespace

void NpcAccessories::SetInstrumentObject(std::string_view instrumentId) {
    if (m_Body) m_Body->Destroy();
    const InstrumentData &instrument = InstrumentData::Of(instrumentId), &model = PlayedLike(instrument);
    m_Body = Instantiate(AnimalOf(model), {&Owner()});
    m_Body->DeepChild("Head")->SetLocalScale({headScale, headScale, 1});
    // The two are compared by address: PlayedLike returns the very same record when the instrument
    // has its own animal. A borrowed animal holds its own instrument, so the picture is exchanged,
    // except for the Special category.
    const bool isBorrowed = &model != &instrument && instrument.instrumentCategory != EInstrumentCategory::Special;
    if (isBorrowed)
        m_Body->DeepChild("Instrument")->Get<SpriteRenderer>()->sprite = Asset<Sprite>::Load(Join("band/", instrumentId));
}

void NpcAccessories::SetCharacterAssets(EWorldType world) {
    // MaxCount stands for no world in particular and gets the Natural outfit. A world without an
    // entry leaves the body as it was instantiated.
    const auto outfit =
        std::ranges::find(outfits, world == EWorldType::MaxCount ? EWorldType::Natural : world, &NpcOutfit::worldType);
    if (outfit == outfits.end()) return;
    Wear("Hair", outfit->hair);
    Wear("Cuff", outfit->cuff);
    // Drawn anew at each dressing: with a share of 0.25, a draw of 0.1 gives glasses and one of
    // 0.6 an empty sprite, which switches the slot off.
    Wear("Glasses", glassesShare > 0 && Random::Float() < glassesShare ? outfit->glasses : Asset<Sprite>());
    Wear("Wing", isWings ? outfit->wing : Asset<Sprite>(), outfit->wingColor);
}

void NpcAccessories::SetPositionByHair(Object& object, Vector2 offset) const {
    object.SetPositionXY(Owner().DeepChild("Hair")->Position().XY() + offset);
}

// A slot is a renderer of that name, of which there may be two. The colour is the material's: the animator owns the other.
void NpcAccessories::Wear(std::string_view slot, const Asset<Sprite>& sprite, Color color) const {
    for (SpriteRenderer* part : Owner().GetAllInChildren<SpriteRenderer>(EFind::AlsoInactive)) {
        // The number is split off the name, so that numbered twins both match one slot.
        if (SplitNumber(part->Owner().Name()).first != slot) continue;
        part->sprite = sprite;
        part->material.color = color;
        part->SetOn(!!sprite);
    }
}
