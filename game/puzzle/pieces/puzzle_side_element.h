#pragma once

#include "engine/objects/component.h"
#include "game/types/piece_types.h"

// Pins a piece of scenery to borders of the screen. On an axis without one it lies on its parent.
class PuzzleSideElement : public Component {
public:
    EScreenBorder screenBorderX = EScreenBorder::Invalid, screenBorderY = EScreenBorder::Invalid;
    bool isSingleUpdate = false;  // it follows them only for its first `singleUpdateCount` frames
    int singleUpdateCount = 4;

    void Init();
    void UpdatePosition();

protected:
    void OnLateFrame() override;

private:
    int m_Updates = 0;
    bool m_Initialized = false;
};
