#pragma once

#include "game/keyboards/virtual_instrument_manager.h"

// A pad for each sound of a drum kit, all on the screen. The white keys of a MIDI keyboard play them from middle C upwards.
class DrumKeyboardManager : public VirtualInstrumentManager {
protected:
    std::vector<VirtualInstrumentKey> CreateKeys() override;
    const Template& LookOf(const VirtualInstrumentKey&) const override;
    void Decorate(const VirtualInstrumentKey& key, int index) override;
    Note KeyOfMidiNote(Note note) const override;
    bool RingsOut() const override { return true; }
};
