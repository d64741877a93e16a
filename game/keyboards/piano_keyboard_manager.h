#pragma once

#include "game/keyboards/virtual_instrument_manager.h"

class PianoKeyboardHorizontalScroller;

// Six octaves, of which the scale's keys sound. Each bears its colour and sign, and the key notes their names.
class PianoKeyboardManager : public VirtualInstrumentManager {
public:
    int totalAmountOfOctaves = 6;
    float blackKeyWidthMultiplier = 0.75f, blackKeyHeightMultiplier = 0.46f;

    int TotalWhiteKeyCount() const;
    PianoKeyboardHorizontalScroller& Scroller() const;  // on the same object

protected:
    void OnCreate() override;

    std::vector<VirtualInstrumentKey> CreateKeys() override;
    const Template& LookOf(const VirtualInstrumentKey& key) const override;
    void Decorate(const VirtualInstrumentKey& key, int index) override;
    void FocusOn(Note note) override;
    float FirstKeyInView() const override;
    bool IsCutByNextKey() const override { return true; }
};
