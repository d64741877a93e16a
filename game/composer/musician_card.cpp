/*
 * Dresses a track's card for an instrument: the colour and head of its musician, and an icon drawn
 * for either the editor or the track panel.
 */
#include "game/composer/musician_card.h"

#include "engine/interface/image.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/music/instruments/instrument_manager.h"

RECORD(MusicianCard::Musician, color, head)
COMPONENT(MusicianCard, Component, musicians, imageCard, iconInstrument, parentHead, isInEditor)

void MusicianCard::Show(const std::string& instrumentName) {
    // The exchange stores the new name and hands back the old, so a repeated name leaves the head
    // standing instead of building it again.
    if (std::exchange(m_InstrumentName, instrumentName) == instrumentName) return;
    // Throws for an instrument type without an entry in musicians.
    const Musician& musician = musicians.at(InstrumentManager::GetNpcInstrumentType(instrumentName));
    imageCard->color = musician.color;
    if (m_Head) m_Head->Destroy();
    m_Head = &Instantiate(*musician.head, {.parent = parentHead});
    if (isInEditor) return ShopItemUtils::ShowSequencerTrackEditorIcon(instrumentName, *iconInstrument);
    ShopItemUtils::ShowSequencerTrackPanelIcon(instrumentName, *iconInstrument);
}
