#pragma once

#include "game/music/song/tempo_button.h"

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

class PerformanceTempoButton : public SingletonComponent<PerformanceTempoButton, TempoButton> {
protected:
    void ReportOpening() override;
    void RefreshTempo(float tempo) override;
};

// Takes the song into the composer; a pack only once it is completed.
class PerformanceExportSong : public SingletonComponent<PerformanceExportSong> {
public:
    void Refresh();
    void OnClick();
};
