#pragma once

#include "game/tutorials/taps/tutorial_button_tap.h"

// A hint of one screen. It comes as soon as the scene is uncovered, until the save says that it has been followed.
class TutorialScreenTap : public TutorialButtonTap {
protected:
    void OnEnable() override;
    void OnFrame() override;
    virtual bool IsUnfollowed() const = 0;

    bool m_IsAwaited = true;
};

// At the composer's info button. Template: "tutorials/composer_info_hint".
class TutorialSequencerInfoTap : public TutorialScreenTap {
public:
    void OnClick() override;

protected:
    bool IsUnfollowed() const override;
};

// At the button that creates or joins a study group, while the list of groups shows. Template: "tutorials/study_group_hint".
class TutorialStudyGroupAdd : public TutorialScreenTap {
public:
    TutorialStudyGroupAdd() { m_IsAwaited = false; }
    void OnShow() { m_IsAwaited = true; }
    void OnHide();

protected:
    bool IsUnfollowed() const override;
};
