#pragma once

#include "game/practice/options/practice_preset.h"
#include "game/world/hub/hub_page.h"

class TeacherTaskPracticeData;

// The practice screen. A teacher chooses and previews the options of a task on it. For a pupil's task, a mission and the daily
// challenge it opens unseen, and its caller goes on with OnPlay.
class PracticeModePopUp : public SingletonComponent<PracticeModePopUp, HubPage> {
public:
    void ShowPopUp();
    void ShowPopUp(const TeacherTaskPracticeData& teacherTaskData);
    void ShowPopUp(const PracticePreset& challengeData);
    bool IsWaitingToReturn() const { return m_IsWaitingToReturn; }  // from the choice of an instrument; ShowPopUp ends that

    void OnPlay();
    void OnPlayConfirmed();
    void OnSelectInstrument();
    void OnButtonHints();
    void OnExit();

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void ShowPage();
    bool TakesTaps() const;
    void FinishClosing();

    bool m_IsCloseAction = false, m_IsWaitingToReturn = false;
};

// The practice building of the hub.
class ButtonPracticeMode : public Component {
public:
    void OnClick();
};
