#pragma once

#include "engine/objects/component.h"

class Text;

// With cheats on, many quick taps on one spot solve the puzzle.
class Debug_PuzzleCommands : public Component {
public:
    int puzzleSkipTapsCount = 15;

    void CheatSkipPuzzle();
    void CheatSkipLevel();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void OnTouchUp(Object* inputController);

    Vector2 m_PreviousPosition;
    float m_PreviousTime = 0;
    int m_TapsCount = 0;
};

// A label for a developer's text or measurement.
class Debug_PuzzleCommon : public SingletonComponent<Debug_PuzzleCommon> {
public:
    Ref<Text> textOutput;

    void StartTimeCount();
    void EndTimeCount();  // shows the seconds since
    void SetOutput(std::string_view output);

protected:
    void OnStart() override;

private:
    float m_StartTime = 0;
};
