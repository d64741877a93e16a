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

// Shows an overlay for as long as it lives, also if the routine that waits behind it is stopped:
//     const Shown<ServerConnectorPopUp> overlay;
template <class Overlay>
class [[nodiscard]] Shown {
public:
    explicit Shown(auto... how) { Overlay::Instance()->Show(how...); }
    Shown(const Shown&) = delete;
    ~Shown() {
        if (const auto overlay = Overlay::Instance()) overlay->Hide();
    }
};
