#pragma once

#include "engine/objects/component.h"
#include "engine/objects/recovers.h"
#include "game/core/startup/loading_step.h"

class Text;

// Runs the steps of the start-up one after the other, fills the bar, and opens the first screen for this player.
// Instance() is none once the game has started.
class SplashScreen : public SingletonComponent<SplashScreen>, public Recovers {
public:
    Ref<Text> textDebug;

    void LoadingBarIncrease(int steps);
    void LoadingBarFillUp();
    bool IsLoadingBarIncreasing() const;
    static int GetLoadingSteps(ELoadingState state);  // its share of the bar
    static int GetLoadingStepsTotal();
    void SkipStep();  // which will never end
    ELoadingState CurrentLoadingState() const { return m_CurrentLoadingState; }

    // For developers; both do nothing unless their switch is on.
    void SetDebugText(std::string_view message);
    static void StepDebugLoadingTime(std::string_view description);

protected:
    void OnStart() override;
    void OnRoutineFailed(std::string_view routine) override;  // the game begins all the same

private:
    Routine Run();
    Routine GoOn();
    Routine Pass(ELoadingState state);
    Routine SetUp();
    Routine Load(ELoadingState state);
    Routine WaitBeforeFadeOut();
    Routine CoverScreen();
    Routine RunStep(ELoadingState state);
    bool IsAnyBusy(const std::vector<LoadingStep>& rows) const;
    Routine WaitForBar();
    void Enter(ELoadingState state);
    void StartGame();

    float m_LoadingBarStep = 0;
    ELoadingState m_CurrentLoadingState = ELoadingState::Invalid, m_LastStep = ELoadingState::LoadingBar;
};
