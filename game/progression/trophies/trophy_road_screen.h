#pragma once

#include "game/world/hub/hub_page.h"

class ProfilePopUp;
class TrophyRoadView;

// The screen of the trophy road. It takes the profile's place where that is open, and gives it back.
class TrophyRoadScreen : public SingletonComponent<TrophyRoadScreen, HubPage> {
public:
    std::vector<float> itemOffsetY;  // the heights that the milestones take in turn

    void Show();
    void OnClose();

private:
    Routine AddPublishedSongs(Ref<TrophyRoadView> view);

    Ref<ProfilePopUp> m_WaitingProfile;
};
