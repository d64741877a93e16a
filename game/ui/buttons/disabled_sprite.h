#pragma once

#include "game/ui/behaviours/curve_timer.h"
#include "game/ui/behaviours/tintable.h"

class Image;

// Fades all images, sprites and texts on and below its object between two colours: "in" is towards `colorEnabled`.
// It knows those that were active when it was created.
class DisabledSprite : public CurveTimer {
public:
    Color colorDisabled{1, 1, 1, 0.59f}, colorEnabled;

    virtual void ShowEnabled(bool enable);  // at once
    void DisableColor() { UpdateColor(colorDisabled); }
    void UpdateColor(Color color);
    void EnableSprites(bool enable);

protected:
    void OnCreate() override;
    void Apply() override;

    virtual void Show(float enabledShare) { UpdateColor(Lerp(colorDisabled, colorEnabled, enabledShare)); }

private:
    std::vector<Tintable> m_Parts;
};

// Switches the Button on its object, and fades one overlay instead. Mind that the colours are the overlay's: it has
// `colorEnabled` while the button is off, and `colorDisabled` while the button works.
class DisabledButton : public DisabledSprite {
public:
    Ref<Image> imageDisabled;

    void SetFadeIn() override;
    void SetFadeOut() override;
    void ShowEnabled(bool enable) override;

protected:
    void Show(float enabledShare) override;
};
