#pragma once

#include "game/progression/exp_bar.h"

class SingleScale;

// The level at the top of a screen. Whoever changes the experience refreshes it.
class HudPlayerExpBar : public SingletonComponent<HudPlayerExpBar, ExpBar> {
public:
    std::vector<Ref<Text>> textPlayerExperience;
    std::string templatePlayerExperienceText = "%U1 / %U2";
    Ref<SingleScale> singleScale;

    void RefreshContent() override;
    void Show();
    void Hide();

protected:
    void OnStart() override { RefreshContent(); }
};

// The level as a button: it leads to the trophy road.
class ButtonUserProfileExpBar : public SingletonComponent<ButtonUserProfileExpBar> {
public:
    Ref<Object> exclamationIcon;  // may be none

    void OnClick();
    void Refresh();

protected:
    void OnEnable() override { Refresh(); }
};
