#pragma once

#include "engine/objects/component.h"

class PaperButton;
class Slider;

// Shows the song's tempo, and opens a slider for it that closes by itself.
class SequencerTempoButton : public Component {
public:
    Ref<PaperButton> button;
    Ref<Object> panel;
    Ref<Slider> tempoSlider;

    void OnClick();
    void Hide() { panel->SetActive(false); }
    void RefreshSliderValue();  // from the song

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    float m_AutoHideTimer = 0;
};
