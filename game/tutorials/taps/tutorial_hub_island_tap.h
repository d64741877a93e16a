#pragma once

#include "game/tutorials/taps/tutorial_button_tap.h"

class Image;

// Shows a newcomer the island in front, until a finger touches the hub.
class TutorialHubIslandTap : public SingletonComponent<TutorialHubIslandTap, TutorialButtonTap> {
public:
    Ref<Image> spriteHandGlow;  // fades with the hand

    void MakeWay();     // for a page or the daily rewards, which cover the hub
    void Reactivate();  // after a moment and with its sounds, if it is still due

protected:
    bool NewestWins() const override { return true; }
    void OnStart() override;
    void OnFrame() override;
    void SetHandAlpha(float alpha) override;
    Routine WaitForClearScreen() override;

private:
    float m_MaxAlphaHandGlow = 0;
    std::optional<float> m_ReactivateTimer;
};
