#pragma once

#include "game/keyboards/keyboard_host.h"

// The keyboard in the concert: the band plays on above it, and what the player plays flies up from the keys.
class ConcertKeyboardHost : public KeyboardHost {
public:
    void OnShow(const KeyboardSlide& slide) override;
    void OnHide(const KeyboardSlide& slide) override;

    float Tempo() const override;
    void FadeOutKeyNotes(const std::string& instrument) override;
    void OnKeySounds(const VirtualInstrumentKey& key, bool isEffects) override;

    void SendOpenEvent() override;
    void SendCloseEvent() override;
    void SendKeyEvent(const VirtualInstrumentKey& key, const std::string& instrument) override;
};
