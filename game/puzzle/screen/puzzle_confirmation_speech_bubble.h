#pragma once

#include "engine/objects/component.h"

class PopUpFaderSingle;
class Text;

// A message over a fader that keeps fingers off the puzzle until its button is tapped.
class PuzzleConfirmationSpeechBubble : public Component {
public:
    Ref<PopUpFaderSingle> screenFader;
    Ref<Object> parentContent;
    Ref<Text> textMessage;

    void Show(const std::string& message);
    virtual void OnContinue();
    bool IsShowing() const { return m_IsShowing; }

protected:
    void OnCreate() override { parentContent->SetActive(false); }

private:
    bool m_IsShowing = false;
};

class PuzzleStartConfirmationSpeechBubble
    : public SingletonComponent<PuzzleStartConfirmationSpeechBubble, PuzzleConfirmationSpeechBubble> {};

// Afterwards a hand shows the swipe that sends the bird on.
class PuzzleEndConfirmationSpeechBubble
    : public SingletonComponent<PuzzleEndConfirmationSpeechBubble, PuzzleConfirmationSpeechBubble> {
public:
    bool Show(const std::string& message, Object& player);  // false where the save has it off, and it went on at once
    void OnContinue() override;

private:
    Ref<Object> m_PlayerTransform;
};
