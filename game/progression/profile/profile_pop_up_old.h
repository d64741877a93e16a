#pragma once

#include "game/progression/missions/player_mission_scale_key_data.h"
#include "game/progression/profile/profile_pop_up.h"

class ProfilePages;

// The profile that the game ships with: the player's page, and My Missions with a tab for each theme.
class ProfilePopUpOld : public SingletonComponent<ProfilePopUpOld, ProfilePopUp> {
public:
    void ForceOpen() override;
    void OnExit() override;
    void BackToMyMissions();  // after a mission's run

    void OnPageProfile();
    void OnPageMyMissions();  // on the first theme that has any
    void OnMissionCategory(int category);
    void OnButtonMissionsEmptyListPlay();
    void PlayMissionRun(PlayerMissionScaleKeyData mission, ESongDifficulty difficulty);

protected:
    void RefreshContent() override;

private:
    Routine StartMissionRun(PlayerMissionScaleKeyData mission, ESongDifficulty difficulty);

    Ref<ProfilePages> m_Pages;
    int m_PreviousMissionsCategory = 0;
    RoutineHandle m_Starting;
};
