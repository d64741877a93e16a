#include "game/core/context/area_tuners.h"

COMPONENT(TunerScale, Component, scaleUi)
COMPONENT(TunerMap, Component, levelMarkerDistance, signpostConcertUnlockLevelMax, musicianForcedDepthOffset)
COMPONENT(TunerSequencer, Component, trackVolumeDefault, colorMainScreenBackground, colorGridOutsideArea, colorGridBackground,
          colorGridRowHighlight, gridLineCameraSizeMax_Phone, gridLineCameraSizeMax_Tablet, gridLineCameraSizeMax_BarLineOffset,
          trackCameraDefaultSize, trackZoomMax, barNumberFontSize, barNumberOffsetY)

float TunerScale::MyScaleUiValue() {
    if (!m_MyScaleUiValue) m_MyScaleUiValue = scaleUi.Current();
    return *m_MyScaleUiValue;
}
