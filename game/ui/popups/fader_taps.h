#pragma once

#include "game/core/util/presence.h"
#include "game/core/util/table_row.h"

// What a tap beside a pop-up may close, the topmost first.
// clang-format off
enum class EFaderTap {
    LostWifi, Message, Settings, Social, PlayerExpBarIncrease, SongPackMode, CustomSongPackMode, MySongMode,
    SignInGameCenterDisabled, ExitLevel, PuzzleSongInfo, SearchSong,
};
// clang-format on

struct FaderTap {
    EFaderTap place;
    bool (*isOpen)();
    void (*close)();

    // The usual row: of a pop-up with Instance(), IsOpen() and OnExit().
    template <class PopUp>
    static FaderTap Exiting(EFaderTap place) {
        return {place, IsAnyOpen<PopUp>, [] { PopUp::Instance()->OnExit(); }};
    }
};

// Puts a row into the table. It stands in the pop-up's own .cpp, in an unnamed namespace:
//     const FaderTapRow tapBeside(FaderTap::Exiting<SocialPopUp>(EFaderTap::Social));
// A test may keep one for a while.
class FaderTapRow : public TableRow<FaderTap> {
public:
    using TableRow::TableRow;

    static void CloseTopmost();
};
