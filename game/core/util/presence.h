#pragma once

// "One of these exists and is open", for pop-ups and screens, whose Instance() may be none:
//     if (IsAnyOpen<LostHeartsPopUp, CoinShopPopUp>()) return;

template <class... PopUps>
bool IsAnyOpen() {
    return ((PopUps::Instance() && PopUps::Instance()->IsOpen()) || ...);
}

// Open, or still closing.
template <class... PopUps>
bool IsAnyShowing() {
    return ((PopUps::Instance() && PopUps::Instance()->IsShowing()) || ...);
}

template <class... Screens>
bool IsAnyActive() {
    return ((Screens::Instance() && Screens::Instance()->IsActive()) || ...);
}
