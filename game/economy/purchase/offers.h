#pragma once

#include "game/economy/purchase/purchase_pop_up.h"

class SongItem;

Offer SongPackOffer(SongItem& songItem);  // in the item's difficulty and mode; leads on to the pack's choice of modes
Offer SequencerTracksOffer();

// The composer's way to its further tracks: it stops playing, and the offer shows.
void ShowSequencerTracksOffer();
