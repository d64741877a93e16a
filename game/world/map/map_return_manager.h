#pragma once

#include <deque>

#include "engine/objects/component.h"
#include "engine/objects/recovers.h"

class LinearPathMapLayoutController;
class MapHomeButton;
class PopUpFaderSingle;

// In the order in which they are shown. Experience and a level-up are part of the first.
enum class EMapReturnAction {
    LevelComplete,
    SongComplete,
    RewardSongComplete,
    InstrumentGift,
    HatGift,
    SoloOutroWalk_IsSignPost,
    SoloOutroWalk_NoSignPost,
    SoloBubble_Info_TutorialMapComplete,
    Tutorial_FTUE
};

// Shows, step by step, what a map has to tell after a level, and holds the world's input meanwhile. All is paid before the
// first step: the steps only show it.
class MapReturnManager : public SingletonComponent<MapReturnManager>, public Recovers {
public:
    Ref<LinearPathMapLayoutController> map;
    Ref<PopUpFaderSingle> popUpFader;  // behind all steps
    Ref<MapHomeButton> mapHomeButton;

    static bool IsAtWork() { return Instance() && !Instance()->IsFinishedWithActions(); }

    void Activate();  // once the map is running
    void OnClosePopUp();
    bool IsFinishedWithActions() const { return m_IsFinishedWithActions; }
    bool IsFadeInAllowed() const;  // no step follows that wants the map dark

protected:
    void OnDestroy() override;
    void OnRoutineFailed(std::string_view routine) override;  // the next step follows

private:
    void CreateActions();
    void QueueSongEnd(bool isGiftWaiting);
    Routine Run();
    Routine Show(EMapReturnAction action);
    Routine WalkToSignpost();
    void ShowBackdrop(bool isShown);

    std::deque<EMapReturnAction> m_Actions;
    int m_Failures = 0;
    bool m_IsFinishedWithActions = false, m_IsShowingActions = false, m_IsTutorialActivated = false;
};
