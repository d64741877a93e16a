#pragma once

#include "engine/objects/component.h"
#include "game/progression/missions/player_mission_scale_key_data.h"

class PlayerProfileMissionItem;
class PopUpFaderSingle;
class SingleScale;

// Shows one mission after another: its bar grows by the completion that was just counted, and the panel goes on to the next by
// itself. The last one, and each that has reached a checkpoint, waits for a tap. Until the panel has gone it takes every tap.
class EffectMyMissionProgress : public SingletonComponent<EffectMyMissionProgress> {
public:
    float durationShow = 0.35f, durationPauseBeforeProgress = 0.15f, durationProgress = 0.5f, durationPauseBeforeNext = 0.35f,
          durationHide = 0.5f;
    Ref<SingleScale> containerScaler;
    Asset<Template> panel;  // made below that when it is first seen
    Ref<Object> parentEffectLines;
    Ref<PopUpFaderSingle> popUpFader;  // a puzzle has its own

    void Show(PlayerMissionScaleKeyData::List missions);  // as they are after the completion
    void OnClick();                                       // passes over all that follow, up to the next checkpoint
    void ForceClose();
    bool IsActive() const { return m_IsActive; }

protected:
    void OnStart() override { Owner().SetActive(m_IsActive); }

private:
    void ShowNext();
    void TurnToNext();
    Routine Present();
    Routine Hide();
    bool ShowResult();  // true where that has reached a checkpoint

    Ref<Object> m_Panel;
    Ref<PlayerProfileMissionItem> m_Item;
    PlayerMissionScaleKeyData m_Mission;
    PlayerMissionScaleKeyData::List m_Following;
    RoutineHandle m_Presenting, m_Hiding;
    bool m_IsActive = false;
};
