#pragma once

#include "game/ui/behaviours/timed_behaviour.h"
#include "game/ui/behaviours/tintable.h"

class CanvasGroup;
class Gradient;
class Image;
class SpriteRenderer;

// Fades between two alphas, also in a paused game: "up" is in, "down" is out.
class TransparentScale : public TimedBehaviour {
public:
    // The first that is named; with none, what its own object shows.
    Ref<Gradient> objectGradient;
    Ref<Image> objectImage;
    Ref<SpriteRenderer> objectSprite;
    Ref<Object> objectText;
    Ref<CanvasGroup> objectGroup;

    float scaleDuration = 0.5f, scaleDurationUp = 0.5f, scaleDurationDown = 0.5f;
    float alphaMin = 0, alphaMax = 1;
    Curve alphaCurve, alphaUpCurve, alphaDownCurve;
    bool isSingleCurve = true;  // `alphaCurve` and `scaleDuration` for both directions
    bool isStartMinScale = false, isStartMaxScale = false;
    bool isPopUpScaler = false;  // from 0 to the Tuner's alpha, in its times
    bool isLooping = false, isAutoStart = false;

    TransparentScale() { isTimeIndependentUpdate = true; }

    void Init();
    void ScaleUp() { ScaleUp(false); }
    void ScaleUp(bool isResetScale, bool immediate = false);  // reset: from `alphaMin` instead of where it is
    void ScaleDown() { ScaleDown(false); }
    void ScaleDown(bool immediate);

    bool IsScaling() const { return IsActive(); }

protected:
    void OnStart() override { Init(); }
    void Apply() override;

private:
    Tintable TargetWithoutGradient() const;
    void Begin(bool isUp, float startAlpha, bool immediate);
    float Duration() const;

    Tintable m_Target;
    float m_StartAlpha = 0, m_EndAlpha = 0;
    bool m_Initialized = false, m_IsUp = false;
};
