#include "game/concert/band/npc_accessories.h"

#include "engine/data/unicode.h"
#include "engine/drawing/animation/animator.h"
#include "engine/drawing/sprite.h"
#include "engine/drawing/sprite_renderer.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/types/instrument_type.h"

RECORD(NpcOutfit, worldType, hair, cuff, glasses, wing, wingColor)
COMPONENT(NpcAccessories, Component, outfits, headScale, glassesShare, isWings)

namespace {
constexpr EInstrumentType LastDrawn = EInstrumentType::Synth_Lead_1, ForAllOthers = EInstrumentType::Misc_Marimba;
}  // namespace

void NpcAccessories::SetInstrumentObject(std::string_view instrumentId) {
    if (m_Body) m_Body->Destroy();
    const EInstrumentType type = InstrumentManager::GetInstrumentType(instrumentId);
    m_Body = Instantiate(Join("musicians/", Unicode::Lower(Enum::Name(type <= LastDrawn ? type : ForAllOthers))), {&Owner()});
    m_Body->DeepChild("Head")->SetLocalScale({headScale, headScale, 1});
    m_Body->Get<Animator>()->Play("idle", Random::Float());
}

void NpcAccessories::SetCharacterAssets(EWorldType world) {
    const auto outfit =
        std::ranges::find(outfits, world == EWorldType::MaxCount ? EWorldType::Natural : world, &NpcOutfit::worldType);
    if (outfit == outfits.end()) return;
    Wear("Hair", outfit->hair);
    Wear("Cuff", outfit->cuff);
    Wear("Glasses", glassesShare > 0 && Random::Float() < glassesShare ? outfit->glasses : Asset<Sprite>());
    Wear("Wing", isWings ? outfit->wing : Asset<Sprite>(), outfit->wingColor);
}

void NpcAccessories::SetPositionByHair(Object& object, Vector2 offset) const {
    object.SetPositionXY(Owner().DeepChild("Hair")->Position().XY() + offset);
}

// A slot is a renderer of that name, of which there may be two. The colour is the material's: the animator owns the other.
void NpcAccessories::Wear(std::string_view slot, const Asset<Sprite>& sprite, Color color) const {
    for (SpriteRenderer* part : Owner().GetAllInChildren<SpriteRenderer>(EFind::AlsoInactive)) {
        if (SplitNumber(part->Owner().Name()).first != slot) continue;
        part->sprite = sprite;
        part->material.color = color;
        part->SetOn(!!sprite);
    }
}
