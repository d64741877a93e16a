/*
 * Bends a line of text along a curve by moving and turning the corners of its letters. The start
 * fixes how strong the bend is, and from then on each late frame compares the layout's version and
 * the curve with those of the last bend. Only a difference causes the work to be done again.
 */
#include "game/ui/behaviours/warp_text_effect.h"

#include "engine/data/unicode.h"
#include "engine/interface/text.h"
#include "game/core/context/tuner.h"

COMPONENT(WarpTextEffect, Component, autoWarp, vertexCurve, StartWarpText, StopWarpText)

constexpr float SlopeStep = 0.0001f;  // a share of the text's width

void WarpTextEffect::OnStart() {
    const auto text = Get<Lettering>();
    SetOn(text && autoWarp);
    if (!text) return;
    const Tuner& tuner = *Tuner::Instance();
    const float increment = Get<Text>() ? tuner.canvasTextCurveScaleIncrement : tuner.worldTextCurveScaleIncrement;
    // The height grows with the number of characters, so a long text arches higher than a short
    // one.
    m_CurveScaleValue = increment * Unicode::Length(text->GetText());
}

// After all frames, so that a new text is never seen straight.
void WarpTextEffect::OnLateFrame() {
    const auto text = Get<Lettering>();
    if (text && (text->LayoutVersion() != m_WarpedVersion || vertexCurve != m_WarpedCurve)) Warp(*text);
}

void WarpTextEffect::StartWarpText() {
    // Also remembered in the flag, because a start that comes later sets the component on or off
    // by it.
    autoWarp = true;
    SetOn(true);
}

void WarpTextEffect::Warp(Lettering& text) {
    TextLayout& layout = text.Rebuild();
    // Read after the rebuild, so that it names the layout that is bent below.
    m_WarpedVersion = text.LayoutVersion();
    m_WarpedCurve = vertexCurve;

    const Rect bounds = layout.Bounds();
    for (Glyph& glyph : layout.Glyphs()) {
        if (!glyph.isVisible) continue;
        const Vector2 foot{(glyph.corners[0].x + glyph.corners[2].x) / 2, glyph.baseline};
        const float share = InverseLerp(bounds.min.x, bounds.max.x, foot.x);
        const float lift = vertexCurve.Evaluate(share) * m_CurveScaleValue;
        const float rise = vertexCurve.Evaluate(share + SlopeStep) * m_CurveScaleValue - lift;
        // The slope is measured over a tiny stretch: in a text 200 wide it is 0.02 long, and a
        // rise of 0.002 over it turns the letter by about 5.7 degrees.
        const Quaternion turn = Quaternion::AboutZ(std::atan2(rise, SlopeStep * bounds.Width()) * RadiansToDegrees);
        // Turns about the middle of the letter's foot on the baseline and then lifts, so each
        // letter stands on the curve.
        for (Vector2& corner : glyph.corners) corner = foot + Vector2{0, lift} + (turn * Vector3(corner - foot)).XY();
    }
}
