#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

class SpriteMask;
class SpriteRenderer;

// A bar in the world that fills over a time of the game, as its mask grows from the left.
class ProgressBarSprite : public Component {
public:
    Ref<SpriteMask> spriteMask;
    Ref<Object> maskTransform;  // what is scaled; none: the mask's own object
    float maskScaleX = 1;       // when full
    std::vector<Ref<SpriteRenderer>> sprites;
    bool isAutoHide = true;  // seen only while it fills

    void ShowFillUp(float duration);
    void Stop();
    void ShowSprites(bool enable);

    bool IsActive() const { return m_IsActive; }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Show(float share);

    Timer m_Timer;
    bool m_IsActive = false;
};

// An upright meter: the y scale of its bar is `progress` as a share of the span between the two limits.
class ProgressMeterController : public Component {
public:
    int minProgress = 0, maxProgress = 0, progress = 0;
    Ref<Object> progressBar;

    void SetProgress(int current) { SetProgress(current, minProgress, maxProgress); }
    void SetProgress(int current, int min, int max, bool withAnimation = true);

protected:
    void OnCreate() override { Show(m_Share); }

private:
    Routine Approach(float share);
    void Show(float share);

    float m_Share = 0;
};
