#pragma once

#include "game/ui/behaviours/timed_behaviour.h"
#include "game/ui/behaviours/tintable.h"

class SpriteRenderer;

// From each enabling on: fades in, lives for a while, fades out and goes. It tints the first sprite on or below it.
class FadeInOut : public Component {
public:
    float lifetime = 60;
    float lifeTimeMin = 0, lifeTimeMax = 0;  // where both are above 0, the life is drawn between them instead
    float fadeInTime = 1, fadeOutTime = 1;
    bool destroyAfterFadeOut = true;  // false: only made inactive

    void FadeIn() { FadeIn(fadeInTime); }
    void FadeIn(float duration) { Fade(0, 1, duration); }
    void FadeOut() { FadeOutAndGo(); }

protected:
    void OnEnable() override;

private:
    Routine Fade(float from, float to, float seconds);
    Routine FadeOutAndGo();
    Routine FadeOutAfterSeconds(float seconds);
};

// Fades between `showColor` and the colour that it was placed with.
class ColorShowHide : public TimedBehaviour {
public:
    Color showColor = Color::Clear();
    float duration = 0.5f;
    bool isAutoShow = false;
    bool isEnableAlphaHide = true;  // hidden is transparent, and then not drawn at all

    void Show(bool immediate);
    virtual void Hide(bool immediate);
    bool UpdateLogic();  // false once the fade has ended
    void UpdateColor() { m_Target.SetColor(m_CurrentColor); }
    void EnableSprite(bool enable);

protected:
    void OnCreate() override { Init(); }
    void Apply() override;
    void OnFinished() override;

    void Init();
    void FadeTo(Color color, bool immediate);  // from `m_CurrentColor`

    Color m_HideColor, m_CurrentColor;

private:
    Tintable m_Target;
    Color m_StartColor, m_EndColor;
    bool m_IsInitialized = false;
};

// Begins at `startColor` with each enabling, and eases towards `endColor` for 1,000 frames.
class ColorLerpOnEnable : public Component {
public:
    Color startColor, endColor;
    float lerpFactor = 0.1f;  // of the difference that is left, each frame

protected:
    void OnEnable() override { LerpColor(); }
    void OnDisable() override { StopRoutines(); }

private:
    Routine LerpColor();
};

// Is created in `start`, eases to `end` while it is enabled, and arrives there.
class SpriteColorFadeOnEnable : public Component {
public:
    Color start, end;
    float lerpFactor = 0;

protected:
    void OnCreate() override { Tintable::Of(Owner()).SetColor(start); }
    void OnEnable() override { ColorFade(); }
    void OnDisable() override { StopRoutines(); }

private:
    Routine ColorFade();
};

struct ColorSwapData {
    Ref<SpriteRenderer> renderer;
    std::vector<Color> colors;  // equally many in each entry
};

// Switches sprites together to another of their colours at random times, dealing all before one comes again.
class ColorSwapper : public TimedBehaviour {
public:
    std::vector<ColorSwapData> colorSwapData;
    float swapTimeMin = 1, swapTimeMax = 1;

    void SwapColors();
    void NextCycle();  // swaps now, and waits anew

protected:
    void OnStart() override { NextCycle(); }
    void OnFinished() override { NextCycle(); }

private:
    int GetRandomColorIndex();

    int m_CurrentColorIndex = -1;
    std::vector<int> m_RandomIndexes;  // not dealt yet
};

// Flashes in `highlight` and eases back, through its renderer's material, so the sprite's own colour stays.
class SmoothColor : public Component {
public:
    Color highlight;

    void SetMainColor(Color color);
    void Highlight();

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    Routine ResetColour();

    Color m_TargetColor;
    bool m_IsFlashing = false;
};

// Flashes a sprite or an image in `highlight`, and is back at its main colour after 0.15 s.
class SmoothSpriteColor : public Component {
public:
    static constexpr float NOTE_COLOR_HIGHLIGHT_TIME = 0.15f;

    Color highlight;

    void SetMainColor(Color color);
    void SetImageColor(Color color) { Tintable::Of(Owner()).SetColor(color); }  // until the next flash has ended
    void Highlight();
    void ResetHighlight();

protected:
    void OnCreate() override { m_TargetColor = Tintable::Of(Owner()).GetColor(); }
    void OnReset() override { OnCreate(); }
    void OnDisable() override;

private:
    Routine ResetColor();

    std::optional<Color> m_TargetColor;  // none in a block that has never been active
    bool m_IsFlashing = false;
};
