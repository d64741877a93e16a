/*
 * Each page change ends in RefreshContent, which draws the current page with the player's name;
 * ForceOpen has to come first, because it fetches the pages object used there.
 */
#include "game/progression/profile/player_profile_pop_up.h"

#include "game/progression/profile/player_profile_pages.h"

COMPONENT(PlayerProfilePopUp, ProfilePopUp)

void PlayerProfilePopUp::ForceOpen() {
    m_Pages = &*Open().Get<PlayerProfilePages>();
    RefreshContent();
}

void PlayerProfilePopUp::OnExit() {
    if (m_CurrentPage != EPage::Main) return SwitchPage(EPage::Main);
    Close();
}

void PlayerProfilePopUp::SwitchPage(EPage shown) {
    m_CurrentPage = shown;
    RefreshContent();
}

void PlayerProfilePopUp::RefreshContent() { m_Pages->Show(m_CurrentPage, ShownName()); }
