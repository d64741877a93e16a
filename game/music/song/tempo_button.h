#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

class PaperButton;
class Slider;

// Shows the song's tempo, and opens a slider for it, which goes again when it is left alone.
class TempoButton : public TimedBehaviour {
public:
    Ref<PaperButton> face;
    Ref<Object> parentSlider;
    Ref<Object> catcher;  // lies over what a tap beside the open slider would change, and closes it in place of that
    Ref<Slider> tempoSlider;

    void OnClick();
    void Hide();                // unless a finger holds the slider
    void RefreshSliderValue();  // from the song

protected:
    void OnCreate() override;
    void OnFinished() override { Hide(); }

    virtual void ReportOpening() = 0;
    virtual void RefreshTempo(float tempo) = 0;  // that the player has chosen: of the song, and of all that plays it

private:
    void Show(bool isShown);
    void ResetAutoHide();
};
