#pragma once
// Hints of one screen that come until they are followed, by a flag of the save.

#include "game/tutorials/taps/tutorial_button_tap.h"

// At the composer's info button, as soon as the scene is uncovered. Template: "tutorials/composer_info_hint".
class TutorialSequencerInfoTap : public TutorialButtonTap {
public:
    void OnClick() override;

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    bool m_IsActivateTutorial = true;
};

// At the row that creates or joins a study group. Template: "tutorials/study_group_hint".
class TutorialStudyGroupAdd : public TutorialButtonTap {
public:
    void OnShow() { m_IsActivateTutorial = true; }
    void OnHide();

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    bool m_IsActivateTutorial = false;
};
