#pragma once

#include "engine/objects/component.h"

class Text;

// Sums up the real time that a level's puzzles take, and shows it.
class PuzzleLevelTimer : public SingletonComponent<PuzzleLevelTimer> {
public:
    Ref<Text> textHours, textMinutes, textSeconds, textMilliseconds, textHourDivider;
    std::vector<Ref<Object>> parentText;  // hidden unless the tuner shows the time

    void Activate(bool enable) { SetOn(enable); }
    void RoundUp();  // to hundredths
    float MyLevelTime() const { return static_cast<float>(m_MyLevelTime); }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Show();

    double m_MyLevelTime = 0;
    float m_UpdateWaitTimer = 0;
};

// Lets the timer run only while a puzzle is being played.
class PuzzleLevelTimerManager : public SingletonComponent<PuzzleLevelTimerManager> {
public:
    void SetPuzzleStarted(bool isStarted) { m_IsPuzzleStarted = isStarted; }
    void Continue();  // does nothing between two puzzles
    void Pause() { PuzzleLevelTimer::Instance()->Activate(false); }
    void RoundUp() { PuzzleLevelTimer::Instance()->RoundUp(); }
    float GetLevelTime() const { return PuzzleLevelTimer::Instance()->MyLevelTime(); }

private:
    bool m_IsPuzzleStarted = false;
};
