#pragma once

#include "engine/drawing/text/lettering.h"
#include "engine/interface/graphic.h"

// Lettering in its rectangle; without one it is aligned on its object's position. A RectMask above it clips it.
class Text : public Graphic, public Lettering {
public:
    Text() { blocksTouches = false; }

protected:
    void Paint(Batch& batch, float alpha) override;
    Rect TextBox() const override { return LocalRect(); }
    void OnTextChanged() override;

private:
    friend Declaration<Text>;
};
