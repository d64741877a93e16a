#include "game/ui/popups/fader_taps.h"

#include <vector>

namespace {
std::vector<const FaderTap*>& Rows() {
    static std::vector<const FaderTap*> rows;
    return rows;
}
}  // namespace

FaderTapRow::FaderTapRow(const FaderTap& tap) : m_Tap(tap) { Rows().push_back(&m_Tap); }

FaderTapRow::~FaderTapRow() { std::erase(Rows(), &m_Tap); }

void FaderTapRow::CloseTopmost() {
    const FaderTap* topmost = nullptr;
    for (const FaderTap* row : Rows()) {
        if ((!topmost || row->place < topmost->place) && row->isOpen()) topmost = row;
    }
    if (topmost) topmost->close();
}
