#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

class PaperButton;
class Slider;
class Sprite;

// Starts and pauses the band, and shows which it would do.
class PerformancePlayButton : public Component {
public:
    Asset<Sprite> iconPlay, iconPause;

    void OnClick();

protected:
    void OnStart() override;

private:
    void Show(bool isPlaying);
};

// Shows the tempo, and opens a slider that goes again when it is left alone.
class PerformanceTempoButton : public SingletonComponent<PerformanceTempoButton, TimedBehaviour> {
public:
    Ref<PaperButton> face;
    Ref<Object> parentSlider;
    Ref<Slider> tempoSlider;

    void Init();  // once the song is there
    void OnClick();
    void Hide();
    void PauseAutoHide() { Deactivate(); }
    void ResetAutoHide();
    void RefreshTempo(float tempo);

protected:
    void OnFinished() override { Hide(); }

private:
    void SetTempoText(float tempo);
};

// Takes the song into the composer; a pack only once it is completed.
class PerformanceExportSong : public SingletonComponent<PerformanceExportSong> {
public:
    void Refresh();
    void OnClick();
};
