#pragma once

#include "game/concert/keyboards/virtual_instrument_manager.h"

class Sprite;

struct DrumPadPictures {
    std::string instrument;
    std::vector<Asset<Sprite>> pictures;  // of what each pad strikes
};

// A pad for each sound of a drum kit, all on the screen. The white keys of a MIDI keyboard play them from middle C upwards.
class DrumKeyboardManager : public VirtualInstrumentManager {
public:
    Asset<Template> pad;
    std::vector<DrumPadPictures> kits;

protected:
    std::vector<VirtualInstrumentKey> CreateKeys() override;
    const Template& LookOf(const VirtualInstrumentKey&) const override { return *pad; }
    void Decorate(const VirtualInstrumentKey& key, int index) override;
    Note KeyOfMidiNote(Note note) const override;
};
