#pragma once

#include "engine/objects/component.h"
#include "game/core/util/per_aspect.h"
#include "game/types/music_types.h"

enum class EInstrumentType;

class TunerScale : public SingletonComponent<TunerScale> {
public:
    PerAspect<float> scaleUi{1, 1, 1, 0.8f, 0.7428572f};

    float MyScaleUiValue();  // for the screen on which it was first asked

private:
    std::optional<float> m_MyScaleUiValue;
};

class TunerMap : public SingletonComponent<TunerMap> {
public:
    float levelMarkerDistance = 4.8f;       // on a straight path
    int signpostConcertUnlockLevelMax = 3;  // the concert opens half-way, but after this level at the latest
    int musicianForcedDepthOffset = -800;   // on the draw order of a map's musicians
};

class TunerSequencer : public SingletonComponent<TunerSequencer> {
public:
    float trackVolumeDefault = 0.8f;  // of a track made from a practice run
    Color colorGridOutsideArea, colorGridBackground;
    float gridLineCameraSizeMax_Phone = 7, gridLineCameraSizeMax_Tablet = 12;  // step lines hide above this camera size,
    float gridLineCameraSizeMax_BarLineOffset = 1.5f;                          // bar lines so much later
    float trackCameraDefaultSize = 5;
    std::map<EInstrumentType, PerAspect<float>> trackZoomMax;  // largest camera size; without one the grid finds its own
};
