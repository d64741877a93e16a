#pragma once

#include "engine/objects/component.h"
#include "game/progression/missions/player_mission_scale_key_data.h"

class PlayerProfileMissionItem;
class PopUpFaderSingle;
class SingleScale;

// Shows a mission's bar grow by the completion that was just counted, celebrates a checkpoint, and waits for a tap.
// Until it has gone it takes every tap.
class EffectMyMissionProgress : public SingletonComponent<EffectMyMissionProgress> {
public:
    float durationShow = 0.35f, durationPauseBeforeProgress = 0.15f, durationProgress = 0.5f, durationHide = 0.5f;
    Ref<SingleScale> containerScaler;
    Asset<Template> panel;  // made below that when it is first seen
    Ref<Object> parentEffectLines;
    Ref<PopUpFaderSingle> popUpFader;  // a puzzle has its own

    void Show(const PlayerMissionScaleKeyData& missionData);  // as it is after the completion
    void OnClick();
    void ForceClose();
    bool IsActive() const { return m_IsActive; }

protected:
    void OnStart() override { Owner().SetActive(m_IsActive); }

private:
    Routine Present();
    Routine Hide();
    bool ShowResult();  // true where that has reached a checkpoint

    Ref<Object> m_Panel;
    Ref<PlayerProfileMissionItem> m_Item;
    PlayerMissionScaleKeyData m_Mission;
    RoutineHandle m_Presenting, m_Hiding;
    bool m_IsActive = false;
};
