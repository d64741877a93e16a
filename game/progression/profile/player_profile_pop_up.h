#pragma once

#include "game/progression/profile/profile_pop_up.h"

class PlayerProfilePages;

// The profile with five pages and no missions, for a game whose `enableOldPlayerProfileScreen` is off.
class PlayerProfilePopUp : public SingletonComponent<PlayerProfilePopUp, ProfilePopUp> {
public:
    enum class EPage { Main, Songs, Concert, Composer, Practice };

    PlayerProfilePopUp() { playerNameLengthMax = 20; }

    void ForceOpen() override;  // on the page that was open last
    void OnExit() override;
    void SwitchPage(EPage shown);

protected:
    void RefreshContent() override;

private:
    Ref<PlayerProfilePages> m_Pages;
    EPage m_CurrentPage = EPage::Main;
};
