#pragma once

#include "engine/objects/component.h"

class Button;
class CanvasGroup;
class Text;

// Stands between a child and what leaves the game: it asks, in words, for a swipe to the right with two fingers.
// Where a scene has none, nobody passes.
class ParentAgeGate : public SingletonComponent<ParentAgeGate> {
public:
    float fadeDuration = 0.35f;
    Ref<CanvasGroup> overlay;
    Ref<Button> buttonExit;
    Ref<Text> textMessage;
    std::string messageFingers, messageMouse;  // with a touch screen, and without

    // Does it at once for a player of full age; else once the gate is passed, if the asker is still on the screen.
    static void Guard(Component& asker, std::function<void()> action);
    static void Withdraw(const Component& asker);  // forgets the question, if that one has asked it

    void OnButtonShow() { Show(false); }
    void Show(bool immediate);
    void Hide(bool immediate);
    void OnButtonExit();
    void ForceClose();

    bool IsShowing() const { return m_State == EState::FadingIn || m_State == EState::WaitingForSwipe; }
    bool IsClosed() const { return m_State == EState::Closed; }

protected:
    void OnFrame() override;

private:
    enum class EState { Closed, FadingIn, WaitingForSwipe, FadingOut };

    void SwitchState(EState state);
    void FadeTo(float alpha, EState then);

    Ref<Component> m_Asker;
    std::function<void()> m_Action;
    EState m_State = EState::Closed;
    float m_FadeTimer = 0, m_FadeStart = 0;
    bool m_IsCorrectAnswer = false, m_WasWorldInputOn = false;
};
