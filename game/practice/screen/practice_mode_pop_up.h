#pragma once

#include "engine/objects/component.h"
#include "game/practice/options/practice_preset.h"

class PracticeOptionsPanel;
class TeacherTaskPracticeData;

// The practice screen. A teacher chooses and previews the options of a task on it. For a pupil's task, a mission and the daily
// challenge it opens unseen, and its caller goes on with OnPlay.
class PracticeModePopUp : public SingletonComponent<PracticeModePopUp> {
public:
    Asset<Template> page;  // made when it is first seen

    void ShowPopUp();
    void ShowPopUp(const TeacherTaskPracticeData& teacherTaskData);
    void ShowPopUp(const PracticePreset& challengeData);
    void ForceClose();
    bool IsOpen() const { return m_IsShowing; }
    bool IsShowing() const { return m_IsShowing; }
    bool IsWaitingToReturn() const { return m_IsWaitingToReturn; }  // from the choice of an instrument; ShowPopUp ends that

    void OnPlay();
    void OnPlayConfirmed();
    void OnSelectInstrument();
    void OnButtonHints();
    void OnExit();

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void ShowPage();
    void MakePage();
    bool TakesTaps() const;
    void FinishClosing();

    Ref<PracticeOptionsPanel> m_Panel;
    bool m_IsShowing = false, m_IsCloseAction = false, m_IsWaitingToReturn = false;
};

// The practice building of the hub.
class ButtonPracticeMode : public Component {
public:
    void OnClick();
};
