#pragma once

#include "game/tutorials/info_bubble.h"

class ExclamationSpawner;

// The hub's library house. It bears a mark until the library has been visited.
class ButtonLibrary : public Component {
public:
    Ref<ExclamationSpawner> exclamationSpawner;

    void OnColliderTouchUp(Object* touch);

protected:
    void OnEnable() override;
};

// Beside the library's house; a tap on it leads there too.
class InfoBubbleGoToLibrary : public InfoBubble {
public:
    std::vector<Ref<TutorialButtonTap>> tutorialButtonTap;

    void Hide(bool isUserInput) override;
    void OnClick();
};
