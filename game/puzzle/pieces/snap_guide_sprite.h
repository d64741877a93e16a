#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

// Tints a slot's outline: by the world, and while it is the one to solve.
class SnapGuideSprite : public Component {
public:
    Color colorRed, colorWhite;
    std::vector<EWorldType> worldRedColor, worldWhiteColor;  // in any other world it keeps its own colour
    Color currentOnRed{1, 23 / 255.f, 58 / 255.f}, currentOnOthers{0, 250 / 255.f, 114 / 255.f};

    void SetToGreen();
    void SetInitialGridColor();

protected:
    void OnCreate() override;

private:
    Color m_InitialColor;
    bool m_IsRed = false;
};
