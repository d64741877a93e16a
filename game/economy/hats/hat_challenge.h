#pragma once

#include "engine/objects/component.h"
#include "game/types/economy_types.h"

class Image;
class Text;

// Counts down to the end of a hat's challenge, by the wall clock, and hides its object then.
class TimerHatSongChallenge : public Component {
public:
    Ref<Text> textTimer;
    std::string messageTimer = "%U1d : %U2h : %U3m";
    float waitSeconds = 1;

    void Init(EPlayerAccessoryHat hatType);
    EPlayerAccessoryHat HatType() const { return m_HatType; }

protected:
    void OnLateFrame() override;

private:
    void Refresh();

    EPlayerAccessoryHat m_HatType = EPlayerAccessoryHat::Invalid;
    float m_RefreshTimer = 0;
};

// The hub's side button with the hat of the next open challenge. It is gone while there is none.
class HubHatChallenge : public Component {
public:
    Ref<Image> imageHat;
    Ref<TimerHatSongChallenge> timerScript;

    void OnClick();

protected:
    void OnStart() override { ShowNext(); }
    void OnFrame() override;

private:
    void ShowNext();
};
