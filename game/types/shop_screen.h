#pragma once

// The pages of the library and the shop.
enum class EShopScreen {
    SongsLibrary,
    ShopMainScreen,
    ShopHats,
    ShopInstruments,
    ShopGuitar,
    ShopDrums,
    ShopKeys,
    ShopBass,
    ShopMisc,
    MaxCount
};
