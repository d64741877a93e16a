#pragma once

#include "game/music/theory/note.h"
#include "game/progression/profile/profile_pop_up.h"
#include "game/types/level_type.h"
#include "game/types/music_types.h"

class ProfilePages;

// The profile that the game ships with: the player's page, and My Missions.
class ProfilePopUpOld : public SingletonComponent<ProfilePopUpOld, ProfilePopUp> {
public:
    void ForceOpen() override;
    void OnExit() override;
    void BackToMyMissions();  // after a mission's run

    void OnPageProfile();
    void OnPageMyMissions();                  // on the first theme that has any
    void OnMissionCategory(ELevelType theme);
    void OnButtonMissionsEmptyListPlay();
    void PlayMissionRun(ELevelType theme, ESongDifficulty difficulty, ScaleType scaleType, Note scaleKey);

protected:
    void RefreshContent() override;

private:
    Routine StartMissionRun(ELevelType theme, ESongDifficulty difficulty, ScaleType scaleType, Note scaleKey);

    Ref<ProfilePages> m_Pages;
    ELevelType m_PreviousMissionsCategory = ELevelType::Stairs;
    RoutineHandle m_Starting;
    bool m_IsMissionsPage = false;
};
