#pragma once

#include "game/keyboards/virtual_instrument_top_panel.h"

class Image;
class SingleScale;
class Slider;

// The concert's bar also has the volume of the player's instrument, and the way to another.
class ConcertInstrumentTopPanel : public VirtualInstrumentTopPanel {
public:
    Ref<SingleScale> scalerMixerPanel;
    Ref<Slider> mixerVolumeSlider;
    Ref<Image> imageInstrument;

    using VirtualInstrumentTopPanel::RefreshContent;
    void RefreshContent(std::string_view instrumentName);
    void OnClose() override;
    void OnToggleEffects() override;
    void OnToggleKeyColors() override;
    void OnButtonMixer() { EnableMixerPanel(!m_IsMixerOpen); }
    void OnButtonInstrument();
    void SetMixerVolume(float volume);

private:
    void EnableMixerPanel(bool enable);
    Routine ChooseInstrument();

    RoutineHandle m_Choice;
    bool m_IsMixerOpen = false;
};
