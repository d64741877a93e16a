#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

// Colours the sky on its object: its SkyRings from the sun outwards, or its sprite from the bottom to the top.
class GradientSky : public TimedBehaviour {
public:
    void SetColor(Color colorTop, Color colorBottom) { SetColors({colorBottom, colorTop}); }
    void FadeToColor(Color colorTop, Color colorBottom, float duration) { FadeToColors({colorBottom, colorTop}, duration); }
    // Any number, bottom first; they are spread evenly.
    void SetColors(std::vector<Color> colors);
    void FadeToColors(std::vector<Color> colors, float duration);  // from what it shows now

    Color TopColor() const { return m_Colors.back(); }
    Color BottomColor() const { return m_Colors.front(); }
    Color MiddleColor() const;

protected:
    void OnCreate() override;
    void Apply() override;

private:
    void Paint() const;

    std::vector<Color> m_Colors{Color::White()}, m_StartColors, m_EndColors;
};
