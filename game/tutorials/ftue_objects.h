#pragma once
// Things that follow the step of the first-time guide.

#include "game/types/tutorial_types.h"
#include "game/ui/buttons/locked_button.h"

// Is locked before a step, throws its padlock off at that step, and is simply open after it.
class LockedButton_FTUE : public LockedButton {
public:
    EFirstTimeUserExperience requirement = EFirstTimeUserExperience::FirstSong;

    void CheckUnlock() override;
    void SetUnlocked(bool instant) override;
};

// Hides its object at some steps. It looks once, when it starts.
class HiddenObject_FTUE : public Component {
public:
    std::vector<EFirstTimeUserExperience> ftueStates;

protected:
    void OnStart() override;
};

// Offers a newcomer to leave the first song's map, where the Tuner allows that. Template: "tutorials/skip_map".
class SkipMap_FTUE : public Component {
public:
    Ref<Object> parentBlockerMask, parentDialogue, buttonSkip;

    void OnToggleDialogue();
    void OnSkipMap();

protected:
    void OnStart() override;

private:
    void ShowDialogue(bool isShown);
};

// Points at that offer, until any finger is on the screen; then never again.
class InfoBubbleTutorialSkipButton : public SingletonComponent<InfoBubbleTutorialSkipButton> {
public:
    void Show();
    void OnClick();

protected:
    void OnStart() override { Owner().SetActive(m_IsShowing); }
    void OnFrame() override;

private:
    bool m_IsShowing = false;
};
