/*
 * Closes the open pop-up with the lowest place in the table, if any.
 */
#include "game/ui/popups/fader_taps.h"

void FaderTapRow::CloseTopmost() {
    const FaderTap* topmost = nullptr;
    for (const FaderTap* row : All()) {
        if ((!topmost || row->place < topmost->place) && row->isOpen()) topmost = row;
    }
    if (topmost) topmost->close();
}
