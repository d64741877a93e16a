#pragma once

#include "engine/objects/component.h"

class TutorialButtonTap;

// A few words of the first-time tutorial beside a button of the hub.
class InfoBubble : public Component {
public:
    void Show();
    virtual void Hide(bool isUserInput);
    bool IsShowing() const { return m_IsShowing; }

protected:
    void OnStart() override;

private:
    bool m_IsShowing = false;
};

// Beside the composer's button; a tap on it leads there too.
class InfoBubbleSequencerUnlocked : public InfoBubble {
public:
    std::vector<Ref<TutorialButtonTap>> tutorialButtonTap;

    void Hide(bool isUserInput) override;
    void OnClick();
    static void EnterComposer();  // with the song that was edited last
};
