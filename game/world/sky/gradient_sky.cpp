/*
 * Keeps a list of sky colours, bottom first, and paints it on the rings or the sprite of its
 * object. A fade holds a start and an end list, between which Apply blends on each step before it
 * paints. The painted list is also what a new fade starts from, so it can begin in the middle of
 * another.
 */
#include "game/world/sky/gradient_sky.h"

#include "engine/drawing/sprite_renderer.h"
#include "game/world/scenery/sheets.h"

COMPONENT(GradientSky, TimedBehaviour)

namespace {
Color ColorAt(const std::vector<Color>& colors, float share) {
    // Of 3 colours, a share of 0.75 gives place 1.5, halfway between the last two. At a share of 1
    // there is no colour above, hence the limit below.
    const float place = share * (colors.size() - 1);
    const auto below = static_cast<size_t>(place);
    return Lerp(colors.at(below), colors.at(std::min(below + 1, colors.size() - 1)), place - below);
}

std::vector<Color> Spread(const std::vector<Color>& colors, size_t count) {
    if (colors.size() == count) return colors;
    std::vector<Color> spread;
    // The divisor is at least 1, so that a count of 1 takes the first colour instead of dividing
    // by zero.
    for (size_t index = 0; index < count; ++index) spread.push_back(ColorAt(colors, index / std::max(count - 1.f, 1.f)));
    return spread;
}
}  // namespace

void GradientSky::OnCreate() {
    if (const auto rings = Get<SkyRings>(); rings && !rings->colors.empty()) m_Colors = rings->colors;
    if (const auto quad = Get<SpriteRenderer>()) m_Colors = {quad->bottomColor.value_or(quad->color), quad->color};
}

void GradientSky::Apply() {
    for (size_t index = 0; index < m_Colors.size(); ++index) {
        m_Colors[index] = Lerp(m_StartColors[index], m_EndColors[index], m_Timer.Share());
    }
    if (!IsActive()) m_Colors = m_EndColors;
    Paint();
}

void GradientSky::SetColors(std::vector<Color> colors) {
    if (colors.empty()) return;
    // A fade that went on would paint over the new colours.
    Deactivate();
    m_Colors = std::move(colors);
    Paint();
}

void GradientSky::FadeToColors(std::vector<Color> colors, float duration) {
    if (colors.empty()) return;
    const size_t count = std::max(colors.size(), m_Colors.size());
    // All three lists get the same length, since Apply uses one index for them: 2 colours that
    // fade to 4 are first spread to 4.
    m_Colors = m_StartColors = Spread(m_Colors, count);
    m_EndColors = Spread(colors, count);
    Run(duration);
}

Color GradientSky::MiddleColor() const { return ColorAt(m_Colors, 0.5f); }

void GradientSky::Paint() const {
    // One more than the rings, for the sky behind them.
    if (const auto rings = Get<SkyRings>()) rings->colors = Spread(m_Colors, rings->scales.size() + 1);
    const auto quad = Get<SpriteRenderer>();
    if (!quad) return;
    quad->color = TopColor();
    quad->bottomColor = BottomColor();
}
