/*
 * Lists the fields of three tuners and settles the interface scale on first request.
 */
#include "game/core/context/area_tuners.h"

COMPONENT(TunerScale, Component, scaleUi)
COMPONENT(TunerMap, Component, levelMarkerDistance, signpostConcertUnlockLevelMax, musicianForcedDepthOffset)
COMPONENT(TunerSequencer, Component, trackVolumeDefault, colorGridOutsideArea, colorGridBackground, gridLineCameraSizeMax_Phone,
          gridLineCameraSizeMax_Tablet, gridLineCameraSizeMax_BarLineOffset, trackCameraDefaultSize, trackZoomMax)

float TunerScale::MyScaleUiValue() {
    // Later calls return this stored value even if scaleUi or the screen's shape has changed
    // since.
    if (!m_MyScaleUiValue) m_MyScaleUiValue = scaleUi.Current();
    return *m_MyScaleUiValue;
}
