/*
 * Fills a card with the sprite and the shop name found under one instrument name; a tap calls
 * OnPlay on the song pop-up and passes nothing about the instrument.
 */
#include "game/economy/instruments/free_instrument_item.h"

#include "engine/drawing/sprite.h"
#include "engine/interface/image.h"
#include "engine/interface/text.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/library/packs/select_first_song_pop_up.h"

COMPONENT(FreeInstrumentItem, Component, imageIcon, textName, OnClick)

void FreeInstrumentItem::InitInstrumentItem(std::string_view instrumentName) {
    imageIcon->SetSprite(ShopItemUtils::GetInstrumentSprite(instrumentName));
    textName->SetText(ShopItemUtils::GetInstrumentShopName(instrumentName));
}

void FreeInstrumentItem::OnClick() { SelectFirstSongPopUp::Instance()->OnPlay(); }
