/*
 * Paints a disc in the colour of a world and lays an instrument's picture on it, tilted and
 * enlarged if the instrument has a neck. The tilt goes on the picture's parent and the sway on the
 * picture itself, so neither rotation overwrites the other.
 */
#include "game/library/screen/genre_disc.h"

#include <numbers>

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/music/instruments/instrument_manager.h"

COMPONENT(GenreDisc, Component, imageDisc, imageInstrument, colorWorld, instrumentOfWorld)

namespace {
constexpr float SwayDegrees = 10;
constexpr float NeckDegrees = 55, NeckScale = 1.35f;  // lying, a guitar would be tiny
}  // namespace

void GenreDisc::Show(EWorldType world, std::string_view instrumentName) {
    // A world beyond the end of colorWorld takes entry 0 instead of making at() throw.
    const size_t index = size_t(world) < colorWorld.size() ? size_t(world) : 0;
    if (instrumentName.empty()) instrumentName = instrumentOfWorld.at(index);
    imageDisc->color = colorWorld.at(index);
    ShowInstrument(*imageInstrument, instrumentName);
}

void GenreDisc::ShowInstrument(Image& image, std::string_view instrumentName) {
    image.SetSprite(ShopItemUtils::GetInstrumentSprite(instrumentName));
    const EInstrumentCategory category = InstrumentManager::GetInstrumentCategory(instrumentName);
    const bool hasNeck = category == EInstrumentCategory::Guitars || category == EInstrumentCategory::Bass;
    const float scale = hasNeck ? NeckScale : 1;
    Object& pose = *image.Owner().Parent();
    pose.SetLocalAngle(hasNeck ? NeckDegrees : 0);
    pose.SetLocalScale({scale, scale, 1});
}

void GenreDisc::Sway(float beats) {
    // A full swing lasts two beats: 10 degrees at beat 0.5, 0 at 1, -10 at 1.5.
    imageInstrument->Owner().SetLocalAngle(SwayDegrees * std::sin(beats * std::numbers::pi_v<float>));
}
