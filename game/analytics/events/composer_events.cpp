/*
 * Holds the composer's shared senders for notes and searches.
 */
#include "game/analytics/events/composer_events.h"

namespace {
// One step is a sixteenth, so 4 steps reach the default, 1/4.
const char* LengthText(int steps) {
    switch (steps) {
        case 1: return "1/16";
        case 2: return "1/8";
        default: return "1/4";
    }
}
}  // namespace

void ComposerEvents::SendNote(Text name, Text instrument, Text note, int steps) {
    Send(name, {{"Instrument", instrument}, {"Note", note}, {"Length", LengthText(steps)}});
}

void ComposerEvents::SendSearch(Text name, Text parameter, Text input) {
    // An empty search sends nothing.
    if (!input.empty()) Send(name, {{parameter, input}});
}
