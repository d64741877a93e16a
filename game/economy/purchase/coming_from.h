#pragma once

// Where the way back from the missing-currency pop-up and the coin shop leads.
enum class EComingFrom {
    None,      // to the purchase that waits, if any
    CoinShop,  // nowhere: it has stayed open
    SongSelection,
    LostHeartsPopUp,
};

void ReturnTo(EComingFrom origin);
